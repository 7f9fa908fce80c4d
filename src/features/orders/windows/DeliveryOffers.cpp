/*
 * Holds two windows around a delivery board: one ends a running timer early for a payment, the
 * other presents items the board has just paid out when a reward video is ready. In the first,
 * Open checks the board and lists its rewards, UpdateTimer keeps the time and price current, and
 * Pay leads to CouseBoatNow through a callback. The second listens for payments from boards with
 * its own entity data and gathers them in one list.
 */
#include "orders/windows/DeliveryOffers.h"

#include "core/facades/AdsTolvar.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/widgets/Button.h"
#include "gui/lists/GUIList.h"
#include "itemgui/widgets/ItemPrefab.h"
#include "items/payment/Payment.h"
#include "orders/boards/DeliveryController.h"
#include "orders/windows/UIOrderDetailPanel.h"
#include "player/effects/EffectData.h"
#include "presentation/animators/CounterTextAnimated.h"

namespace Tolvar::SDK {

void UISpeedUpMultiDelivery::Describe(TypeBuilder<UISpeedUpMultiDelivery>& type) {
    type.Name("UISpeedUpMultiDelivery")
        .Base<UIBaseSpeedUp>()
        .Field("effectSpeedUp", &UISpeedUpMultiDelivery::effectSpeedUp)
        .Field("doubleReward", &UISpeedUpMultiDelivery::doubleReward);
}

bool UISpeedUpMultiDelivery::Open(const Ref<EntityBase>& entity) {
    auto* const board = dynamic_cast<EntityDelivery*>(entity.Get());
    // These tests come before the board is stored, so a refused call leaves an open window with
    // the board it already has.
    if (board == nullptr || !board->IsTimerInProgress() || IsOpened()) return false;
    // UpdateTimer closes the window when it finds no board, so the board is set before the base
    // opens.
    entityMultiDelivery = board;
    if (!UIBaseSpeedUp::Open(entity)) return false;
    InitRewards();
    subscriptions.Add<&UISpeedUpMultiDelivery::Pay>(couseNowButton->OnClick, this);
    return true;
}

void UISpeedUpMultiDelivery::InitRewards() {
    const Ref<EffectData> doubling = EffectDatabase::GetEntryByName(doubleReward);
    rewardItems->Clear();
    for (const Shared<QuestInfo>& request : entityMultiDelivery->Requests) {
        // Empty entries among the requests are passed over, as are hidden rewards below.
        if (!request) continue;
        for (const Shared<QuestReward>& reward : request->Rewards) {
            if (!reward || reward->Visibility == QuestRewardVisibility::Hidden) continue;
            ItemPrefab& card = *rewardItems->GetItem<ItemPrefab>();
            card.Init(reward->Data(), reward->Count());
            const auto counter = card.GetObject().FindBelow<CounterTextAnimated>(Search::All);
            // With the doubling effect active, a reward of 5 is given to the counter as 5 and 10.
            // Otherwise the card keeps the count from Init.
            if (counter && doubling && doubling->IsActive()) counter->Set(reward->Count(), reward->Count() * 2);
        }
    }
}

Routine<> UISpeedUpMultiDelivery::UpdateTimer() {
    while (entityMultiDelivery && entityMultiDelivery->IsTimerInProgress()) {
        const int seconds = entityMultiDelivery->SecondsTillArrival();
        // The effect is looked up on each pass, so one that starts or ends while the window is
        // open changes the label within about a second.
        speedUpPriceText->SetText(DeliverySpeedUpLabel(seconds, EffectDatabase::GetEntryByName(effectSpeedUp)));
        timeText->SetText(Language::SecToTime(seconds));
        co_await Seconds(1);
    }
    Close();
}

void UISpeedUpMultiDelivery::Pay() {
    if (!entityMultiDelivery) return Close();
    // Looked up again at the click, so the payment follows the effect's state now and not the last
    // label drawn.
    const Ref<EffectData> free = EffectDatabase::GetEntryByName(effectSpeedUp);
    Payment::PaySpeedUp(entityMultiDelivery->arriveTime, Action(this, [this] { CouseBoatNow(); }),
                        entityMultiDelivery->EntityData().Settings().PaymentTag, &GetObject(),
                        free && free->IsActive());
}

void UISpeedUpMultiDelivery::CouseBoatNow() {
    DeliveryController::InstantComplete(*entityMultiDelivery);
    UIBaseSpeedUp::CouseBoatNow();
}

// UIDoubleDelivery ----------------------------------------------------------------------------------------------------

void UIDoubleDelivery::Describe(TypeBuilder<UIDoubleDelivery>& type) {
    type.Name("UIDoubleDelivery").Base<UIDoubleRewardPresent>().Field("entityData", &UIDoubleDelivery::entityData);
}

void UIDoubleDelivery::OnCreate() { DeliveryController::OnRewardPaid.Add<&UIDoubleDelivery::OnGetReward>(this); }

// A board may pay several orders at once. They make one offer.
void UIDoubleDelivery::OnGetReward(EntityDelivery& board, const ItemList& paid) {
    // Addresses are compared, so the board must use the very data object set for this window. If
    // no video is ready, the payment is not kept for a later offer.
    if (entityData != &board.EntityData() || !AdsTolvar::RewardVideoReady(adTag)) return;
    // While the offer is open, further payments join its list and it is shown again with the
    // larger list. Once it is closed, the next payment starts afresh.
    if (!IsOpened()) offered.clear();
    AddItemsToListWithoutDuplicates(paid, offered);
    Show(offered, adTag, "Default");
}

}  // namespace Tolvar::SDK
