#pragma once

#include <vector>

#include "core/Core.h"
#include "engine/animation/Tweens.h"
#include "engine/input/PointerEvent.h"
#include "gui/controls/Glow.h"

namespace Tolvar::SDK {

struct EnhancedButtonKind;

/// Lets whatever can be pressed answer at once: it shrinks, lights up and clicks. What happens after a tap is up to the
/// Button beside it, which leaves the answer to this one with a `pressedScale` of 1.
class EnhancedButton final : public Component, public IPointerPress {
public:
    static void Describe(TypeBuilder<EnhancedButton>& type);

    /// True when it is pressed, false when it is let go.
    Event<bool> OnTap;
    /// At rest at once.
    void UpdateScale();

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
    bool isCustom = false;  // the colours are those of the tweens themselves

    std::vector<Vec3> startScale;
    std::vector<Glow> glows;
    bool isPressed = false;
};

}  // namespace Tolvar::SDK
