/*
 * Shows a board as a row of numbered steps with rewards, next to the requests that still wait for
 * items. Opening is refused until every slot has a request and no reward is waiting, and TryOpen()
 * keeps retrying until then. Build() fills both lists from the board. Later changes to requests
 * arrive as events and lead to a new Build() through BuildLater(), while item changes only make
 * each UIRowOrderItem redraw itself. A pressed step sends its rewards to ShowHint(), which fills
 * one bubble shared by all steps.
 */
#include "orders/windows/UIRowOrders.h"

#include <algorithm>

#include "core/data/StringUtils.h"
#include "core/extensions/ExList.h"
#include "core/runtime/Clocks.h"
#include "engine/time/Time.h"
#include "entities/components/CustomComponentsController.h"
#include "gui/fonts/FontColorSettings.h"
#include "gui/lists/GUIList.h"
#include "itemgui/widgets/ItemPrefab.h"
#include "items/inventory/PlayerItems.h"
#include "items/payment/GamePricing.h"
#include "orders/boards/DeliveryComponents.h"
#include "orders/boards/DeliveryController.h"
#include "orders/boards/DeliveryRequests.h"
#include "world/camera/GameCamera.h"

namespace Tolvar::SDK {

namespace {

Ref<CCDeliveryTaskRow> RowOf(const EntityDelivery& board) {
    return CustomComponentsController::GetCustomComponent<CCDeliveryTaskRow>(board);
}

bool HasEmptySlot(const EntityDelivery& board) {
    return std::ranges::any_of(board.Requests, [](const Shared<QuestInfo>& request) { return !request; });
}

}  // namespace

void UIRowOrders::Describe(TypeBuilder<UIRowOrders>& type) {
    type.Name("UIRowOrders")
        .Base<EntityWindowBase>()
        .Field("ordersList", &UIRowOrders::ordersList)
        .Field("itemsList", &UIRowOrders::itemsList)
        .Field("bubble", &UIRowOrders::bubble)
        .Field("bubbleList", &UIRowOrders::bubbleList)
        .Field("maxDiplayedOrders", &UIRowOrders::maxDiplayedOrders)
        .Property("WaitTimer", &UIRowOrders::WaitTimer);
}

bool UIRowOrders::Open(const Ref<EntityBase>& entity) {
    if (IsOpened()) return false;
    // TryOpen() judges rowDelivery and ignores its own argument, so the cast must come first. An
    // entity of another type gives null, which TryOpen() refuses.
    rowDelivery = dynamic_cast<EntityDelivery*>(entity.Get());
    return EntityWindowBase::Open(entity);
}

bool UIRowOrders::TryOpen(const Ref<EntityBase>&) {
    // These cases end the attempt for good: no retry is scheduled, and a pending series of retries
    // stops here.
    if (!rowDelivery || rowDelivery->IsDestroyed() || rowDelivery->IsTimerInProgress()) return false;
    if (!HasEmptySlot(*rowDelivery) && !rowDelivery->IsWaitTakeReward()) return true;

    if (const auto row = RowOf(*rowDelivery)) row->ForceGenerate();
    // A non-null retriedBoard means that a retry is already scheduled. If board B is asked for
    // while A waits, only the stored board changes, and the one retry opens B. The callback
    // empties the field before it calls Open(), so that a further refusal can schedule the next
    // try.
    if (!std::exchange(retriedBoard, rowDelivery)) {
        Delay::Call(Action(this, [this] {
            if (const Ref<EntityBase> board = std::exchange(retriedBoard, nullptr).Get()) Open(board);
        }));
    }
    return false;
}

void UIRowOrders::OnOpen() {
    EntityWindowBase::OnOpen();
    subscriptions.Add<&UIRowOrders::UpdateTimer>(Clocks::OnTick, this);
    subscriptions.Add(QuestInfo::OnStateChange, this, [this](QuestInfo& request) {
        if (rowDelivery && rowDelivery->HasRequest(request)) BuildLater();
    });
    subscriptions.Add(DeliveryController::OnRequestComplete, this, [this](EntityDelivery& board) {
        if (rowDelivery == &board) BuildLater();
    });
    subscriptions.Add(DeliveryController::OnAllRequestComplete, this, [this](EntityDelivery& board) {
        if (rowDelivery == &board) Close();
    });
    // The camera reports the press that opens the hint in the same frame, and that must not close it.
    subscriptions.Add(GameCamera::OnPreClick, this, [this] {
        if (Time::Now() != hintShownAt) bubble->SetActive(false);
    });
    bubble->SetActive(false);
    UpdateTimer();
    Build();
}

void UIRowOrders::UpdateTimer() {
    WaitTimer.SetValue(Language::SecToTime(rowDelivery ? rowDelivery->SecondsAvailable() : 0));
}

// Merges several events into one rebuild. The delay also matters because an event can come from
// within an entry's Give() or video callback, and Build() would clear that entry while its code is
// running. The window may have closed by then, so this is checked again.
void UIRowOrders::BuildLater() {
    if (std::exchange(isBuildPending, true)) return;
    Delay::Call(Action(this, [this] {
        isBuildPending = false;
        if (IsOpened()) Build();
    }));
}

void UIRowOrders::Build() {
    ordersList->Clear();
    itemsList->Clear();
    displayedRequests.clear();
    // The loops below use each request without a null check, which holds only because a board with
    // an empty slot stops here. Both lists then stay empty until a later event.
    if (!rowDelivery || HasEmptySlot(*rowDelivery)) return;

    for (int slot = 0; slot < std::ssize(rowDelivery->Requests); ++slot) {
        UIRowOrderView& step = *ordersList->GetItem<UIRowOrderView>(slot);
        step.index = slot;
        step.Init(*rowDelivery);
        subscriptions.Add<&UIRowOrders::ShowHint>(step.OnHintRequest, this);
    }
    for (const Shared<QuestInfo>& request : rowDelivery->Requests) {
        // With a limit of 3 and the states Pending, Active, Active, Active, Active, the entries
        // show slots 1 to 3. A handed-over request doesn't use up a place.
        if (request->State() != QuestState::Active || displayedRequests.size() >= maxDiplayedOrders) continue;
        itemsList->GetItem<UIRowOrderItem>()->Init(*rowDelivery, request);
        displayedRequests.push_back(request);
    }
    AnnounceMissingItem();
}

// Announces only what the first displayed request with a shortage lacks. If none has one, the
// empty list is still raised, so an item announced earlier doesn't stand.
void UIRowOrders::AnnounceMissingItem() {
    ItemList missing;
    for (const Shared<QuestInfo>& request : displayedRequests) {
        if (missing.empty()) missing = DeliveryRequests::FirstMissingUnit(*request);
    }
    OnPriceUpdate.Raise(*this, missing);
}

void UIRowOrders::ShowHint(SceneObject& step, const ItemList& rewards) {
    bubbleList->Clear();
    for (const Shared<Item>& reward : rewards) bubbleList->GetItem<ItemPrefab>()->Init(reward);
    bubble->SetActive(true);
    bubble->SetPosition(step.Position());
    hintShownAt = Time::Now();
}

// UIRowOrderView ------------------------------------------------------------------------------------------------------

void UIRowOrderView::Describe(TypeBuilder<UIRowOrderView>& type) {
    type.Name("UIRowOrderView")
        .Base<GUIItem>()
        .Property("State", &UIRowOrderView::State)
        .Property("RewardableState", &UIRowOrderView::RewardableState)
        .Property("RewardState", &UIRowOrderView::RewardState)
        .Property("Number", &UIRowOrderView::Number);
}

// The caller must set index first, as Build() does, because the step number and the state are both
// derived from it.
void UIRowOrderView::Init(const EntityDelivery& board) {
    Init();
    const int number = index + 1;
    additionalRewards.reset();
    bool isFinal = false;
    if (const auto row = RowOf(board)) {
        const auto& steps = row->RewardsSetting();
        const auto step = std::ranges::find(steps, number, &CCDeliveryTaskRow::Reward::StepNumber);
        // GeneratedRewards() is read by position in RewardsSetting(), not by step number. If the
        // settings name steps 2 and 5, the tile with index 4 has number 5, finds position 1 and
        // takes the second generated task. Without a match the position is one past the end, hence
        // the test of step below.
        const Shared<QuestInfo> task = ExList::Get(row->GeneratedRewards(), static_cast<int>(step - steps.begin()));
        if (step != steps.end() && task) {
            additionalRewards.emplace();
            for (const Shared<QuestReward>& reward : task->Rewards) {
                if (reward && reward->Visibility != QuestRewardVisibility::Hidden) additionalRewards->push_back(reward);
            }
        }
        // The last entry of the settings decides which step is final, even if the row has more
        // slots.
        isFinal = !steps.empty() && steps.back().StepNumber == number;
    }
    Number.SetValue(std::to_string(number));
    RewardableState.SetValue(additionalRewards ? ElementRewardableState::Rewardable : ElementRewardableState::Regular);
    RewardState.SetValue(isFinal ? ElementRewardState::Final : ElementRewardState::Normal);
    // Progress is a count, not a matter of which slot was served: with two pending requests, steps
    // 1 and 2 are reached, even if those requests sit in slots 0 and 3.
    State.SetValue(index < board.CountRequests(QuestState::Pending) ? ElementState::Pending : ElementState::InProgress);
}

void UIRowOrderView::OnPointerDown(PointerEvent&) {
    if (additionalRewards) OnHintRequest.Raise(GetObject(), *additionalRewards);
}

// UIRowOrderItem ------------------------------------------------------------------------------------------------------

void UIRowOrderItem::Describe(TypeBuilder<UIRowOrderItem>& type) {
    type.Name("UIRowOrderItem")
        .Base<GUIItem>()
        .Field("requestsList", &UIRowOrderItem::requestsList)
        .Field("updateButton", &UIRowOrderItem::updateButton)
        .Field("badColorOnNotEnough", &UIRowOrderItem::badColorOnNotEnough)
        .Property("GiveAction", &UIRowOrderItem::GiveAction)
        .Property("State", &UIRowOrderItem::State)
        .Property("CostItem", &UIRowOrderItem::CostItem)
        .Property("GetBadColor", &UIRowOrderItem::GetBadColor);
}

Color UIRowOrderItem::GetBadColor() const { return badColorOnNotEnough ? FontColorSettings::BadColor() : White; }

void UIRowOrderItem::Init(EntityDelivery& board, Shared<QuestInfo> request) {
    Init();
    delivery = &board;
    questInfo = std::move(request);
    subscriptions.Add<&UIRowOrderItem::Redraw>(PlayerItems::ItemsUpdatedEventGlobal, this);
    GiveAction.SetValue(Bind<&UIRowOrderItem::Give>(this));

    // The request is captured, because this entry may show another one by the time the video ends.
    const auto replace = [replaced = questInfo] {
        const Ref<TaskData> generator = replaced->Owner();
        // The request may have been handed over while the video ran, and its contents must then
        // stay as they are.
        if (!generator || replaced->State() != QuestState::Active) return;
        const Shared<QuestInfo> fresh = generator->Generate();
        // The new contents go into the existing object, so the board's slot and all other holders
        // of the request see them without being given a new pointer.
        replaced->Tasks = fresh->Tasks;
        replaced->Rewards = fresh->Rewards;
        replaced->SetState(QuestState::Active);  // The window and the crate on the map follow this event.
    };
    if (updateButton) updateButton->Init(Action(this, replace));
    Redraw();
}

// Init() subscribes to item updates each time. An entry reused without this step would redraw
// several times for each update.
void UIRowOrderItem::Deinit() {
    GUIItem::Deinit();
    subscriptions.Clear();
}

void UIRowOrderItem::Give() {
    if (delivery) DeliveryController::CompleteRequest(*delivery, questInfo);
}

void UIRowOrderItem::Redraw() {
    const PlayerItems& inventory = *PlayerItems::Current();
    requestsList->Clear();
    for (const Shared<QuestTask>& task : questInfo->Tasks) {
        // Each task is coloured by itself: 3 owned of 5 needed is bad, and 5 of 5 is good.
        const double have = inventory.ItemCount(task->ID()), need = task->Count();
        const Color color = have >= need ? FontColorSettings::GoodColor() : FontColorSettings::BadColor();
        const std::vector<std::string> texts{StringUtils::ColorDigits(color), fmt::format("{}", have),
                                             fmt::format("{}", need)};
        requestsList->GetItem<ItemPrefab>()->Init(task->Data(), texts);
    }
    const ItemList missing = inventory.NotEnought(questInfo->TaskItems());
    // With nothing missing, CostItem keeps its last value, so State decides whether the price
    // applies.
    if (!missing.empty()) CostItem.SetValue(MakeShared<Item>(Item::Gem(), GamePricing::ItemPrice(missing)));
    State.SetValue(missing.empty() ? ElementState::HasResources : ElementState::NotEnough);
}

}  // namespace Tolvar::SDK
