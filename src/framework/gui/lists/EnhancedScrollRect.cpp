/*
 * Runs a carousel on a scroll view: it picks the element nearest the centre, restyles the elements
 * by their distance from it and, once a drag has slowed down, glides the picked one into place.
 * OnUpdate drives this each frame until Snap or OnStart sets isSnapped, and then rests until
 * StartDrag clears the flag. MeasureApproach stores the distances in the elements, where
 * PositionFor and RotationFor read them, so it has to run first. Distances are taken in this
 * object's local space, whereas scroll positions are normalised to the range that the content can
 * scroll.
 */
#include "gui/lists/EnhancedScrollRect.h"

#include "engine/canvas/Grid.h"
#include "engine/canvas/Layout.h"
#include "engine/log/Log.h"
#include "engine/time/Time.h"

namespace Tolvar::SDK {

void CustomScrollRect::OnDrag(PointerEvent& event) {
    ScrollView::OnDrag(event);
    OnDragEvent.Raise();
}

void CustomScrollRect::OnEndDrag(PointerEvent* event) {
    ScrollView::OnEndDrag(event);
    OnEndDragEvent.Raise();
}

void EnhancedScrollRect::Describe(TypeBuilder<EnhancedScrollRect>& type) {
    using Self = EnhancedScrollRect;
    type.Base<Component>()
        .Field("scrollRect", &Self::scrollRect)
        .Field("grabPanel", &Self::grabPanel)
        .Field("selectedElement", &Self::selectedElement)
        .Field("focusZoneSize", &Self::focusZoneSize)
        .Field("enableSnapping", &Self::enableSnapping)
        .Field("snapStartVelocity", &Self::snapStartVelocity)
        .Field("snapDuration", &Self::snapDuration)
        .Field("snapCurve", &Self::snapCurve)
        .Field("changeSize", &Self::changeSize)
        .Field("inactiveSize", &Self::inactiveSize)
        .Field("activeSize", &Self::activeSize)
        .Field("sizeCurve", &Self::sizeCurve)
        .Field("changePosition", &Self::changePosition)
        .Field("inactivePosition", &Self::inactivePosition)
        .Field("activePosition", &Self::activePosition)
        .Field("positionCurve", &Self::positionCurve)
        .Field("horizontalPositionSymmetry", &Self::horizontalPositionSymmetry)
        .Field("verticalPositionSymmetry", &Self::verticalPositionSymmetry)
        .Field("changeRotation", &Self::changeRotation)
        .Field("inactiveRotation", &Self::inactiveRotation)
        .Field("activeRotation", &Self::activeRotation)
        .Field("rotationCurve", &Self::rotationCurve)
        .Field("horizontalRotationSymmetry", &Self::horizontalRotationSymmetry)
        .Field("verticalRotationSymmetry", &Self::verticalRotationSymmetry)
        .Field("changeScale", &Self::changeScale)
        .Field("inactiveScale", &Self::inactiveScale)
        .Field("activeScale", &Self::activeScale)
        .Field("scaleCurve", &Self::scaleCurve);
}

void EnhancedScrollRect::OnEnable() {
    scrollRect->OnDragEvent.Add<&EnhancedScrollRect::StartDrag>(this);
    GetAllChild();
    // SetScrollRectSize reads the first element, so an empty carousel has to stop here.
    if (elements.empty()) return;
    if (!selectedElement) selectedElement = elements.front();
    if (grabPanel) {
        // The panel covers this whole object, because the viewport shrinks to the size of one
        // element below.
        grabPanel->SetSize(Find<Rect>()->Size());
        grabPanel->GetObject().SetLocalPosition({});
    }
    SetScrollRectSize();
}

void EnhancedScrollRect::OnDisable() {
    if (scrollRect) scrollRect->OnDragEvent.Remove<&EnhancedScrollRect::StartDrag>(this);
}

// Jumps to the selected element without a glide. The layout is rebuilt first because
// PositionOfSelected reads the element's local position.
void EnhancedScrollRect::OnStart() {
    if (!selectedElement) return;
    Layout::Rebuild(scrollRect->Content()->GetObject());
    scrollRect->SetPosition(PositionOfSelected());
    UpdateView();
    // With snapping on, OnUpdate now rests until the first drag; with it off, OnUpdate must keep
    // restyling as the content scrolls.
    isSnapped = enableSnapping;
}

void EnhancedScrollRect::GetAllChild() {
    elements.clear();
    for (const SceneObject* child : scrollRect->Content()->GetObject().Children()) {
        if (const Ref<ScrollRectElement> element = child->Find<ScrollRectElement>()) elements.push_back(element);
    }
    if (elements.empty()) Log::Info("{} of {} is empty!", scrollRect->Content()->Name(), Name());
}

// A viewport of the size of one element lets the first and the last element reach the centre.
void EnhancedScrollRect::SetScrollRectSize() const {
    if (!scrollRect->Content()->Find<LayoutGroup>()) {
        throw std::runtime_error("Missing Layout Group Component On ScrollRect/Content Object!");
    }
    Layout::Rebuild(scrollRect->Content()->GetObject());
    scrollRect->View().SetSize(elements.front()->Find<Rect>()->Size());
}

void EnhancedScrollRect::AddElement(ScrollRectElement& element) {
    elements.emplace_back(&element);
    element.GetObject().SetParent(&scrollRect->Content()->GetObject(), SceneObject::Keep::LocalPlace);
}

void EnhancedScrollRect::RemoveElement(ScrollRectElement& element) {
    std::erase(elements, &element);
    element.GetObject().SetParent(nullptr);
}

// Stops a running glide, which would otherwise keep overwriting the scroll position during the
// drag, and wakes OnUpdate.
void EnhancedScrollRect::StartDrag() {
    snapping.Stop();
    isSnapped = false;
}

void EnhancedScrollRect::OnUpdate() {
    std::erase(elements, nullptr);
    // During a glide Snap refreshes the view itself, and the selection has to stay as it is.
    if (elements.empty() || isSnapped || snapping.IsRunning()) return;
    SelectNearest();
    UpdateView();
    if (!enableSnapping || scrollRect->IsDragging()) return;
    // With inertia, the glide waits until the speed has fallen to snapStartVelocity: at the
    // default of 500, a speed of 620 keeps rolling.
    if (scrollRect->HasInertia() && scrollRect->Speed().Length() > snapStartVelocity) return;
    scrollRect->SetSpeed({});
    snapping = Start(Snap());
}

// Goes through the world position, so the result includes the current scroll; (0, 0) means that
// the element is centred.
Vec2 EnhancedScrollRect::OffsetOf(const ScrollRectElement& element) const {
    const Vec3 local = GetObject().ToLocal().Point(element.GetObject().Position());
    return {local.x, local.y};
}

// Needs at least one element and no null ones, which OnUpdate ensures. Searching backwards gives
// ties to the later element: offsets of -50 and 50 both yield 2500, and the last in the list wins.
void EnhancedScrollRect::SelectNearest() {
    selectedElement = *std::ranges::min_element(elements.rbegin(), elements.rend(), {}, [this](const auto& element) {
        return OffsetOf(*element).SquaredLength();
    });
}

Vec2 EnhancedScrollRect::PositionOfSelected() const {
    const Vec3 point = selectedElement->GetObject().LocalPosition();
    return CenterOnPoint({point.x, point.y});
}

// Divides the distance that the view's corner must travel by the distance it can travel. With
// content from -250 to 250 and a view of 100, point 0 gives way 200 and range 400, hence 0.5. The
// result isn't clamped: point -250 gives -0.125.
Vec2 EnhancedScrollRect::CenterOnPoint(Vec2 point) const {
    const Vec2 view = scrollRect->View().Size();
    const Rectangle content = scrollRect->Content()->Area();
    const Vec2 way = point - content.position - view / 2, range = content.size - view;
    return {range.x > 0 ? way.x / range.x : 0, range.y > 0 ? way.y / range.y : 0};
}

Routine<> EnhancedScrollRect::Snap() {
    const Vec2 start = scrollRect->Position(), target = PositionOfSelected();
    // With a duration of 0.5 and frames of 0.2 seconds, the curve is read at 0, 0.4 and 0.8, and
    // the lines after the loop set the exact target. A duration of 0 skips the loop and so the
    // division.
    for (double elapsed = 0; elapsed < snapDuration; elapsed += Time::Delta()) {
        scrollRect->SetPosition(Lerp(start, target, snapCurve.At(static_cast<float>(elapsed / snapDuration))));
        UpdateView();
        co_await Frame();
    }
    scrollRect->SetPosition(target);
    UpdateView();
    isSnapped = true;
}

void EnhancedScrollRect::UpdateView() {
    for (const Ref<ScrollRectElement>& element : elements) {
        if (!element || element->GetObject().Children().empty()) continue;
        MeasureApproach(*element);
        SceneObject& content = *element->GetObject().Children().front();
        const float power = element->effectPower;
        // When switched off, the size effect leaves the size alone, whereas the other three reset
        // the child to position 0, rotation 0 and scale 1.
        if (changeSize) content.Find<Rect>()->SetSize(Lerp(inactiveSize, activeSize, sizeCurve.At(power)));
        const Vec2 position = changePosition ? PositionFor(*element) : Vec2();
        const Vec2 scale = changeScale ? Lerp(inactiveScale, activeScale, scaleCurve.At(power)) : Vec2(1, 1);
        content.SetLocalPosition({position.x, position.y, 0});
        content.SetLocalRotation(Quaternion::Euler(changeRotation ? RotationFor(*element) : Vec3()));
        content.SetLocalScale({scale.x, scale.y, 1});
    }
}

// The reach of the focus zone depends on the direction. For a zone of 200 by 100, offsets (50, 0)
// and (0, 25) both give a power of 0.5, from radii of 100 and 50. Offset (90, 45) is inside the
// rectangle, but its length of 100.6 exceeds the radius of 92.2, so the power is clamped to 0.
void EnhancedScrollRect::MeasureApproach(ScrollRectElement& element) const {
    const Vec2 offset = OffsetOf(element), half = focusZoneSize / 2;
    const float angle = std::atan2(offset.y, offset.x);
    const float radius = (half * Vec2(std::cos(angle), std::sin(angle))).Length();
    const bool isInside = Rectangle{-half, focusZoneSize}.Contains(offset);
    element.effectPower = isInside ? FindApproachPercentage(offset.Length(), radius) : 0;
    // Unlike effectPower, these ignore the other axis: an element straight above the centre has an
    // x approach of 1 however far away it is.
    element.approach = {FindApproachPercentage(std::abs(offset.x), half.x),
                        FindApproachPercentage(std::abs(offset.y), half.y)};
    element.isRightOfCenter = offset.x > 0;
    element.isAboveCenter = offset.y > 0;
}

// A symmetric axis follows its own approach and changes sign past the centre. With x going from 40
// (inactive) to 0 (active) and a curve value of 0.5, an element on the left gets 20 and one on the
// right -20.
Vec2 EnhancedScrollRect::PositionFor(const ScrollRectElement& element) const {
    const auto along = [&](float Vec2::* axis, bool isSymmetric, bool isPastCenter) {
        const float share = positionCurve.At(isSymmetric ? element.approach.*axis : element.effectPower);
        return Lerp(inactivePosition.*axis, activePosition.*axis, share) * (isSymmetric && isPastCenter ? -1.0f : 1.0f);
    };
    return {along(&Vec2::x, horizontalPositionSymmetry, element.isRightOfCenter),
            along(&Vec2::y, verticalPositionSymmetry, element.isAboveCenter)};
}

Vec3 EnhancedScrollRect::RotationFor(const ScrollRectElement& element) const {
    constexpr float Vec3::* Axes[] = {&Vec3::x, &Vec3::y, &Vec3::z};
    Vec3 from = inactiveRotation, to = activeRotation, result;
    for (size_t i = 0; i < std::size(Axes); ++i) {
        float power = element.effectPower;
        const bool isHorizontal = horizontalRotationSymmetry[i];
        // If both symmetries are set for an axis, the horizontal one wins.
        if (isHorizontal || verticalRotationSymmetry[i]) {
            power = isHorizontal ? element.approach.x : element.approach.y;
            if (isHorizontal ? element.isRightOfCenter : element.isAboveCenter) {
                from.*Axes[i] *= -1;
                to.*Axes[i] *= -1;
            }
        } else {
            // Drops sign changes left by an earlier axis, so that this one blends the configured
            // rotations.
            from = inactiveRotation;
            to = activeRotation;
        }
        // Blends the whole rotation but keeps only this axis's angle, because power and signs can
        // differ between axes.
        const Quaternion blend = Slerp(Quaternion::Euler(from), Quaternion::Euler(to), rotationCurve.At(power));
        result.*Axes[i] = blend.ToEuler().*Axes[i];
    }
    return result;
}

}  // namespace Tolvar::SDK
