/*
 * Shows how long a train or plane is still away and sells an early arrival. The shared base runs
 * the countdown and the payment, and asks its subclasses for the deadline, the traveller and what
 * to do once paid. A subclass must therefore store its railway or airport before it calls the base
 * Open, which already fills the rewards. The timer panel at the end does the countdown alone and
 * leaves the payment to its caller's action.
 */
#include "town/transport/SpeedUpWindows.h"

#include <algorithm>

#include "core/localisation/Language.h"
#include "core/runtime/Clocks.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/widgets/Button.h"
#include "gui/lists/GUIList.h"
#include "gui/sliders/UITimeSlider.h"
#include "itemgui/widgets/ItemPrefab.h"
#include "items/payment/Payment.h"
#include "orders/windows/UIOrderDetailPanel.h"
#include "player/effects/EffectData.h"
#include "presentation/animators/CounterTextAnimated.h"
#include "town/transport/EntityAirport.h"
#include "town/transport/EntityRailway.h"
#include "town/transport/EntityTrain.h"

namespace Tolvar::SDK {

void UISpeedUpTransport::Describe(TypeBuilder<UISpeedUpTransport>& type) {
    type.Base<UIBaseSpeedUp>().Field("effectSpeedUp", &UISpeedUpTransport::effectSpeedUp);
}

bool UISpeedUpTransport::Open(const Ref<EntityBase>& entity) {
    // The check for an open window comes first because a second subscription of Pay would make one
    // click pay twice.
    if (IsOpened() || !UIBaseSpeedUp::Open(entity)) return false;
    if (rewardItems) InitRewards();
    subscriptions.Add<&UISpeedUpTransport::Pay>(couseNowButton->OnClick, this);
    return true;
}

// The deadline is read anew on each pass, so a change to it shows within a second. The texts are
// set at least once, even if the time is already over, and the window closes itself when the
// deadline stops running.
Routine<> UISpeedUpTransport::UpdateTimer() {
    do {
        const int seconds = ArrivalTime().SecondsLeft();
        speedUpPriceText->SetText(DeliverySpeedUpLabel(seconds, EffectDatabase::GetEntryByName(effectSpeedUp)));
        timeText->SetText(Language::SecToTime(seconds));
        co_await Seconds(1);
    } while (ArrivalTime().IsRunning());
    Close();
}

void UISpeedUpTransport::Pay() {
    // The countdown looks only once a second, so a click can come after the arrival but before the
    // window has closed. Nothing is charged then.
    if (ArrivalTime().IsOver()) {
        Close();
        return;
    }
    const Ref<EffectData> free = EffectDatabase::GetEntryByName(effectSpeedUp);
    Payment::PaySpeedUp(ArrivalTime(), Action(this, [this] { CouseBoatNow(); }),
                        CurrentEntity()->EntityData().Settings().PaymentTag, Traveller()->ViewGameObject().Get(),
                        free && free->IsActive());
}

// UISpeedUpTrain ------------------------------------------------------------------------------------------------------

void UISpeedUpTrain::Describe(TypeBuilder<UISpeedUpTrain>& type) {
    type.Name("UISpeedUpTrain")
        .Base<UISpeedUpTransport>()
        .Field("effectDoubleRewards", &UISpeedUpTrain::effectDoubleRewards);
}

bool UISpeedUpTrain::Open(const Ref<EntityBase>& entity) {
    auto* const railway = dynamic_cast<EntityRailway*>(entity.Get());
    if (railway == nullptr) return false;
    entityRailway = railway;
    const std::vector<Ref<EntityTrain>> away = TrainsAway();
    // With trains due in 100 and 300 seconds, the second one sets the countdown and the price, and
    // paying calls in both. If no train is away, max_element returns the end, fartherTrain becomes
    // null and the window doesn't open.
    const auto last = std::ranges::max_element(away, {}, [](const auto& train) { return train->NextArriveTime; });
    fartherTrain = last != away.end() ? *last : nullptr;
    return fartherTrain && UISpeedUpTransport::Open(entity);
}

std::vector<Ref<EntityTrain>> UISpeedUpTrain::TrainsAway() const {
    std::vector<Ref<EntityTrain>> away;
    if (!entityRailway) return away;
    for (const Ref<EntityTrain>& train : entityRailway->Trains()) {
        if (train->IsBought && !train->IsAtStation() && train->NextArriveTime.IsSet()) away.push_back(train);
    }
    return away;
}

Deadline UISpeedUpTrain::ArrivalTime() const { return fartherTrain ? fartherTrain->NextArriveTime : Deadline(); }

Ref<EntityBase> UISpeedUpTrain::Traveller() const { return fartherTrain; }

// Needs rewardItems, which the base Open checks before the call. The rewards of all absent trains
// are gathered into one list before any card is made, so that an item paid by several trains
// doesn't get a card for each.
void UISpeedUpTrain::InitRewards() {
    ItemList rewards;
    for (const Ref<EntityTrain>& train : TrainsAway()) AddItemsToListWithoutDuplicates(train->RewardItems(), rewards);
    const Ref<EffectData> doubling = EffectDatabase::GetEntryByName(effectDoubleRewards);
    rewardItems->Clear();
    for (const Shared<Item>& reward : rewards) {
        const int id = reward->ID();
        // Experience, coins and gems get no card here, though the trains still pay them.
        if (id == Item::ExperienceID() || id == Item::CoinID() || id == Item::GemID()) continue;
        ItemPrefab& card = *rewardItems->GetItem<ItemPrefab>();
        card.Init(reward->Data(), reward->Count());
        const auto counter = card.GetObject().FindBelow<CounterTextAnimated>(Search::All);
        // RewardItems leaves the doubling out, so it is applied here for display: a reward of 5
        // gives the counter the values 5 and 10.
        if (counter && doubling && doubling->IsActive()) counter->Set(reward->Count(), reward->Count() * 2);
    }
}

void UISpeedUpTrain::CouseBoatNow() {
    // TrainsAway is evaluated again, so a train that came back while the window was open is left
    // out. It returns its own list, which SpeedUp can't disturb during the loop.
    for (const Ref<EntityTrain>& train : TrainsAway()) train->SpeedUp();
    Close();
}

// UISpeedUpAirplane ---------------------------------------------------------------------------------------------------

void UISpeedUpAirplane::Describe(TypeBuilder<UISpeedUpAirplane>& type) {
    type.Name("UISpeedUpAirplane").Base<UISpeedUpTransport>();
}

bool UISpeedUpAirplane::Open(const Ref<EntityBase>& entity) {
    auto* const airport = dynamic_cast<EntityAirport*>(entity.Get());
    if (airport == nullptr) return false;
    entityAirport = airport;
    return UISpeedUpTransport::Open(entity);
}

Deadline UISpeedUpAirplane::ArrivalTime() const { return entityAirport ? entityAirport->ArriveTime : Deadline(); }

Ref<EntityBase> UISpeedUpAirplane::Traveller() const { return entityAirport; }

// A flight has no rewards to list. OnClose turns the list on again, or it would stay hidden after
// this window.
void UISpeedUpAirplane::InitRewards() { rewardItems->GetObject().SetActive(false); }

void UISpeedUpAirplane::CouseBoatNow() {
    Close();
    if (entityAirport) entityAirport->ArriveTime.Finish();
}

void UISpeedUpAirplane::OnClose() {
    UISpeedUpTransport::OnClose();
    if (rewardItems) rewardItems->GetObject().SetActive(true);
}

// UIAirplaneTimerPanel ------------------------------------------------------------------------------------------------

void UIAirplaneTimerPanel::Describe(TypeBuilder<UIAirplaneTimerPanel>& type) {
    type.Name("UIAirplaneTimerPanel")
        .Base<Component>()
        .Field("titleText", &UIAirplaneTimerPanel::titleText)
        .Field("titleTag", &UIAirplaneTimerPanel::titleTag)
        .Field("timeSlider", &UIAirplaneTimerPanel::timeSlider)
        .Field("priceText", &UIAirplaneTimerPanel::priceText)
        .Field("speedUpButton", &UIAirplaneTimerPanel::speedUpButton);
}

// May be called again for a new trip: clearing the subscriptions drops the previous action and
// tick handler. The end time must be stored before SetProgress, which reads it.
void UIAirplaneTimerPanel::Init(float cooldown, const Deadline& end, Action<> onSpeedUp) {
    titleText->SetText(Language::Get(titleTag));
    endTime = end;
    timeSlider->SetInstant(end.SecondsLeft(), cooldown);
    SetProgress();
    subscriptions.Clear();
    subscriptions.Add(speedUpButton->OnClick, this, [onSpeedUp] {
        if (onSpeedUp) onSpeedUp();
    });
    subscriptions.Add<&UIAirplaneTimerPanel::SetProgress>(Clocks::OnTick, this);
}

void UIAirplaneTimerPanel::SetProgress() {
    timeSlider->Set(endTime.SecondsLeft());
    // Passing no effect means that this label doesn't take a free speed-up into account.
    priceText->SetText(DeliverySpeedUpLabel(endTime.SecondsLeft(), nullptr));
}

}  // namespace Tolvar::SDK
