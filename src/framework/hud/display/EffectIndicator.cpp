/*
 * Shows the remaining time of one effect and explains the effect in a hint. The clock updates the
 * text only while the component is enabled, but the listener for the start of an effect is added
 * at creation and stays through disabling. Explain is reached both as a named operation and
 * through the delay queue.
 */
#include "hud/display/EffectIndicator.h"

#include "core/runtime/Delay.h"
#include "engine/canvas/Label.h"
#include "engine/drawing/Sprite.h"
#include "gui/windows/GUIController.h"
#include "gui/windows/HintData.h"
#include "player/effects/PlayerEffects.h"

namespace Tolvar::SDK {

void EffectIndicator::Describe(TypeBuilder<EffectIndicator>& type) {
    type.Base<Component>()
        .Field("effect", &EffectIndicator::effect)
        .Field("timeText", &EffectIndicator::timeText)
        .Operation("Explain", &EffectIndicator::Explain);
}

void EffectIndicator::OnCreate() {
    // Effects are compared by address, so the field must refer to the very object that is reported
    // as started.
    PlayerEffects::OnEffectStart.Add(this, [this](const EffectData& started) {
        // Waits until the window in which the player got the effect has closed.
        if (&started == effect) {
            Delay::CallInQueueLate(Bind<&EffectIndicator::Explain>(this), this, 1, Delay::Defaults());
        }
    });
}

void EffectIndicator::OnEnable() {
    Clocks::OnTick.Add<&EffectIndicator::ShowTime>(this);
    // Without this call the old text would stay until the next tick.
    ShowTime();
}

void EffectIndicator::OnDisable() { Clocks::OnTick.Remove<&EffectIndicator::ShowTime>(this); }

void EffectIndicator::ShowTime() const {
    const int left = PlayerEffects::Current()->GetEndTime(*effect).SecondsLeft();
    timeText->SetText(Clocks::SecToTimeWithoutLetters(static_cast<float>(left)));
}

void EffectIndicator::Explain() {
    // The queued call may come when the object is already hidden again, and a hint needs a visible
    // object to belong to.
    if (!GetObject().IsActiveInScene()) return;
    // Reads the end time anew at each call, so a changed end time is picked up while the hint is
    // open.
    const auto end = [this] { return PlayerEffects::Current()->GetEndTime(*effect).End(); };
    GUIController::ShowHint(&GetObject(), {.title = effect->NameKey(),
                                           .description = effect->Description(),
                                           .icon = effect->Icon(),
                                           .flags = {HintFlags::CleanDescription},
                                           .timer = {this, end}});
}

}  // namespace Tolvar::SDK
