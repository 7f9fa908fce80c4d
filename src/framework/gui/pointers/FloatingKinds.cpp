/*
 * Defines how the three kinds of pointer move and look. The frame replaces Follow: it measures
 * both targets as rectangles in its parent's space, blends them and resizes itself around the
 * result. The arrow keeps the inherited motion and adds a routine that bobs its first child. The
 * hand drives the inherited motion, as its routine advances the current target while it changes
 * sprites and fades. Both routines call EndCycle after each round, and both start when the object
 * is enabled, so being switched off and on begins a new round.
 */
#include "gui/pointers/FloatingKinds.h"

#include "core/Interfaces.h"
#include "engine/animation/Tweens.h"
#include "engine/canvas/Image.h"
#include "engine/particles/Particles.h"
#include "engine/physics/Shape.h"
#include "engine/time/Time.h"

namespace Tolvar::SDK {

namespace {

constexpr float FrameParticleMargin = 40;
constexpr float ArrowLegsPerSecond = 2;
constexpr float HandFadeSeconds = 0.5f, HandTargetsPerSecond = 1.5f, HandRest = 0.1f;

std::array<Vec3, 8> BoxCorners(Vec3 center, Vec3 size) {
    std::array<Vec3, 8> corners;
    for (size_t i = 0; i < corners.size(); ++i) {
        // The three low bits of the index choose the side on x, y and z. Index 5, binary 101, is
        // the corner at +x, -y and +z.
        corners[i] = center + Vec3(i & 1 ? size.x : -size.x, i & 2 ? size.y : -size.y, i & 4 ? size.z : -size.z) / 2;
    }
    return corners;
}

}  // namespace

void FloatingFrame::Describe(TypeBuilder<FloatingFrame>& type) {
    type.Base<FloatingElement>()
        .Field("Padding", &FloatingFrame::padding)
        .Field("sizeTransform", &FloatingFrame::sizeTransform)
        .Field("part", &FloatingFrame::part)
        .Field("arrowRotation", &FloatingFrame::arrowRotation)
        .Field("hand", &FloatingFrame::hand);
}

void FloatingFrame::SetMode(bool arrowActive, bool handActive) const {
    if (arrowRotation) arrowRotation->GetObject().SetActive(arrowActive);
    if (hand) hand->SetActive(handActive);
}

void FloatingFrame::SetRotation(float degrees) {
    if (!arrowRotation) return;
    const float angle = degrees * DegreesToRadians;
    // The anchor runs on a circle of radius 0.5 in anchor units. 180 degrees gives (0.5, 0), the
    // bottom, and 45 gives about (0.15, 0.85), which lies inside the corner.
    const Vec2 anchor(0.5f - std::sin(angle) / 2, 0.5f + std::cos(angle) / 2);
    arrowRotation->SetAnchors(anchor, anchor);
    arrowRotation->GetObject().SetLocalRotation(Quaternion::Euler({0, 0, degrees}));
}

Vec2 FloatingFrame::WorldToGUIPoint(Vec3 point) const {
    return GetPosition(point, {}, *GetObject().Parent(), CoordSpace::WorldSpace);
}

Rectangle FloatingFrame::GetScreenBounds(std::span<const Vec3> points) const {
    if (points.empty()) return {};
    // Starts from the first point and not from zero, which would stretch the rectangle to the
    // parent's origin.
    Vec2 low = WorldToGUIPoint(points.front()), high = low;
    for (const Vec3 point : points.subspan(1)) {
        const Vec2 local = WorldToGUIPoint(point);
        low = {std::min(low.x, local.x), std::min(low.y, local.y)};
        high = {std::max(high.x, local.x), std::max(high.y, local.y)};
    }
    return {low, high - low};
}

// Takes the most exact measure the object offers: the widget's rectangle, a box shape, a declared
// size, a rectangle in the world, and at last a bare point of size zero. The target must be alive,
// which OnViewUpdate ensures by pruning the list first.
Rectangle FloatingFrame::AreaOf(const TargetElement& target) const {
    const SceneObject& object = *target.Target;
    if (target.Space == CoordSpace::UISpace) {
        const Vec2 size = Rect::Of(&object)->Size();
        // The stored offset already leads from the pivot to the centre, so half the size below it
        // is the low corner.
        return {GetPosition(target) - size / 2, size};
    }
    if (const Ref<BoxShape> box = object.Find<BoxShape>()) {
        std::array<Vec3, 8> corners = BoxCorners(box->Center(), box->Size());
        // The box is given in the object's own space. Transforming the corners one by one takes in
        // its rotation and scale.
        for (Vec3& corner : corners) corner = object.ToWorld().Point(corner);
        return GetScreenBounds(corners);
    }
    if (const Ref<ISizeDefine> sized = object.Find<ISizeDefine>()) {
        // The position is taken as the foot of the object, so the box is centred half its height
        // above it.
        return GetScreenBounds(BoxCorners(object.Position() + Up * sized->Size().y / 2, sized->Size()));
    }
    if (const Rect* rect = Rect::Of(&object)) return GetScreenBounds(rect->Corners());
    return {GetPosition(target), {}};
}

void FloatingFrame::Follow(const TargetElement& left, const TargetElement& right, float mix) {
    const Rectangle from = AreaOf(left), to = left.Target != right.Target ? AreaOf(right) : from;
    const float share = Eased(left.Tweener, mix);
    // Uneven padding also moves the centre. With 10 on the left and 30 on the right, the centre
    // moves by 10 and the width grows by 40, so each edge moves by its own padding.
    const Vec2 center = from.Center() + (to.Center() - from.Center()) * share +
                        Vec2(padding.right - padding.left, padding.top - padding.bottom) / 2;
    const Vec2 size =
        from.size + (to.size - from.size) * share + Vec2(padding.left + padding.right, padding.bottom + padding.top);
    GetObject().SetLocalPosition({center.x, center.y, 0});
    if (sizeTransform) sizeTransform->SetSize(size);
    if (part) part->SetEmitterSize({size.x + FrameParticleMargin, size.y + FrameParticleMargin, 0});
}

void TutorialArrow::Describe(TypeBuilder<TutorialArrow>& type) {
    type.Base<FloatingElement>()
        .Field("tweenerCurve", &TutorialArrow::tweenerCurve)
        .Field("fromScale", &TutorialArrow::fromScale)
        .Field("toScale", &TutorialArrow::toScale)
        .Field("fromPosition", &TutorialArrow::fromPosition)
        .Field("toPosition", &TutorialArrow::toPosition);
}

// An arrow straight above or below its target touches it with its tip; any other is centred on its position.
void TutorialArrow::Set(SceneObject& target, Vec3 offset, Ease ease, const OwnerKey& newOwner) {
    FloatingElement::Set(target, offset, ease, newOwner);
    if (Rect* picture = GetObject().Children().empty() ? nullptr : Rect::Of(GetObject().Children().front())) {
        // Both cases write the pivot, so a reused arrow does not keep the one from its last
        // target.
        picture->SetPivot({0.5f, offset == Up || offset == -Up ? 0 : 0.5f});
    }
}

void TutorialArrow::SetRotation(float degrees) { GetObject().Turn({0, 0, degrees}); }

void TutorialArrow::OnEnable() {
    FloatingElement::OnEnable();
    if (!GetObject().Children().empty()) Start(Bob());
}

Routine<> TutorialArrow::Bob() {
    const Ref<SceneObject> picture = GetObject().Children().front();
    for (float legs = 0;;) {
        // The share rises and falls within one cycle: legs of 0, 0.5, 1 and 1.5 give 0, 0.5, 1 and
        // 0.5 before the curve is applied. At two legs per second, a cycle lasts one second.
        const float share = Clamp(tweenerCurve.At(1 - std::abs(legs - 1)), 0, 1);
        picture->SetLocalScale(Lerp(fromScale, toScale, share));
        picture->SetLocalPosition(Lerp(fromPosition, toPosition, share));
        co_await Frame();
        legs += ArrowLegsPerSecond * static_cast<float>(Time::Delta());
        if (legs < 2) continue;
        legs = 0;
        EndCycle();
    }
}

void TutorialHand::Describe(TypeBuilder<TutorialHand>& type) {
    type.Base<FloatingElement>()
        .Field("img", &TutorialHand::img)
        .Field("spriteNormal", &TutorialHand::spriteNormal)
        .Field("spritePressed", &TutorialHand::spritePressed)
        .Field("tweener", &TutorialHand::tweener);
}

void TutorialHand::OnEnable() {
    FloatingElement::OnEnable();
    if (!img) img = GetObject().FindBelow<Image>(Search::All);
    // The tween is created once and kept, so later activations of the same object reuse it.
    if (!tweener) {
        tweener = &img->GetObject().Add<AlphaTween>();
        tweener->SetStages({0, 1});
        tweener->SetDuration(HandFadeSeconds);
    }
    OnShow();
}

Routine<> TutorialHand::Gesture() {
    while (true) {
        img->SetSprite(spriteNormal);
        SetCurrentTarget(0);
        tweener->SetFactor(0);
        tweener->PlayForward();
        // Waits at least one frame before it looks at the tween, then until the fade has ended.
        do co_await Frame();
        while (tweener->IsEnabled());

        img->SetSprite(spritePressed);
        // The range extends past both ends, and SetCurrentTarget clamps it, so the hand rests
        // there briefly. Two targets take t from -0.1 to 1.1, about 0.8 seconds. The count is read
        // again each frame, so targets appended during the drag are included.
        for (float t = -HandRest; t <= static_cast<float>(TargetCount() - 1) + HandRest;) {
            SetCurrentTarget(t);
            t += HandTargetsPerSecond * static_cast<float>(Time::Delta());
            co_await Frame();
        }
        // A long frame can step past the end of the loop before the last position is set, so the
        // hand is put on the last target here.
        SetCurrentTarget(static_cast<float>(TargetCount()));

        img->SetSprite(spriteNormal);
        tweener->PlayReverse();
        while (tweener->IsEnabled()) co_await Frame();
        EndCycle();
    }
}

}  // namespace Tolvar::SDK
