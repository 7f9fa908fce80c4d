/*
 * Turns pointer events into press feedback: a press plays the scale tweens forward, lights the
 * graphics of the colour tweens and plays a sound, and a release undoes it. The flag isPressed
 * pairs the two, so OnTap reports false only after an accepted press, whether that ends by release
 * or by disabling. OnCreate has to run first, because it stores the resting scales and makes one
 * Glow for each colour tween.
 */
#include "gui/controls/EnhancedButton.h"

#include "core/runtime/AudioController.h"
#include "engine/canvas/Graphic.h"
#include "engine/canvas/widgets/Button.h"
#include "gui/controls/EnhancedButtonSettings.h"

namespace Tolvar::SDK {

void EnhancedButton::Describe(TypeBuilder<EnhancedButton>& type) {
    type.Name("EnhancedButton")
        .Base<Component>()
        .Field("buttonType", &EnhancedButton::buttonType)
        .Field("scaleTweener", &EnhancedButton::scaleTweener)
        .Field("colorTweener", &EnhancedButton::colorTweener)
        .Field("isCustom", &EnhancedButton::isCustom);
}

const EnhancedButtonKind& EnhancedButton::Kind() const {
    // Static, because the method returns a reference that must outlive the call.
    static const EnhancedButtonKind Defaults;
    const auto kinds = EnhancedButtonSettings::Instance();
    const EnhancedButtonKind* kind = kinds ? kinds->Item(buttonType) : nullptr;
    return kind != nullptr ? *kind : Defaults;
}

void EnhancedButton::OnCreate() {
    const EnhancedButtonKind& kind = Kind();
    for (const Ref<ScaleTween>& tween : scaleTweener) {
        const Vec3 start = tween->Value();
        startScale.push_back(start);
        // With a resting scale of 1 and a PressedSize of 0.9, the tween runs from 1 to 0.9.
        tween->SetStages({start, start * kind.PressedSize});
        tween->SetDuration(kind.Duration);
        tween->SetEase(Ease::easeInOutSine);
    }
    glows.resize(colorTweener.size());
    for (const Ref<ColorTween>& tween : colorTweener) tween->SetDuration(kind.Duration);
}

void EnhancedButton::OnPointerDown(PointerEvent&) {
    const Ref<Button> button = Find<Button>();
    // Leaves isPressed false, so the matching pointer-up is ignored too.
    if (button && !button->IsUsable()) return;
    isPressed = true;
    for (const Ref<ScaleTween>& tween : scaleTweener) tween->PlayForward();
    for (size_t i = 0; i < glows.size(); ++i) LightUp(i);
    if (!Kind().PressSound.empty()) AudioController::Play(Kind().PressSound);
    OnTap.Raise(true);
}

void EnhancedButton::OnPointerUp(PointerEvent&) {
    if (!std::exchange(isPressed, false)) return;
    for (const Ref<ScaleTween>& tween : scaleTweener) tween->PlayReverse();
    GoOut();  // immediately, because the tap's handler may recolour the image
    OnTap.Raise(false);
}

void EnhancedButton::OnDisable() {
    UpdateScale();
    if (std::exchange(isPressed, false)) OnTap.Raise(false);
}

void EnhancedButton::UpdateScale() {
    // Counts by startScale, which is empty until OnCreate has run.
    for (size_t i = 0; i < startScale.size(); ++i) {
        if (!scaleTweener[i]) continue;
        scaleTweener[i]->SetEnabled(false);
        scaleTweener[i]->SetFactor(0);
    }
    GoOut();
}

void EnhancedButton::LightUp(size_t index) {
    const EnhancedButtonKind& kind = Kind();
    ColorTween& tween = *colorTweener[index];
    Glow& glow = glows[index];
    // OwnColor() below is valid only once Begin has succeeded.
    if (!glow.Begin(tween.Find<Graphic>(), kind.Mode)) return;
    // Multiplying keeps the graphic's tint: an own red of 0.5 and a pressed red of 0.37 end at
    // 0.185.
    if (!isCustom) tween.SetStages({kind.PressedStartColor * glow.OwnColor(), kind.PressedColor * glow.OwnColor()});
    tween.Reset();
    tween.PlayForward();
}

void EnhancedButton::GoOut() {
    for (size_t i = 0; i < glows.size(); ++i) {
        // The tween stops before the colour is restored, or it could overwrite it.
        if (glows[i].IsOn() && colorTweener[i]) colorTweener[i]->SetEnabled(false);
        glows[i].End();
    }
}

std::vector<Ref<Tween>> EnhancedButton::GetTweenerList() const {
    std::vector<Ref<Tween>> tweens(scaleTweener.begin(), scaleTweener.end());
    tweens.insert(tweens.end(), colorTweener.begin(), colorTweener.end());
    return tweens;
}

}  // namespace Tolvar::SDK
