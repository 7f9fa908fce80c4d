/*
 * Draws a desk's orders as boxes, lets the player pick one and hands it to DeliveryController for
 * payment. Open keeps the desk in entityDelivery and either pays waiting rewards or goes on to the
 * base window; OnOpen then subscribes to the events whose handlers redraw the content. A tap
 * travels from a box's OnSelected to SelectRequest, which fills the detail panel, and the panel's
 * button raises OnCompleteQuest, which leads to CompleteRequest. Apart from DrawTimer, the draw
 * methods that read entityDelivery don't check it, so they rely on Open having found a desk.
 */
#include "orders/windows/UIEntityDeskOrder.h"

#include "core/extensions/ExList.h"
#include "core/runtime/Clocks.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/widgets/Button.h"
#include "engine/log/Log.h"
#include "gui/lists/GUIList.h"
#include "gui/sliders/Slider.h"
#include "gui/videos/UIVideoButton.h"
#include "itemgui/widgets/MarkedItemPrefab.h"
#include "items/inventory/PlayerItems.h"
#include "orders/boards/DeliveryController.h"
#include "orders/boards/DeliveryRequests.h"
#include "presentation/modes/ModeSwitcher.h"

namespace Tolvar::SDK {

// EntityDeskOrderItem -------------------------------------------------------------------------------------------------

void EntityDeskOrderItem::Describe(TypeBuilder<EntityDeskOrderItem>& type) {
    type.Name("UI.Windows.EntityDeskOrder.EntityDeskOrderItem")
        .Base<Component>()
        .Field("_taskItem", &EntityDeskOrderItem::taskItem)
        .Field("_shineRotate", &EntityDeskOrderItem::shineRotate)
        .Field("_modeSwitcher", &EntityDeskOrderItem::modeSwitcher)
        .Operation("OnClick", &EntityDeskOrderItem::OnClick);
}

void EntityDeskOrderItem::Init(const Shared<QuestInfo>& order) {
    if (!order) return;
    // An order in a state other than Pending or Active leaves the box in the mode it had before.
    if (order->State() == QuestState::Pending) modeSwitcher->SetMode(ItemViewMode::Complete);
    if (order->State() == QuestState::Active) modeSwitcher->SetMode(ItemViewMode::Active);
    taskItem->Init(ExList::GetRandom(order->TaskItems()));
    questInfo = order;
    hasOrder = true;
}

// Drops the reference to the order as well, so a closed window keeps none alive through its boxes.
// SelectRequest ignores the box from here until the next Init.
void EntityDeskOrderItem::Deinit() {
    hasOrder = false;
    questInfo = nullptr;
    modeSwitcher->SetMode(0);
}

// EntityDeskDetailPanel -----------------------------------------------------------------------------------------------

void EntityDeskDetailPanel::Describe(TypeBuilder<EntityDeskDetailPanel>& type) {
    type.Name("UI.Windows.EntityDeskOrder.EntityDeskDetailPanel")
        .Base<Component>()
        .Field("_completeButton", &EntityDeskDetailPanel::completeButton)
        .Field("_taskItems", &EntityDeskDetailPanel::taskItems)
        .Field("_rewardsList", &EntityDeskDetailPanel::rewardsList)
        .Field("_orderDetailsModeSwitcher", &EntityDeskDetailPanel::orderDetailsModeSwitcher)
        .Field("_sendButtonModeSwitcher", &EntityDeskDetailPanel::sendButtonModeSwitcher);
}

// Pairs with OnDisable, which clears the subscriptions. Without that, enabling the panel a second
// time would raise OnCompleteQuest twice for one press.
void EntityDeskDetailPanel::OnEnable() {
    if (!completeButton) return;
    subscriptions.Add<&EntityDeskDetailPanel::OnCompleteQuestButtonDown>(completeButton->OnClick, this);
}

void EntityDeskDetailPanel::OnCompleteQuestButtonDown() {
    // The copy matters because a payment can redraw the window while the event is still running,
    // and DrawDetails then assigns another order to selectedQuest.
    if (DeliveryRequests::Is(selectedQuest, QuestState::Active)) OnCompleteQuest.Raise(Shared(selectedQuest));
}

void EntityDeskDetailPanel::DrawReward(const Shared<Item>& reward) const {
    rewardsList->Clear();
    if (reward) rewardsList->GetItem<ItemPrefab>(0)->Init(reward);
}

// Needs a non-null order. SelectRequest ensures this by ignoring boxes that have none.
void EntityDeskDetailPanel::DrawDetails(const Shared<QuestInfo>& order) {
    selectedQuest = order;
    taskItems->Clear();
    if (const Shared<Item> task = ExList::GetRandom(order->TaskItems())) {
        if (auto* card = dynamic_cast<MarkedItemPrefab*>(taskItems->GetItem(0).Get())) {
            // The items of a loaded order have left the inventory, but are not missing.
            const bool isPaid = order->State() == QuestState::Pending;
            // With 5 needed and 2 owned, the card gets 5 and 2. Once the order is Pending it gets
            // 5 and 5, whatever the inventory holds.
            card->Init(task->Data(), task->Count(),
                       isPaid ? task->Count() : PlayerItems::Current()->ItemCount(task->ID()));
        }
    }
    if (order->State() != QuestState::Pending && order->State() != QuestState::Active) return;
    // The panel's modes start at 0 for Active, while those of the boxes start at 1, so the two
    // enums can't be exchanged.
    const auto mode = order->State() == QuestState::Active ? DetailsDrawingMode::Active : DetailsDrawingMode::Complete;
    orderDetailsModeSwitcher->SetMode(mode);
    sendButtonModeSwitcher->SetMode(mode);
}

// UIEntityDeskOrder ---------------------------------------------------------------------------------------------------

void UIEntityDeskOrder::Describe(TypeBuilder<UIEntityDeskOrder>& type) {
    using Self = UIEntityDeskOrder;
    type.Name("UI.Windows.EntityDeskOrder.UIEntityDeskOrder")
        .Base<EntityWindowBase>()
        .Field("_closeButton", &Self::closeButton)
        .Field("_timerText", &Self::timerText)
        .Field("_detailPanel", &Self::detailPanel)
        .Field("_addNotExistItemVideoButton", &Self::addNotExistItemVideoButton)
        .Field("_updateTasksVideoButton", &Self::updateTasksVideoButton)
        .Field("_progressBar", &Self::progressBar)
        .Field("_sliderText", &Self::sliderText)
        .Field("_items", &Self::items)
        .Field("_lootBoxTag", &Self::lootBoxTag)
        .Field("_entityData", &Self::entityData);
}

// The entity is looked at only while there is no living desk. Later calls keep the first desk, and
// one that was destroyed is replaced by the entity passed in.
bool UIEntityDeskOrder::Open(const Ref<EntityBase>& entity) {
    if (!HasDesk()) entityDelivery = dynamic_cast<EntityDelivery*>(entity.Get());
    if (!HasDesk()) {
        Log::Error("Entity multi delivery is null exception.");
        return false;
    }
    // Waiting rewards come before the timer check, so they are paid even if a timer is running.
    // The window stays closed in that case, and the player has to open it again to see the orders.
    if (entityDelivery->IsWaitTakeReward()) {
        TakeRewards();
        return false;
    }
    return !entityDelivery->IsTimerInProgress() && EntityWindowBase::Open(entity);
}

void UIEntityDeskOrder::TakeRewards() {
    EntityDelivery& desk = *entityDelivery;
    // The time limit starts anew before the rewards are paid, so whatever the payment sets off
    // already sees the new deadline.
    desk.availableTime = Deadline::In(desk.AvailableTimeout());
    for (const Shared<QuestInfo>& order : desk.GetTasks()) DeliveryController::GetReward(desk, order);
    // Collecting the last reward has usually renewed the orders already.
    if (desk.CountRequests(QuestState::Active) < std::ssize(desk.Requests)) {
        DeliveryController::GenerateRequests(desk, true);
    }
}

void UIEntityDeskOrder::OnOpen() {
    EntityWindowBase::OnOpen();
    // The controller's events carry the board they concern, so each handler is wrapped in a check
    // that it is this window's desk. The desk is read when the event arrives, not when the
    // subscription is made.
    const auto follow = [this](auto& event, auto handler) {
        subscriptions.Add(event, this, [this, handler](EntityDelivery& board) {
            if (entityDelivery == &board) handler();
        });
    };
    follow(DeliveryController::OnAllRequestComplete, [this] { Close(); });
    follow(DeliveryController::OnGenerate, [this] { Redraw(); });
    follow(DeliveryController::OnTransportInPark, [this] {
        DrawBoxes();
        DrawSlider();
    });
    // A payment may be accepted long after the button was pressed, in the dialog that sells the missing items.
    subscriptions.Add(QuestInfo::OnStateChange, this, [this](QuestInfo& order) {
        // This event passes any quest that changes state, hence the test that the order belongs to
        // this desk.
        if (HasDesk() && order.State() == QuestState::Pending && entityDelivery->HasRequest(order)) Redraw();
    });
    subscriptions.Add<&UIEntityDeskOrder::DrawTimer>(Clocks::OnTick, this);
    subscriptions.Add<&UIEntityDeskOrder::CompleteRequest>(detailPanel->OnCompleteQuest, this);
    if (closeButton) subscriptions.Add(closeButton->OnClick, this, [this] { Close(); });
    for (const Ref<EntityDeskOrderItem>& box : items) {
        subscriptions.Add(box->OnSelected, this, [this](EntityDeskOrderItem& tapped) { SelectRequest(&tapped); });
    }
    // Draws the time at once, as the label would otherwise show its old text until the next tick.
    DrawTimer();
    Redraw();
}

void UIEntityDeskOrder::OnClose() {
    selectedItem = nullptr;
    // Emptying the boxes also resets their modes, which Init doesn't do for an empty slot or
    // another state. The desk itself is kept for the next opening.
    for (const Ref<EntityDeskOrderItem>& box : items) box->Deinit();
}

void UIEntityDeskOrder::CompleteRequest(Shared<QuestInfo> order) {
    if (HasDesk()) DeliveryController::CompleteRequest(*entityDelivery, std::move(order));
}

// Runs as the callback of the video button, so the desk is checked again: it may have gone or
// become busy since the button was drawn.
void UIEntityDeskOrder::UpdateRequests() {
    if (HasDesk() && entityDelivery->IsWaitAnyRequests()) DeliveryController::GenerateRequests(*entityDelivery, true);
}

// Display -------------------------------------------------------------------------------------------------------------

void UIEntityDeskOrder::Redraw() {
    // The boxes must be filled first, because GetRandomItemForSelect picks by the orders they
    // hold.
    DrawBoxes();
    DrawSlider();
    DrawUpdateRequestsButton();
    // SelectRequest draws this button again for a new selection. If no order is Active, though, it
    // gets no box and returns early, and this call is what hides the button.
    DrawAddNotExistItemForAdViewButton();
    SelectRequest(GetRandomItemForSelect());
}

void UIEntityDeskOrder::DrawTimer() const {
    if (HasDesk()) timerText->SetText(Language::SecToTime(entityDelivery->SecondsAvailable()));
}

void UIEntityDeskOrder::DrawBoxes() const {
    // Stops at the shorter list, so surplus boxes or surplus orders are left alone.
    for (size_t slot = 0; slot < std::min(items.size(), entityDelivery->Requests.size()); ++slot) {
        items[slot]->Init(entityDelivery->Requests[slot]);
    }
}

void UIEntityDeskOrder::DrawSlider() const {
    const int sent = entityDelivery->CountRequests(QuestState::Pending);
    const int total = static_cast<int>(entityDelivery->Requests.size());
    // With 2 of 3 orders sent, the bar stands at about 0.67 and the text reads "2/3". A desk
    // without orders gives 0 / 1, not a division by zero.
    if (progressBar) progressBar->SetValue(static_cast<float>(sent) / static_cast<float>(std::max(total, 1)));
    if (sliderText) sliderText->SetText(fmt::format("{}/{}", sent, total));
}

void UIEntityDeskOrder::DrawUpdateRequestsButton() {
    if (!updateTasksVideoButton) return;
    // New orders are offered only until the first one is sent: 3 active of 3 shows the button, 2
    // of 3 hides it.
    const bool isUntouched = entityDelivery->CountRequests(QuestState::Active) == std::ssize(entityDelivery->Requests);
    updateTasksVideoButton->GetObject().SetActive(isUntouched);
    if (isUntouched) updateTasksVideoButton->Init(Bind<&UIEntityDeskOrder::UpdateRequests>(this));
}

void UIEntityDeskOrder::DrawAddNotExistItemForAdViewButton() {
    if (!addNotExistItemVideoButton) return;
    const Shared<Item> missing = GetNotExistItem();
    addNotExistItemVideoButton->GetObject().SetActive(static_cast<bool>(missing));
    if (!missing) return;
    // The callback reads selectedItem when it runs, so it refreshes whatever box is selected by
    // then. Selecting it again updates the owned count and looks for the next missing item. After
    // a close the selection is null and nothing happens.
    addNotExistItemVideoButton->Init(missing, Action<>(this, [this] { SelectRequest(selectedItem); }));
}

// The selection -------------------------------------------------------------------------------------------------------

Shared<Item> UIEntityDeskOrder::GetNotExistItem() const {
    if (!selectedItem || !DeliveryRequests::Is(selectedItem->Quest(), QuestState::Active)) return nullptr;
    const Shared<Item> missing = ExList::GetRandom(DeliveryRequests::MissingItems(*selectedItem->Quest()));
    // Offers a single unit however many are missing. If 3 are lacking, the selection is redrawn
    // after the first one and the offer is for 1 again.
    return missing ? MakeShared<Item>(missing->ID(), 1) : nullptr;
}

Ref<EntityDeskOrderItem> UIEntityDeskOrder::GetRandomItemForSelect() const {
    // Works on a copy, since erasing from the member would lose the boxes for good.
    std::vector<Ref<EntityDeskOrderItem>> candidates = items;
    std::erase_if(candidates, [](const auto& box) {
        return !box->IsActive() || !DeliveryRequests::Is(box->Quest(), QuestState::Active);
    });
    return ExList::GetRandom(candidates);
}

void UIEntityDeskOrder::SelectRequest(const Ref<EntityDeskOrderItem>& box) {
    if (!box || !box->Quest()) return;
    // Must be set before the button is drawn below, because GetNotExistItem reads the selected
    // box.
    selectedItem = box;
    for (const Ref<EntityDeskOrderItem>& other : items) other->HideShine();
    box->ShowShine();
    DrawAddNotExistItemForAdViewButton();
    // Only the first reward of the order is shown.
    detailPanel->DrawReward(ExList::First(box->Quest()->RewardItems()));
    detailPanel->DrawDetails(box->Quest());
}

}  // namespace Tolvar::SDK
