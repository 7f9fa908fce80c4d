/*
 * Fills the orders window's detail area with one request and turns its buttons into calls on
 * DeliveryController. All three components work on the board in UIOrdersInterface::questManager.
 * UIOrderDetailPanel::Init shows a request and, if that is on its way, starts the trip slider,
 * which follows the clock and tells the panel when to offer the speed-up. A watched video only
 * marks the request as doubled; its rewards change later, when the controller reports it complete.
 * UIQuestProgressBar counts down a dropped request's wait in the same tick-driven way.
 */
#include "orders/windows/UIOrderDetailPanel.h"

#include <algorithm>

#include "core/data/NumberShortener.h"
#include "core/extensions/ExList.h"
#include "core/runtime/Clocks.h"
#include "core/runtime/Delay.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/widgets/Button.h"
#include "engine/particles/Particles.h"
#include "entities/components/CustomComponentsController.h"
#include "gui/fonts/FontColorSettings.h"
#include "gui/lists/GUIList.h"
#include "gui/sliders/Slider.h"
#include "gui/toasts/SoaringText.h"
#include "itemgui/lootboxes/CCLootboxForTasksCompletion.h"
#include "itemgui/widgets/MarkedItemPrefab.h"
#include "items/inventory/PlayerItems.h"
#include "items/payment/GamePricing.h"
#include "orders/boards/DeliveryController.h"
#include "orders/boards/DeliveryRequests.h"
#include "orders/windows/UIOrdersInterface.h"
#include "player/effects/EffectData.h"
#include "presentation/modes/ModeSwitcher.h"

