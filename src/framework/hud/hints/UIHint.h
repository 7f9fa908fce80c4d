#pragma once

#include <array>

#include "engine/values/Value.h"
#include "gui/windows/HintData.h"
#include "gui/windows/WindowBase.h"

namespace Engine {
class Rect;
}

namespace Tolvar::SDK {

/// A small window beside what the player has touched, with an arrow that points there. It stays when the finger is
/// lifted; the next tap, wherever it goes, closes it.
class UIHint : public WindowBase {
public:
    static void Describe(TypeBuilder<UIHint>& type);

    /// Takes over on which side of the target it is to stand.
    virtual void Init(const Ref<SceneObject>& target, const HintData& data);

    void OnUpdate() override;

protected:
    /// Opens it, or leaves it open, for something new. Asked about the same thing again, or touched at the same place,
    /// it closes; then, and when it may not open, the answer is no.
    bool TryOpenHint(const Value& target, const Ref<SceneObject>& tapTarget);
    /// Places it beside something of the interface or of the world; beside the pointer without a target.
    virtual void OnInit(const Ref<SceneObject>& tapTarget = {});
    void OnClose() override;

private:
    /// Two taps: the one that has opened it, and the one that closes it.
    enum class PressPhase { InitHolding, InitRelease, SecondHolding, SecondRelease };
    /// On the screen: the middles of the target's edges.
    struct Edges {
        Vec2 left, right, top, bottom;
    };

    static Edges EdgesOf(const Ref<SceneObject>& target);
    void SetPosition(const Edges& target);
    void KeepOnScreen() const;
    Routine<> UpdateArrow();

    Ref<Rect> hintTransform;  // what is placed
    Vec2 pivotBounds{0, 1};   // the lowest and the highest one
    // Beside the target: the gap, and the place of the arrow on either edge of the hint, from the height of its pivot.
    Vec2 cursorOffset{8, 8}, left{-2.5f, 22.8f}, right{0, 22.8f};
    Ref<Rect> arrow;
    bool horizontalFlip = false;
    // Above or below it, where that is wanted: always, or while one of these windows is open.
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
