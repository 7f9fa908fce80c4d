#pragma once

#include "gui/windows/WindowBase.h"
#include "offers/special/OfferCountdown.h"

namespace Engine {
class Button;
}  // namespace Engine

namespace Tolvar::SDK {

/// The button on the heads-up display that counts down the running energy offer. It is shown only in the offers' scene,
/// and queues the offer's window when an offer begins and after each arrival.
class UIEnergyOfferButton final : public Component {
public:
    static void Describe(TypeBuilder<UIEnergyOfferButton>& type);

    void OnOfferBegin();
    void OnEfferEnd();
    void OnTick();

    void OnCreate() override;

private:
    Ref<Label> timerText;
    Ref<StateAnimator> animator;  // optional; has the flag "lastSec"
    int LastSecondsLength = 180;

    OfferCountdown countdown;
    Subscriptions whileShown;
};

/// The window of the running energy offer.
class UIEnergyOFfer final : public WindowBase {
public:
    static void Describe(TypeBuilder<UIEnergyOFfer>& type);

    /// Starts the purchase and closes the window.
    void Buy();

private:
    bool TryOpen() override;
    void OnOpen() override;

    Ref<Label> countText, priceText;
    Ref<Button> buyButton;
};

}  // namespace Tolvar::SDK