namespace Tolvar::SDK {

namespace {

constexpr float OrderToastSeconds = 2.5f;

// Dereferences the board without a check, so a caller must know that one is set. The two tick
// paths test questManager first, because they can run without a user action.
EntityDelivery& ShownBoard() { return *UIOrdersInterface::questManager; }

// A null effect counts as inactive, which lets callers without such an effect pass nullptr.
bool IsEffectOn(const Ref<EffectData>& effect) { return effect && effect->IsActive(); }

}  // namespace

std::string DeliverySpeedUpLabel(int seconds, const Ref<EffectData>& freeEffect) {
    // An active effect wins before any price is worked out, so the number of seconds has no
    // influence then.
    return IsEffectOn(freeEffect) ? Language::Get("free") : ToStringShortened(GamePricing::SpeedUpPrice(seconds));
}

void UIOrderDetailPanel::Describe(TypeBuilder<UIOrderDetailPanel>& type) {
    using Self = UIOrderDetailPanel;
    type.Name("UIOrderDetailPanel")
        .Base<Component>()
        .Field("title", &Self::title)
        .Field("icon", &Self::icon)
        .Field("rewardList", &Self::rewardList)
        .Field("needList", &Self::needList)
        .Field("sendButton", &Self::sendButton)
        .Field("deleteButton", &Self::deleteButton)
        .Field("speedUpButton", &Self::speedUpButton)
        .Field("sendReadyEffect", &Self::sendReadyEffect)
        .Field("adsButton", &Self::adsButton)
        .Field("doublePremade", &Self::doublePremade)
        .Field("bonusProgress", &Self::bonusProgress)
        .Field("bonusCount", &Self::bonusCount)
        .Field("effectSpeedUpData", &Self::effectSpeedUpData)
        .Field("doubleRewardEffect", &Self::doubleRewardEffect)
        .Field("doubleRewardSwitcher", &Self::doubleRewardSwitcher)
        .Field("modeSwitcher", &Self::modeSwitcher)
        .Field("buttonsModeSwitcher", &Self::buttonsModeSwitcher)
        .Field("returnSlider", &Self::returnSlider)
        .Field("shipBusyTextTag", &Self::shipBusyTextTag)
        .Field("questCantSkipTextTag", &Self::questCantSkipTextTag);
}

void UIOrderDetailPanel::OnCreate() {
    // Has to be read before ShowGiver first replaces the sprite, since this is the picture shown
    // for a request without a giver.
    if (icon) baseIcon = icon->GetSprite();
    if (sendButton) sendButton->OnClick.Add<&UIOrderDetailPanel::Send>(this);
    if (deleteButton) deleteButton->OnClick.Add<&UIOrderDetailPanel::Delete>(this);
    if (speedUpButton) speedUpButton->OnClick.Add<&UIOrderDetailPanel::SpeedUp>(this);
    // Subscribed once at creation and not on each Init, so a request is doubled even if another
    // one is selected when its payment goes through.
    DeliveryController::OnRequestComplete.Add<&UIOrderDetailPanel::DoubleRewards>(this);
}

// Display -------------------------------------------------------------------------------------------------------------

void UIOrderDetailPanel::Init(const Shared<QuestInfo>& request) {
    // Set first because the Show methods below read it. The request must not be null.
    currentQuest = request;
    const EntityDelivery& board = ShownBoard();
    const bool isReady = request->Ready(), isOnItsWay = request->State() == QuestState::Pending;
    if (doubleRewardSwitcher) doubleRewardSwitcher->SetMode(IsEffectOn(doubleRewardEffect) ? 0 : 1);
    // Having all items isn't enough: a ready request still gets mode 1 while the board isn't
    // waiting for requests.
    modeSwitcher->SetMode(isReady && board.IsWaitAnyRequests() ? 0 : 1);
    buttonsModeSwitcher->SetMode(isOnItsWay ? 0 : 1);
    // Only a request on its way starts the slider, which then keeps itself up to date until the
    // trip ends or it is disabled.
    if (isOnItsWay) returnSlider->Init();
    if (sendReadyEffect) isReady ? sendReadyEffect->Play() : sendReadyEffect->Stop();
    ShowVideoButton();
    ShowGiver();
    ShowItems(board);
    ShowBonus(board);
}

void UIOrderDetailPanel::ShowVideoButton() {
    if (!adsButton) return;
    // Another request may be selected by the time that the video ends.
    adsButton->Init(Action(this, [this, request = currentQuest] {
        Delay::Call(Action(this, [this, request] { SendWithAds(request); }));
    }));
    // A request that is already marked isn't offered a second video. Unchanged premade requests
    // are left out only if doublePremade is off.
    const bool isAllowed = currentQuest->State() == QuestState::Active && !currentQuest->IsDoubled &&
                           (doublePremade || !DeliveryRequests::IsUnchangedPremade(*currentQuest));
    adsButton->GetObject().SetActive(isAllowed && adsButton->Mode() == UIVideoButton::Modes::Ready);
}

void UIOrderDetailPanel::ShowGiver() const {
    const DeliveryTarget* const giver = UIOrdersInterface::GiverOf(currentQuest);
    if (title) title->SetText(giver != nullptr ? giver->Name.Text() : "");
    // Falling back to the base sprite keeps the giver of the previously shown request from staying
    // on screen.
    if (icon) icon->SetSprite(giver != nullptr ? giver->Image : baseIcon);
}

void UIOrderDetailPanel::ShowItems(const EntityDelivery& board) const {
    const double factor = board.RewardFactor();
    // Affects the color only. The number shown comes from the reward's count and the board's
    // factor.
    const bool isBoosted = IsEffectOn(board.RewardModificator()) || currentQuest->IsDoubled;
    const Color color = isBoosted ? FontColorSettings::GoodColor() : FontColorSettings::StandartColor();
    rewardList->Clear();
    for (const Shared<Item>& reward : DeliveryRequests::VisibleRewards(*currentQuest)) {
        // The format drops trailing zeros: 50 at a factor of 2 reads "100", and 5 at 1.5 reads
        // "7.5".
        rewardList->GetItem<IconPrefab>()->Init(reward->Icon(), fmt::format("{:.10g}", reward->Count() * factor),
                                                color);
    }

    constexpr float AppearSeconds = 0.1f;
    float delay = 0;
    needList->Clear();
    for (const Shared<QuestTask>& task : currentQuest->Tasks) {
        // The items of a request on its way have left the inventory, but are not missing.
        const bool isPaid = currentQuest->State() == QuestState::Pending;
        const double owned = isPaid ? task->Count() : PlayerItems::Current()->ItemCount(task->ID());
        // The delay grows before it is passed on, so the items appear one after another, at 0.1,
        // 0.2 and 0.3 seconds for three tasks.
        needList->GetItem<MarkedItemPrefab>()->Init(task->Data(), task->Count(), owned, delay += AppearSeconds);
    }
}

void UIOrderDetailPanel::ShowBonus(const EntityDelivery& board) const {
    const auto lootboxes = CustomComponentsController::GetCustomComponent<CCLootboxForTasksCompletion>(board);
    if (!bonusProgress || !bonusCount || !lootboxes || lootboxes->Counters().empty()) return;
    // Only the first counter is shown. At 3 of 10 tasks the text is "3/10" and the bar stands at
    // 0.3; the lower limit of 1 below avoids dividing by zero.
    const auto& counter = lootboxes->Counters().front();
    const int current = counter.TasksCurrent, needed = counter.TasksToOpen;
    bonusCount->SetText(fmt::format("{}/{}", current, needed));
    bonusProgress->SetValue(static_cast<float>(current) / static_cast<float>(std::max(needed, 1)));
}

// Actions -------------------------------------------------------------------------------------------------------------

void UIOrderDetailPanel::Send() {
    // A busy board gets a message instead of a payment, and the request stays as it is.
    if (!ShownBoard().IsWaitAnyRequests()) return SoaringText::Show(Language::Get(shipBusyTextTag), OrderToastSeconds);
    DeliveryController::CompleteRequest(ShownBoard(), currentQuest);
}

void UIOrderDetailPanel::SendWithAds(const Shared<QuestInfo>& request) {
    // The request may have been sent or dropped while the video was playing. It is then neither
    // marked nor sent.
    if (!DeliveryRequests::Is(request, QuestState::Active)) return;
    // The mark stays on the request until DoubleRewards takes it off. A request that isn't
    // selected any more therefore keeps its bonus for when the player sends it.
    request->IsDoubled = true;
    DeliveryController::GetAdsBonus(ShownBoard());
    // Compared before the refresh, which may show a request anew and so assign currentQuest. The
    // copy passed to Refresh is there for the same reason.
    const bool isSelected = request == currentQuest;
    UIOrdersInterface::Instance->Refresh(Shared(currentQuest));  // The tiles show the pay, too.
    if (isSelected) Send();
}

// The entries are replaced, because those of a premade request belong to the designer's data.
void UIOrderDetailPanel::DoubleRewards(EntityDelivery&, QuestInfo& request) {
    // Testing and clearing the mark in one step means that the rewards double once: 10 becomes 20,
    // and another completion event leaves it at 20.
    if (!std::exchange(request.IsDoubled, false)) return;
    for (Shared<QuestReward>& reward : request.Rewards) {
        if (reward) reward = MakeShared<QuestReward>(reward->ID(), reward->Count() * 2, reward->Visibility);
    }
}

void UIOrderDetailPanel::Delete() {
    // Holds the dropped request itself, so the refresh below gets the right one even if the
    // selection changes during the drop.
    const Shared<QuestInfo> request = currentQuest;
    if (DeliveryController::DropRequest(ShownBoard(), request)) return UIOrdersInterface::Instance->Refresh(request);
    SoaringText::Show(Language::Get(questCantSkipTextTag), OrderToastSeconds);
}

// Called by the trip slider on each of its ticks, so the button disappears when the time runs out.
void UIOrderDetailPanel::OfferSpeedUp(bool isOffered) const {
    if (speedUpButton) speedUpButton->GetObject().SetActive(isOffered);
}

void UIOrderDetailPanel::SpeedUp() {
    // The same effect decides the label in DeliverySpeedUpLabel, so the button that reads "free"
    // takes the path without a purchase.
    if (IsEffectOn(effectSpeedUpData)) {
        DeliveryController::InstantComplete(ShownBoard());
    } else {
        DeliveryController::SpeedUp(ShownBoard());
    }
    // Skips the call if ending the trip has already led to the window being closed.
    if (UIOrdersInterface::Instance->IsOpened()) UIOrdersInterface::Instance->Close();
}

// UIQuestProgressBar --------------------------------------------------------------------------------------------------

void UIQuestProgressBar::Describe(TypeBuilder<UIQuestProgressBar>& type) {
    type.Name("UIQuestProgressBar")
        .Base<Component>()
        .Field("timeText", &UIQuestProgressBar::timeText)
        .Field("priceText", &UIQuestProgressBar::priceText)
        .Field("speedUpButton", &UIQuestProgressBar::speedUpButton);
}

void UIQuestProgressBar::OnCreate() {
    if (speedUpButton) speedUpButton->OnClick.Add<&UIQuestProgressBar::SpeedUp>(this);
}

void UIQuestProgressBar::Init(const Shared<QuestInfo>& request) {
    questInfo = request;
    ticking.Add<&UIQuestProgressBar::Tick>(Clocks::OnTick, this);
    // Shows the new request's time right away, not the previous one's until the next tick.
    // OnDisable ends the ticking.
    Tick();
}

void UIQuestProgressBar::SetProgress(const Deadline& endTime) {
    const int seconds = endTime.SecondsLeft();
    timeText->SetText(Language::SecToTime(seconds));
    // No effect is passed, so a dropped request's wait is priced in gems even while trips are
    // free.
    priceText->SetText(DeliverySpeedUpLabel(seconds, nullptr));
    // The board refills no slot while its vehicle is out, so gems would buy nothing then.
    speedUpButton->GetObject().SetActive(seconds > 0 && UIOrdersInterface::questManager &&
                                         !ShownBoard().arriveTime.IsSet());
}

void UIQuestProgressBar::SpeedUp() {
    // The callback may run after Init has put another request into questInfo, so it holds on to
    // the one that was paid for.
    const Shared<QuestInfo> request = questInfo;
    const auto showSlot = [request] {
        // A request that is only waiting to be shown isn't replaced, so no generation pass reloads the window.
        if (request->State() == QuestState::Active) UIOrdersInterface::Instance->Refresh(request);
    };
    DeliveryController::SpeedUpDroppedTask(ShownBoard(), request, Action(this, showSlot));
}

// UIOrderHelicopterSlider ---------------------------------------------------------------------------------------------

void UIOrderHelicopterSlider::Describe(TypeBuilder<UIOrderHelicopterSlider>& type) {
    type.Name("UIOrderHelicopterSlider")
        .Base<Component>()
        .Field("detailPanel", &UIOrderHelicopterSlider::detailPanel)
        .Field("price", &UIOrderHelicopterSlider::price)
        .Field("timeText", &UIOrderHelicopterSlider::timeText)
        .Field("timeSlider", &UIOrderHelicopterSlider::timeSlider);
}

void UIOrderHelicopterSlider::Init() {
    // Subscribing comes before the first tick, so that a trip with no time left can end the
    // subscription at once. In the other order, it would stay until the next tick.
    ticking.Add<&UIOrderHelicopterSlider::OnTick>(Clocks::OnTick, this);
    OnTick();
}

void UIOrderHelicopterSlider::OnTick() {
    // Without a board there is no arrival time to read, so the ticking stops.
    if (!UIOrdersInterface::questManager) return Deinit();
    const int seconds = ShownBoard().SecondsTillArrival();
    price->SetText(DeliverySpeedUpLabel(seconds, detailPanel->EffectSpeedUpData()));
    if (timeText) timeText->SetText(Language::SecToTime(seconds));
    // The bar fills as the time runs down: 50 seconds left of 200 give 1 - 0.25 = 0.75. A delivery
    // time of 0 is raised to 1 to keep the division valid.
    timeSlider->SetAnimated(
        1 - static_cast<float>(seconds) / static_cast<float>(std::max(ShownBoard().DeliveryTime(), 1)), 1);
    detailPanel->OfferSpeedUp(seconds > 0);  // The vehicle may still be driving in.
    // Comes last, so the final tick still draws a full bar and hides the speed-up button.
    if (seconds == 0) Deinit();
}

void UIOrderHelicopterSlider::OnDisable() {
    // Empties the bar without animation, so the next trip shown doesn't start from this one's
    // position.
    if (timeSlider) timeSlider->SetValue(0);
    Deinit();
}

}  // namespace Tolvar::SDK
