#pragma once

#include <array>

#include "engine/values/Value.h"
#include "gui/windows/HintData.h"
#include "gui/windows/WindowBase.h"

namespace Engine {
class Rect;
}

namespace Tolvar::SDK {

/// A small pop-up with an arrow that points at the touched object. It stays open when the finger is lifted and closes
/// on the next tap anywhere.
class UIHint : public WindowBase {
public:
    static void Describe(TypeBuilder<UIHint>& type);

    /// Reads from `data` on which side of the target the hint should appear.
    virtual void Init(const Ref<SceneObject>& target, const HintData& data);

    /// Moves `panel` as far as it takes to lie wholly on the screen.
    static void KeepOnScreen(const Rect& panel);

    void OnUpdate() override;

protected:
    /// Opens the hint, or keeps it open for a new target. Closes it if `target` or `tapTarget` is the same as last
    /// time. Returns false if the hint was closed or could not open.
    bool TryOpenHint(const Value& target, const Ref<SceneObject>& tapTarget);
    /// Positions the hint next to a UI or world object, or next to the pointer if `tapTarget` is null.
    virtual void OnInit(const Ref<SceneObject>& tapTarget = {});
    void OnClose() override;

private:
    /// Tracks the tap that opened the hint and the tap that closes it.
    enum class PressPhase { InitHolding, InitRelease, SecondHolding, SecondRelease };
    /// The midpoints of the target's edges, in screen coordinates.
    struct Edges {
        Vec2 left, right, top, bottom;
    };

    static Edges EdgesOf(const Ref<SceneObject>& target);
    void SetPosition(const Edges& target);
    /// Moves the hint aside if it covers the object that the player has selected on the map. The drag that follows
    /// often ends there. Returns whether it has moved.
    bool LeaveSelectionFree() const;
    void UpdateArrow();

    Ref<Rect> hintTransform;  // The rectangle that is positioned.
    Vec2 pivotBounds{0, 1};   // The minimum and maximum vertical pivot.
    // Horizontal layout: the gap to the target, and the arrow's offset from the pivot's height on either edge.
    Vec2 cursorOffset{8, 8}, left{-2.5f, 22.8f}, right{0, 22.8f};
    Ref<Rect> arrow;
    bool horizontalFlip = false;
    // Vertical layout, above or below the target: used always, or only while one of `verticalUIsTypes` is open.
    bool useVerticalHint = false, verticalForAllCases = false;
    std::vector<const Type*> verticalUIsTypes;
    Vec2 verticalCursorOffset{8, 8}, up{0, 22.8f}, down{0, -22.8f};
    Ref<Rect> verticalArrow;

    bool isVertical = false, isOrientationForce = false;
    PressPhase isPressed = PressPhase::InitHolding;
    Value previousTarget;
    Ref<SceneObject> previousTapTarget;
};

}  // namespace Tolvar::SDK
