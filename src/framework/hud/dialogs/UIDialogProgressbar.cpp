/*
 * Drives a progress bar that is either set once from fixed numbers or updated by the clock as a
 * countdown. For a countdown, Init stores the timer and the dialog, subscribes Tick and calls it
 * once; Tick then runs until the time is up, the part is disabled or the part is set up again.
 * OnDisable serves both as cleanup and as the reset at the start of Init.
 */
#include "hud/dialogs/UIDialogProgressbar.h"

#include "core/data/NumberShortener.h"
#include "core/localisation/Language.h"
#include "core/runtime/Clocks.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/widgets/Button.h"
#include "engine/log/Log.h"
#include "gui/sliders/UIValueSlider.h"
#include "hud/dialogs/UIDialog.h"
#include "items/payment/GamePricing.h"

namespace Tolvar::SDK {

void UIDialogProgressbar::Describe(TypeBuilder<UIDialogProgressbar>& type) {
    type.Name("UIDialogProgressbar")
        .Base<UIDialogPart>()
        .Field("Icon", &UIDialogProgressbar::icon)
        .Field("slider", &UIDialogProgressbar::slider)
        .Field("FillText", &UIDialogProgressbar::fillText)
        .Field("SpeedUpButton", &UIDialogProgressbar::speedUpButton)
        .Field("SpeedUpPrice", &UIDialogProgressbar::speedUpPrice)
        .Field("pattern", &UIDialogProgressbar::pattern);
}

void UIDialogProgressbar::Init(UIDialog& dialog, const GUIController::DialogElement& element) {
    const auto& data = dynamic_cast<const GUIController::Progressbar&>(element);
    if (icon) {
        icon->GetObject().SetActive(static_cast<bool>(data.Icon));
        icon->SetSprite(data.Icon);
    }
    // A reused part may still have a timer, a tick listener and a click handler. This also hides
    // the speed-up button, which only a timer with a speed-up action shows again.
    OnDisable();
    if (const auto* timer = dynamic_cast<const GUIController::TimerProgressbar*>(&element)) {
        currentTimer = Shared(timer);
        shownIn = &dialog;
        if (speedUpButton) {
            speedUpButton->GetObject().SetActive(static_cast<bool>(timer->OnSpeedup));
            speedUpButton->OnClick.Add(&dialog, [&dialog, speedUp = timer->OnSpeedup] {
                // A speed-up closes the dialog, so this check keeps another click on the closing
                // dialog from speeding up twice.
                if (!dialog.IsOpened()) return;
                speedUp();
                dialog.Close();
            });
        }
        Clocks::OnTick.Add<&UIDialogProgressbar::Tick>(this);
        // Fills the bar now instead of at the next tick. A timer that has already run out finishes
        // right here, inside Init.
        return Tick();
    }
    slider->SetInstant(data.Current, data.Max);
    const auto* storage = dynamic_cast<const GUIController::StorageProgressbar*>(&element);
    const std::string current = ToStringShortened(data.Current);
    // A storage of 50 that grows by 25 reads 50+25 with the default pattern, while a plain count
    // of 3 out of 10 reads 3/10.
    fillText->SetText(storage != nullptr
                          ? Language::Fill(pattern, std::array{current, ToStringShortened(storage->Addition)})
                          : current + "/" + ToStringShortened(data.Max));
}

void UIDialogProgressbar::OnDisable() {
    Clocks::OnTick.Remove<&UIDialogProgressbar::Tick>(this);
    currentTimer = nullptr;
    if (!speedUpButton) return;
    speedUpButton->OnClick.Clear();
    speedUpButton->GetObject().SetActive(false);
}

void UIDialogProgressbar::Tick() {
    // The dialog may be closing, or an earlier listener of this tick may have replaced it.
    if (!currentTimer || !shownIn->IsOpened()) return;
    const int left = currentTimer->TargetTime.SecondsLeft();
    // The bar shows the elapsed time: with a maximum of 60 and 45 seconds left it stands at 15.
    slider->Set(currentTimer->Max - left, currentTimer->Max);
    fillText->SetText(Language::SecToTime(left));
    if (speedUpPrice) speedUpPrice->SetText(ToStringShortened(GamePricing::SpeedUpPrice(left)));
    if (left > 0) return;
    // The listener and the timer are dropped before the callback runs, so the end is reported once
    // and the callback may set this part up again. The local variable keeps the timer alive during
    // the call.
    Clocks::OnTick.Remove<&UIDialogProgressbar::Tick>(this);
    if (const auto timer = std::exchange(currentTimer, nullptr); timer->OnTimerReached) {
        Guard(this, timer->OnTimerReached);
    }
}

}  // namespace Tolvar::SDK
