#pragma once

#include <vector>

#include "core/Core.h"
#include "engine/animation/Tweens.h"
#include "engine/input/PointerEvent.h"
#include "gui/controls/Glow.h"

namespace Tolvar::SDK {

struct EnhancedButtonKind;

/// Adds press feedback to a control: it shrinks, lights up and plays a click. The Button on the same object handles the
/// tap, and should have a `pressedScale` of 1 so that it doesn't scale as well.
class EnhancedButton final : public Component, public IPointerPress {
public:
    static void Describe(TypeBuilder<EnhancedButton>& type);

    /// Raised with true on press and false on release.
    Event<bool> OnTap;
    /// Resets the scale to its resting value without animation.
    void UpdateScale();
    /// Returns the scale tweens, followed by the colour tweens.
    std::vector<Ref<Tween>> GetTweenerList() const;

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;

    void OnCreate() override;
    void OnDisable() override;

private:
    const EnhancedButtonKind& Kind() const;
    void LightUp(size_t index);
    void GoOut();

    int buttonType = 0;
    std::vector<Ref<ScaleTween>> scaleTweener;
    std::vector<Ref<ColorTween>> colorTweener;
    bool isCustom = false;  // use the colours set on the tweens

    std::vector<Vec3> startScale;
    std::vector<Glow> glows;
    bool isPressed = false;
};

}  // namespace Tolvar::SDK
