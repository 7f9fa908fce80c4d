/*
 * Opens, places and closes a pop-up beside a target. A derived class calls `TryOpenHint`, fills in
 * its contents and then calls `OnInit`, which picks the layout and passes the target's edges to
 * `SetPosition`. That sets the pivot and position, rebuilds the layout, moves the panel off the
 * selected object and back onto the screen, and finally places the arrow. From then on, `OnUpdate`
 * follows the pointer and closes the hint after the next tap.
 */
#include "hud/hints/UIHint.h"

#include <algorithm>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Layout.h"
#include "engine/canvas/Rect.h"
#include "engine/drawing/Camera.h"
#include "engine/input/Input.h"
#include "engine/input/Screen.h"
#include "gui/windows/GUIManager.h"
#include "world/map/SelectionHighlight.h"

namespace Tolvar::SDK {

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
    // `None` leaves the choice of layout to `OnInit`. Any other value fixes it here.
    isOrientationForce = data.forceViewType != HintDispalyOption::None;
    if (isOrientationForce) isVertical = data.forceViewType == HintDispalyOption::Vertical;
}

bool UIHint::TryOpenHint(const Value& target, const Ref<SceneObject>& tapTarget) {
    if (!IsOpened()) {
        // If opening fails, the remembered targets stay as they were.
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
    // If the pointer is still down, its release has to be seen first. Otherwise that release would
    // count as the end of the closing tap.
    isPressed = Input::IsHeld() ? PressPhase::InitHolding : PressPhase::InitRelease;
    GetObject().SetSiblingIndex(static_cast<int>(GetObject().Parent()->Children().size()) - 1);
    if (!isOrientationForce) {
        isVertical = useVerticalHint && (verticalForAllCases || GUIManager::GetOpened(verticalUIsTypes));
    }
    SetPosition(EdgesOf(tapTarget));
}

UIHint::Edges UIHint::EdgesOf(const Ref<SceneObject>& target) {
    const Rect* rect = Rect::Of(target.Get());
    // An object without a rectangle has no extent, so all four edges collapse into one point.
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
    // The pivot follows the target's height on the screen. At 900 of 1000 it is 0.9, so most of
    // the hint hangs below that height, where there is room.
    const float height = std::clamp(middle.y / screen.y, pivotBounds.x, pivotBounds.y);
    Vec2 pivot, offset, anchor;
    if (isVertical) {
        // A target in the lower half gets the hint above it, resting on its bottom edge. One in
        // the upper half gets it below.
        pivot = {0.5f, height < 0.5f ? 0.0f : 1.0f};
        anchor = pivot.y == 0 ? target.top : target.bottom;
        offset = {verticalCursorOffset.x, (1 - 2 * pivot.y) * verticalCursorOffset.y};
    } else {
        pivot = {middle.x < screen.x / 2 ? 0.0f : 1.0f, height};
        anchor = pivot.x == 0 ? target.right : target.left;
        // The factor 1 - 2 * pivot turns the offset away from the target. For the pivot (1, 0.25)
        // and an offset of (8, 8) it gives (-8, 4).
        offset = (Vec2(1, 1) - pivot * 2) * cursorOffset;
    }
    hintTransform->SetPivot(pivot);
    // The parent's plane is used because the result is set as a local position.
    const Vec3 place = GUIManager::Camera()->ScreenToPlane(anchor, *hintTransform->GetObject().Parent());
    SceneObject& panel = hintTransform->GetObject();
    panel.SetLocalPosition({place.x + offset.x, place.y + offset.y, 0});
    Layout::Rebuild(panel);  // The texts may have changed its size.
    // This comes before `KeepOnScreen`, so staying on the screen takes priority over leaving the
    // selection free.
    const bool isAside = isVertical && LeaveSelectionFree();
    KeepOnScreen(*hintTransform);

    for (const Ref<Rect>& each : {arrow, verticalArrow}) {
        if (each) each->GetObject().SetActive(false);
    }
    // After a move aside the arrow would no longer point at the target, so it stays hidden.
    if (!isAside) UpdateArrow();
}

void UIHint::KeepOnScreen(const Rect& panel) {
    SceneObject &object = panel.GetObject(), &canvas = Canvas::Around(object)->GetObject();
    const auto [lowerLeft, upperLeft, upperRight, lowerRight] = panel.Corners();
    const Vec3 low = canvas.ToLocal().Point(lowerLeft), high = canvas.ToLocal().Point(upperRight);
    const Rectangle& room = Rect::Of(&canvas)->Area();
    // Overflow is measured in canvas coordinates. If the room spans -500 to 500 and the panel 450
    // to 600, the shift is -100. The outer `max` lets the left and bottom edges win when the panel
    // is larger than the canvas.
    const Vec3 shift(std::max(std::min(0.0f, room.Right() - high.x), room.Left() - low.x),
                     std::max(std::min(0.0f, room.Top() - high.y), room.Bottom() - low.y), 0);
    object.SetPosition(canvas.ToWorld().Point(canvas.ToLocal().Point(object.Position()) + shift));
}

bool UIHint::LeaveSelectionFree() const {
    const Ref<SelectionHighlight>& highlight = SelectionHighlight::Instance();
    if (!highlight || !highlight->Marked()) return false;
    SceneObject& panel = hintTransform->GetObject();
    const Vec3 selected = GUIManager::Camera()->ScreenToPlane(EdgesOf(highlight->Marked()).top, panel);
    constexpr float Room = 80;  // on each side of the object's middle
    const Rectangle& own = hintTransform->Area();
    if (!own.Overlaps({{selected.x - Room, selected.y - Room}, {2 * Room, 2 * Room}})) return false;
    // These are the distances that clear the square on either side, and the shorter one is taken.
    // For a panel from -100 to 100 and a selection at 30, they are 150 to the left and 210 to the
    // right, so the right edge ends at -50.
    const float toLeft = own.Right() - selected.x + Room, toRight = selected.x + Room - own.Left();
    panel.SetLocalPosition(panel.LocalPosition() + Vec3(toLeft < toRight ? -toLeft : toRight, 0, 0));
    return true;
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
        if (!isAbove) scale.y = -1;
    } else {
        const bool isBeside = pivot.x < 0.5f;  // The hint is to the right of the target.
        place = isBeside ? left : right;
        // With the default 22.8, a pivot height of 0 gives 22.8, 0.5 gives 0 and 1 gives -22.8.
        place.y *= 1 - 2 * pivot.y;  // Always offset towards the hint's centre.
        if (!isBeside) (horizontalFlip ? scale.x : scale.y) = -1;
    }
    // Anchoring at the hint's pivot puts the arrow on the edge that faces the target, at the
    // target's height in the horizontal layout unless bounds or screen edges interfered.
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
