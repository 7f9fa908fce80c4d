#pragma once

#include <string>

#include "engine/events/Subscriptions.h"
#include "engine/scene/Component.h"
#include "items/stacks/Item.h"
#include "offers/special/OfferCountdown.h"

namespace Engine {
class Particles;
class StateAnimator;
}  // namespace Engine

namespace Tolvar::SDK {

class ModeSwitcher;
class UIValueSlider;

/// The money box on the heads-up display. It shows how full the box is and how long a full one lasts, and it is hidden
/// while there is no box.
class UIMoneyBoxButton final : public Component {
public:
    static void Describe(TypeBuilder<UIMoneyBoxButton>& type);

    enum class ButtonMode { Reached, Filled, LastSeconds, Unreached };

    ButtonMode Mode() const { return mode; }

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override { whileEnabled.Clear(); }

private:
    void Show();
    void Refresh();
    void OnTick();
    void SetMode(ButtonMode newMode);
    void ApplyMode() const;
    void Trigger(const std::string& name) const;

    void HandleRefill(double amount);
    void HandleRewarded(const ItemList& items);
    void HandleRestarted();

    Ref<Label> timer;
    bool refillSingleItem = false;
    DisplayType refillType = DisplayType::Normal, rewardedType = DisplayType::Normal;
    int lastSecondsLength = 600, lastSecondsEmit = 3;
    std::string refillTrigger = "Refill", filledTrigger = "Filled", reachedTrigger = "Reached",
                rewardedTrigger = "Rewarded", withdrawnTrigger = "Withdrawn", purchasedTrigger = "Purchased",
                restartedTrigger = "Restarted";
    // These five are optional.
    Ref<ModeSwitcher> moneyBoxTypeSwitcher;  // its modes are named after currencies
    Ref<ModeSwitcher> switcher;              // one mode for each ButtonMode; the last may be missing
    Ref<UIValueSlider> slider;
    Ref<Particles> lastSecondsEffect;
    Ref<StateAnimator> animator;

    ButtonMode mode = ButtonMode::Reached;
    OfferCountdown countdown;
    Subscriptions whileEnabled;
};

/// Sets the animator's flag "Filled" while the money box holds enough to be bought.
class MoneyBoxIndicator final : public Component {
public:
    static void Describe(TypeBuilder<MoneyBoxIndicator>& type);

    void OnCreate() override;

private:
    void Refresh();

    Ref<StateAnimator> animator;
};

}  // namespace Tolvar::SDK
