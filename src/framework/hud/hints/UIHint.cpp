#include "hud/hints/UIHint.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Layout.h"
#include "engine/canvas/Rect.h"
#include "engine/drawing/Camera.h"
#include "engine/input/Input.h"
#include "engine/input/Screen.h"
#include "gui/windows/GUIManager.h"
#include "world/map/SelectionHighlight.h"

namespace Tolvar::SDK {

namespace {

// Areas and shifts are in the canvas's coordinates.

Rectangle AreaOn(const SceneObject& canvas, const Rect& panel) {
    const auto [lowerLeft, upperLeft, upperRight, lowerRight] = panel.Corners();
    const Vec3 low = canvas.ToLocal().Point(lowerLeft), high = canvas.ToLocal().Point(upperRight);
    return {{low.x, low.y}, {high.x - low.x, high.y - low.y}};
}

/// Returns the area that a box in the world covers on the root canvas.
Rectangle AreaOf(const Bounds& box) {
    constexpr float Far = std::numeric_limits<float>::max();
    const Vec3 minimum = box.Minimum(), maximum = box.Maximum();
    Vec2 low(Far, Far), high(-Far, -Far);
    for (int i = 0; i < 8; ++i) {
        const Vec3 corner(i & 1 ? minimum.x : maximum.x, i & 2 ? minimum.y : maximum.y, i & 4 ? minimum.z : maximum.z);
        const Vec3 point = GUIManager::PositionConvert(CoordSpace::WorldSpace, CoordSpace::UISpaceLocal, corner);
        low = {std::min(low.x, point.x), std::min(low.y, point.y)};
        high = {std::max(high.x, point.x), std::max(high.y, point.y)};
    }
    return {low, high - low};
}

void MoveOn(const SceneObject& canvas, SceneObject& object, Vec3 shift) {
    object.SetPosition(canvas.ToWorld().Point(canvas.ToLocal().Point(object.Position()) + shift));
}

}  // namespace

void UIHint::Describe(TypeBuilder<UIHint>& type) {
    type.Name("Tolvar.SDK.GUI.UIHint")
        .Base<WindowBase>()
        .Field("hintTransform", &UIHint::hintTransform)
        .Field("pivotBounds", &UIHint::pivotBounds)
        .Field("cursorOffset", &UIHint::cursorOffset)
        .Field("left", &UIHint::left)
        .Field("right", &UIHint::right)
        .Field("arrow", &UIHint::arrow)
        .Field("horizontalFlip", &UIHint::horizontalFlip)
        .Field("useVerticalHint", &UIHint::useVerticalHint)
        .Field("verticalForAllCases", &UIHint::verticalForAllCases)
        .Field("WindowWithVerticalView", &UIHint::verticalUIsTypes)
        .Field("verticalCursorOffset", &UIHint::verticalCursorOffset)
        .Field("up", &UIHint::up)
        .Field("down", &UIHint::down)
        .Field("verticalArrow", &UIHint::verticalArrow);
}

void UIHint::Init(const Ref<SceneObject>&, const HintData& data) {
    isOrientationForce = data.forceViewType != HintDispalyOption::None;
    if (isOrientationForce) isVertical = data.forceViewType == HintDispalyOption::Vertical;
}

bool UIHint::TryOpenHint(const Value& target, const Ref<SceneObject>& tapTarget) {
    if (!IsOpened()) {
        if (!static_cast<WindowBase&>(*this).Open()) return false;
    } else if (target == previousTarget || (tapTarget && tapTarget == previousTapTarget)) {
        Close();
        return false;
    }
    previousTarget = target;
    previousTapTarget = tapTarget;
    return true;
}

void UIHint::OnClose() {
    previousTarget = {};
    previousTapTarget = nullptr;
}

void UIHint::OnInit(const Ref<SceneObject>& tapTarget) {
    isPressed = Input::IsHeld() ? PressPhase::InitHolding : PressPhase::InitRelease;
    GetObject().SetSiblingIndex(static_cast<int>(GetObject().Parent()->Children().size()) - 1);
    const Ref<WindowBase> window = useVerticalHint ? GUIManager::GetOpened(verticalUIsTypes) : nullptr;
    if (!isOrientationForce) isVertical = useVerticalHint && (verticalForAllCases || window);
    Edges target = EdgesOf(tapTarget);
    if (isVertical && window && tapTarget && tapTarget->IsBelow(window->GetObject())) {
        const Edges whole = EdgesOf(&window->GetObject());
        target.top.y = std::max(target.top.y, whole.top.y);
        target.bottom.y = std::min(target.bottom.y, whole.bottom.y);
    }
    SetPosition(target);
}

UIHint::Edges UIHint::EdgesOf(const Ref<SceneObject>& target) {
    const Rect* rect = Rect::Of(target.Get());
    if (rect == nullptr) {
        const Vec3 position = GUIManager::PositionConvert(target, CoordSpace::ScreenSpace);
        const Vec2 point(position.x, position.y);
        return {point, point, point, point};
    }
    const auto [lowerLeft, upperLeft, upperRight, lowerRight] = rect->Corners();
    const auto middle = [](Vec3 a, Vec3 b) {
        const Vec3 position = GUIManager::PositionConvert(CoordSpace::UISpace, CoordSpace::ScreenSpace, (a + b) * 0.5f);
        return Vec2(position.x, position.y);
    };
    return {middle(lowerLeft, upperLeft), middle(lowerRight, upperRight), middle(upperLeft, upperRight),
            middle(lowerLeft, lowerRight)};
}

void UIHint::SetPosition(const Edges& target) {
    const Vec2 middle = (target.left + target.right) * 0.5f, screen = Screen::Size();
    const float height = std::clamp(middle.y / screen.y, pivotBounds.x, pivotBounds.y);
    Vec2 pivot, offset, anchor;
    if (isVertical) {
        pivot = {0.5f, height < 0.5f ? 0.0f : 1.0f};
        anchor = pivot.y == 0 ? target.top : target.bottom;
        offset = {verticalCursorOffset.x, (1 - 2 * pivot.y) * verticalCursorOffset.y};
    } else {
        pivot = {middle.x < screen.x / 2 ? 0.0f : 1.0f, height};
        anchor = pivot.x == 0 ? target.right : target.left;
        offset = (Vec2(1, 1) - pivot * 2) * cursorOffset;
    }
    hintTransform->SetPivot(pivot);
    const Vec3 place = GUIManager::Camera()->ScreenToPlane(anchor, *hintTransform->GetObject().Parent());
    SceneObject& panel = hintTransform->GetObject();
    panel.SetLocalPosition({place.x + offset.x, place.y + offset.y, 0});
    const Vec3 besideTarget = panel.LocalPosition();
    Layout::Rebuild(panel);  // The texts may have changed its size.
    KeepOnScreen(*hintTransform);
    if (isVertical) LeaveSelectionFree();
    wayToTarget = besideTarget - panel.LocalPosition();

    for (const Ref<Rect>& each : {arrow, verticalArrow}) {
        if (each) each->GetObject().SetActive(false);
    }
    UpdateArrow();
}

void UIHint::KeepOnScreen(const Rect& panel) {
    const SceneObject& canvas = Canvas::Around(panel.GetObject())->GetObject();
    const Rectangle own = AreaOn(canvas, panel), &room = Rect::Of(&canvas)->Area();
    MoveOn(canvas, panel.GetObject(),
           {std::max(std::min(0.0f, room.Right() - own.Right()), room.Left() - own.Left()),
            std::max(std::min(0.0f, room.Top() - own.Top()), room.Bottom() - own.Bottom()), 0});
}

void UIHint::LeaveSelectionFree() const {
    const Ref<SelectionHighlight>& highlight = SelectionHighlight::Instance();
    if (!highlight || !highlight->Marked()) return;
    const SceneObject& canvas = Canvas::Around(hintTransform->GetObject())->GetObject();
    const Rectangle own = AreaOn(canvas, *hintTransform), &room = Rect::Of(&canvas)->Area();
    const Rectangle selected = AreaOf(highlight->MarkedBounds());
    if (!own.Overlaps(selected)) return;
    const float toLeft = own.Right() - selected.Left(), toRight = selected.Right() - own.Left();
    const float toTop = selected.Top() - own.Bottom();
    const bool fitsLeft = own.Left() - toLeft >= room.Left(), fitsRight = own.Right() + toRight <= room.Right();
    // The left is preferred, because the speeches of lessons are on the right.
    if (fitsLeft && (!fitsRight || toLeft < toRight + own.size.x)) {
        MoveOn(canvas, hintTransform->GetObject(), {-toLeft, 0, 0});
    } else if (fitsRight) {
        MoveOn(canvas, hintTransform->GetObject(), {toRight, 0, 0});
    } else if (own.Top() + toTop <= room.Top()) {
        MoveOn(canvas, hintTransform->GetObject(), {0, toTop, 0});
    }
}

void UIHint::UpdateArrow() {
    const Ref<Rect> shown = isVertical ? verticalArrow : arrow;
    if (!shown) return;
    const Vec2 pivot = hintTransform->Pivot();
    Vec2 place;
    Vec3 scale(1, 1, 1);
    if (isVertical) {
        const bool isAbove = pivot.y < 0.5f;
        place = isAbove ? down : up;
        // The arrow stays at the target, unless the hint has moved away from it.
        const float farthest = (hintTransform->Size().x - shown->Size().x) / 2;
        if (std::abs(wayToTarget.x) > farthest || std::abs(wayToTarget.y) > 1) return;
        place.x += wayToTarget.x;
        if (!isAbove) scale.y = -1;
    } else {
        const bool isBeside = pivot.x < 0.5f;  // The hint is to the right of the target.
        place = isBeside ? left : right;
        place.y *= 1 - 2 * pivot.y;  // Always offset towards the hint's centre.
        if (!isBeside) (horizontalFlip ? scale.x : scale.y) = -1;
    }
    shown->SetAnchors(pivot, pivot);
    shown->SetAnchoredPosition(place);
    shown->GetObject().SetLocalScale(scale);
    shown->GetObject().SetActive(true);
}

void UIHint::OnUpdate() {
    if (!IsOpened()) return;
    using enum PressPhase;
    const bool isHeld = Input::IsHeld();
    if (isPressed == SecondRelease) {
        Close();
    } else if (isHeld == (isPressed == InitRelease)) {
        isPressed = static_cast<PressPhase>(static_cast<int>(isPressed) + 1);
    }
}

}  // namespace Tolvar::SDK
