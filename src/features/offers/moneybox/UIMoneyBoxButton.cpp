/*
 * Mirrors the state of the static MoneyBox in a button on the heads-up display, and in one
 * animator flag of a separate indicator. The subscriptions made in OnCreate bring the button back
 * when a box appears, while those in whileEnabled exist only between OnEnable and OnDisable.
 * Refresh reads the box anew before a handler fires its animator trigger, except after a purchase.
 * Once the box is filled, OnTick takes over the mode and the countdown. SetMode passes only
 * changes on to ApplyMode, which drives the switcher.
 */
#include "offers/moneybox/UIMoneyBoxButton.h"

#include "core/runtime/Clocks.h"
#include "engine/animation/StateAnimator.h"
#include "engine/particles/Particles.h"
#include "engine/scene/SceneObject.h"
#include "gui/sliders/UIValueSlider.h"
#include "itemgui/flights/DropAnimator.h"
#include "offers/moneybox/MoneyBox.h"
#include "player/profile/Player.h"
#include "presentation/modes/ModeSwitcher.h"

namespace Tolvar::SDK {

// UIMoneyBoxButton ----------------------------------------------------------------------------------------------------

void UIMoneyBoxButton::Describe(TypeBuilder<UIMoneyBoxButton>& type) {
    using Self = UIMoneyBoxButton;
    type.Base<Component>()
        .Field("moneyBoxTypeSwitcher", &Self::moneyBoxTypeSwitcher)
        .Field("timer", &Self::timer)
        .Field("refillSingleItem", &Self::refillSingleItem)
        .Field("slider", &Self::slider)
        .Field("refillType", &Self::refillType)
        .Field("rewardedType", &Self::rewardedType)
        .Field("lastSecondsLength", &Self::lastSecondsLength)
        .Field("lastSecondsEffect", &Self::lastSecondsEffect)
        .Field("lastSecondsEmit", &Self::lastSecondsEmit)
        .Field("animator", &Self::animator)
        .Field("refillTrigger", &Self::refillTrigger)
        .Field("filledTrigger", &Self::filledTrigger)
        .Field("reachedTrigger", &Self::reachedTrigger)
        .Field("rewardedTrigger", &Self::rewardedTrigger)
        .Field("withdrawnTrigger", &Self::withdrawnTrigger)
        .Field("purchasedTrigger", &Self::purchasedTrigger)
        .Field("restartedTrigger", &Self::restartedTrigger)
        .Field("switcher", &Self::switcher);
}

void UIMoneyBoxButton::OnCreate() {
    Player::OnAfterLoaded.Add(this, [this](Player& player) {
        if (!player.IsCurrent()) GetObject().SetActive(false);
    });
    // These two must outlast a disabling, since Show is what activates the hidden button again. In
    // whileEnabled they would be gone just when they are needed.
    MoneyBox::OnInitialized.Add<&UIMoneyBoxButton::Show>(this);
    MoneyBox::OnRestarted.Add<&UIMoneyBoxButton::HandleRestarted>(this);
    // SetMode ignores an unchanged mode and the field starts as Reached, so without this call a
    // box that is reached from the start would never get its mode to the switcher.
    ApplyMode();
}

void UIMoneyBoxButton::OnEnable() {
    // Without a box the button hides before it subscribes to anything. Show activates it later,
    // and this method then runs from the top.
    if (!MoneyBox::IsInitialized()) return GetObject().SetActive(false);
    Refresh();

    const auto refreshOn = [this](auto& event, const std::string& trigger) {
        // The handler holds a reference to the trigger's name, so pass only strings that live as
        // long as the button, such as its fields. A temporary would dangle.
        whileEnabled.Add(event, this, [this, &trigger] {
            Refresh();
            Trigger(trigger);
        });
    };
    refreshOn(MoneyBox::OnReached, reachedTrigger);
    refreshOn(MoneyBox::OnFilled, filledTrigger);
    refreshOn(MoneyBox::OnWithdrawn, withdrawnTrigger);
    whileEnabled.Add<&UIMoneyBoxButton::HandleRefill>(MoneyBox::OnRefill, this);
    whileEnabled.Add<&UIMoneyBoxButton::HandleRewarded>(MoneyBox::OnRewarded, this);
    whileEnabled.Add(MoneyBox::OnPurchased, this, [this] {
        // Sets the mode directly instead of reading the box through Refresh, so the slider and the
        // timer text keep their last values.
        SetMode(ButtonMode::Unreached);
        Trigger(purchasedTrigger);
    });
    whileEnabled.Add(MoneyBox::OnDeinitialized, this, [this] { GetObject().SetActive(false); });
    whileEnabled.Add<&UIMoneyBoxButton::OnTick>(Clocks::OnTick, this);
}

void UIMoneyBoxButton::Show() {
    GetObject().SetActive(true);
    if (moneyBoxTypeSwitcher && MoneyBox::ItemData()) moneyBoxTypeSwitcher->SetMode(MoneyBox::ItemData()->Name());
}

void UIMoneyBoxButton::Refresh() {
    // A filled box gets its mode from OnTick, which works out whether Filled or LastSeconds
    // applies.
    if (!MoneyBox::IsFilled()) SetMode(MoneyBox::IsReached() ? ButtonMode::Reached : ButtonMode::Unreached);
    // Lets OnTick rewrite the text even if the new time left falls in the same minute as the old
    // one.
    countdown.Invalidate();
    OnTick();
    if (slider) slider->Set(MoneyBox::CurrentCount(), MoneyBox::MaxCount());
}

void UIMoneyBoxButton::OnTick() {
    if (!MoneyBox::IsInitialized() || !MoneyBox::IsFilled()) return;
    // With the default length of 600, a box with 600 seconds left is still Filled and shows whole
    // minutes. At 599 LastSeconds begins and the text follows the seconds.
    const bool isLastSeconds = countdown.Show(*timer, MoneyBox::EndTime().SecondsLeft(), lastSecondsLength);
    SetMode(isLastSeconds ? ButtonMode::LastSeconds : ButtonMode::Filled);
    if (isLastSeconds && lastSecondsEffect) lastSecondsEffect->Emit(lastSecondsEmit);
}

void UIMoneyBoxButton::SetMode(ButtonMode newMode) {
    // Stores the mode before ApplyMode reads it. The comparison keeps OnTick from resetting the
    // switcher at every tick.
    if (std::exchange(mode, newMode) != newMode) ApplyMode();
}

void UIMoneyBoxButton::ApplyMode() const {
    if (!switcher) return;
    // Unreached has the value 3, so a switcher with three modes has none for it and shows Reached
    // instead. With four modes it gets its own.
    const bool isLegacyModes = switcher->Count() <= static_cast<int>(ButtonMode::Unreached);
    switcher->ResetMode();
    switcher->SetMode(isLegacyModes && mode == ButtonMode::Unreached ? ButtonMode::Reached : mode);
}

void UIMoneyBoxButton::Trigger(const std::string& name) const {
    if (animator) animator->SetTrigger(name);
}

void UIMoneyBoxButton::HandleRefill(double amount) {
    Refresh();
    // With refillSingleItem set, a refill of 50 plays as a single item.
    DropAnimator::PlayParticleEffect(MoneyBox::ItemId(), refillSingleItem ? 1 : amount, nullptr, &GetObject(),
                                     refillType, false);
    Trigger(refillTrigger);
}

void UIMoneyBoxButton::HandleRewarded(const ItemList& items) {
    Refresh();
    for (const Shared<Item>& item : items) {
        DropAnimator::PlayParticleEffect(item->ID(), item->Count(), &GetObject(), rewardedType);
    }
    Trigger(rewardedTrigger);
}

void UIMoneyBoxButton::HandleRestarted() {
    // An active button gets no new OnEnable from Show, so it is refreshed here. An inactive one is
    // refreshed by being enabled.
    if (GetObject().IsActive() && MoneyBox::IsInitialized()) {
        Refresh();
        Trigger(restartedTrigger);
    }
    Show();
}

// MoneyBoxIndicator ---------------------------------------------------------------------------------------------------

void MoneyBoxIndicator::Describe(TypeBuilder<MoneyBoxIndicator>& type) {
    type.Name("MoneyBoxIndicator").Base<Component>().Field("animator", &MoneyBoxIndicator::animator);
}

void MoneyBoxIndicator::OnCreate() {
    Player::OnLoadFinished.Add<&MoneyBoxIndicator::Refresh>(this);
    MoneyBox::OnWithdrawn.Add<&MoneyBoxIndicator::Refresh>(this);
    for (auto* event :
         {&MoneyBox::OnInitialized, &MoneyBox::OnRestarted, &MoneyBox::OnReached, &MoneyBox::OnDeinitialized}) {
        event->Add<&MoneyBoxIndicator::Refresh>(this);
    }
}

void MoneyBoxIndicator::Refresh() {
    // The flag is called Filled but follows IsReached, so it is set before the box is full.
    // Without a box it is false.
    if (animator) animator->SetBool("Filled", MoneyBox::IsInitialized() && MoneyBox::IsReached());
}

}  // namespace Tolvar::SDK
