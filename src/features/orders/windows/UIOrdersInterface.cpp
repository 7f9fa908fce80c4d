/*
 * Shows a delivery board as one tile per request slot, with a panel for the selected slot's order
 * or its wait. Open() stores the board in the static questManager, which the rest of the window
 * reads. Load() then fills empty slots, copies the board's requests to shownRequests, builds the
 * tiles, selects one and starts their staggered reveal. A click on a tile goes through Instance
 * back to SelectOrder(). While the window is open, a generation pass reloads it if the board's
 * requests differ from that copy.
 */
#include "orders/windows/UIOrdersInterface.h"

#include <algorithm>

#include "core/extensions/ExList.h"
#include "core/extensions/FlagScope.h"
#include "core/runtime/Clocks.h"
#include "core/runtime/Delay.h"
#include "engine/animation/StateAnimator.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/chance/Random.h"
#include "engine/input/PressGuard.h"
#include "gui/lists/GUIList.h"
#include "itemgui/widgets/ItemPrefab.h"
#include "orders/boards/DeliveryController.h"
#include "orders/boards/DeliveryRequests.h"
#include "orders/windows/UIOrderDetailPanel.h"
#include "presentation/modes/ModeSwitcher.h"

namespace Tolvar::SDK {

Ref<UIOrdersInterface> UIOrdersInterface::Instance;
Ref<EntityDelivery> UIOrdersInterface::questManager;
StaticEvent<> UIOrdersInterface::OnAllItemsLoad;

void UIOrdersInterface::Describe(TypeBuilder<UIOrdersInterface>& type) {
    type.Name("UIOrdersInterface")
        .Base<EntityWindowBase>()
        .Field("orderList", &UIOrdersInterface::orderList)
        .Field("selectedScale", &UIOrdersInterface::selectedScale)
        .Field("detailPanel", &UIOrdersInterface::detailPanel)
        .Field("timerPanel", &UIOrdersInterface::timerPanel)
        .Field("_modeSwitcher", &UIOrdersInterface::modeSwitcher)
        .Property("Selected", &UIOrdersInterface::Selected);
}

bool UIOrdersInterface::Open(const Ref<EntityBase>& entity) {
    auto* const board = dynamic_cast<EntityDelivery*>(entity.Get());
    if (board == nullptr || IsOpened()) return false;
    // The board must be set before Open(), because TryOpen() and Load() take it from questManager.
    // The test for an open window comes first, so a window in use never has its board swapped.
    questManager = board;
    return Open();
}

void UIOrdersInterface::OnOpen() {
    Load(-1);
    subscriptions.Add<&UIOrdersInterface::HandleGenerate>(DeliveryController::OnGenerate, this);
    subscriptions.Add(DeliveryController::OnRequestComplete, this, [this] { Close(); });
    subscriptions.Add(DeliveryController::OnTimerFinished, this, [this](EntityDelivery& board) {
        if (questManager == &board) Close();
    });
    EntityWindowBase::OnOpen();
}

void UIOrdersInterface::OnClose() {
    // A reveal still under way would go on with tiles of the cleared list and raise OnAllItemsLoad
    // for a closed window.
    revealing.Stop();
    isLoading = false;
    shownRequests.clear();
    orderList->Clear();
}

int UIOrdersInterface::IndexOf(const Shared<QuestInfo>& request) {
    // Null is answered before the search, as it would otherwise match the first empty slot. The -1
    // makes Load() and SelectOrder() fall back to the default slot.
    return request && questManager ? ExList::IndexOf(questManager->Requests, request) : -1;
}

const DeliveryTarget* UIOrdersInterface::GiverOf(const Shared<QuestInfo>& request) {
    if (const DeliveryTarget* giver = questManager->TargetOf(request)) return giver;
    return questManager->DeliveryTargets().empty() ? nullptr : &questManager->DeliveryTargets().front();
}

ItemList UIOrdersInterface::GetNotContainItemForQuest(const Shared<QuestInfo>& request) {
    return request ? DeliveryRequests::MissingItems(*request) : ItemList();
}

// Loading the tiles ---------------------------------------------------------------------------------------------------

// Every state check of the board is a generation pass. Those that change nothing must not reset the selection.
void UIOrdersInterface::HandleGenerate() {
    // Load() runs generation passes itself through FillEmptySlots(). Without isFillingSlots, an
    // event from such a pass would start a second Load() inside the first.
    if (isFillingSlots || !questManager || questManager->Requests == shownRequests) return;
    Load(-1);
    PressGuard::NoteAppearance(detailPanel->GetObject());  // It may show another order than a moment ago.
}

void UIOrdersInterface::Refresh(const Shared<QuestInfo>& request) {
    if (IsOpened() && questManager) Load(IndexOf(request));
}

// The request is passed on instead of its index, since Refresh() looks it up again on the board,
// where it may have moved or gone.
void UIOrdersInterface::OnRewarded() { Refresh(ExList::Get(shownRequests, selected)); }

// Asks for a generation pass for each slot that is still empty when the loop reaches it. The slot
// is tested again afterwards, because a pass may leave it empty. A request that appears there
// starts with the board's timeout as its wait, so it isn't open at once. Slots are read by index,
// which stays valid if a pass changes the vector.
void UIOrdersInterface::FillEmptySlots() {
    const FlagScope filling(isFillingSlots);
    EntityDelivery& board = *questManager;
    for (size_t slot = 0; slot < board.Requests.size(); ++slot) {
        if (board.Requests[slot]) continue;
        DeliveryController::GenerateRequests(board);
        if (board.Requests[slot]) board.Requests[slot]->time = Deadline::In(board.Timeout());
    }
}

void UIOrdersInterface::Load(int index) {
    isLoading = true;
    // Tiles compare their index with Selected() in Set(), so -1 draws them all unselected until
    // SelectOrder() runs. It also keeps that call from deselecting a tile by an index from the
    // previous load.
    selected = -1;
    FillEmptySlots();
    shownRequests = questManager->Requests;
    const auto handedOver = std::ranges::find_if(shownRequests, [](const Shared<QuestInfo>& request) {
        return DeliveryRequests::Is(request, QuestState::Pending) ||
               DeliveryRequests::Is(request, QuestState::Complete);
    });
    // A request that has been handed over overrides the caller's choice: Load(0) selects slot 2 if
    // the request there is the first that is pending or complete.
    if (handedOver != shownRequests.end()) index = static_cast<int>(handedOver - shownRequests.begin());

    orderList->Clear();
    for (int slot = 0; slot < std::ssize(shownRequests); ++slot) {
        UIOrderItem& tile = *orderList->GetItem<UIOrderItem>(slot);
        tile.Set(shownRequests[slot], slot);
        tile.SetAnimationSpeed(0);
        tile.GetObject().SetLocalRotation(tile.DefaultRotation);
    }
    SelectOrder(index);
    // The routine of an earlier load would otherwise clear isLoading and raise OnAllItemsLoad
    // while the new tiles are still appearing.
    revealing.Stop();
    revealing = Start(RevealTiles());
}

// Starts the tiles one after another, after Load() has frozen them at speed 0. The half second is
// shared among them, so five tiles follow each other at 0.1 seconds. With no tiles the loop and
// its division are skipped, and the event is raised at once.
Routine<> UIOrdersInterface::RevealTiles() {
    constexpr double TotalSeconds = 0.5;
    const std::vector<Ref<UIOrderItem>> tiles = orderList->Items<UIOrderItem>();
    for (const Ref<UIOrderItem>& tile : tiles) {
        tile->SetAnimationSpeed(1);
        tile->Init();
        co_await Seconds(TotalSeconds / static_cast<double>(tiles.size()));
    }
    isLoading = false;
    OnAllItemsLoad.Raise();
}

// The selection -------------------------------------------------------------------------------------------------------

int UIOrdersInterface::CurrentOrder() const {
    const auto isOpen = [](const Shared<QuestInfo>& request) {
        return DeliveryRequests::Is(request, QuestState::Active) && request->time.IsOver();
    };
    // With slot 0 waiting, slot 1 open but short of items, and slot 2 open and ready, this finds
    // slot 2. If slot 2 weren't ready, the second search would give slot 1. The final 0 is
    // returned even for an empty list, so SelectOrder() checks the range afterwards.
    auto found =
        std::ranges::find_if(shownRequests, [&](const auto& request) { return isOpen(request) && request->Ready(); });
    if (found == shownRequests.end()) found = std::ranges::find_if(shownRequests, isOpen);
    return found != shownRequests.end() ? static_cast<int>(found - shownRequests.begin()) : 0;
}

void UIOrdersInterface::SelectOrder(int index) {
    if (index < 0) index = CurrentOrder();
    if (!ExList::IsInRange(shownRequests, index)) return;
    const int previous = std::exchange(selected, index);
    for (const Ref<UIOrderItem>& tile : orderList->Items<UIOrderItem>()) {
        tile->GetObject().SetLocalScale(tile->index == index ? selectedScale : tile->DefaultScale);
        // Deselection comes first, so that selecting the same slot again leaves its tile selected.
        if (tile->index == previous) tile->OnDeselected();
        if (tile->index == index) tile->OnSelected();
    }

    const Shared<QuestInfo> request = shownRequests[index];
    // An empty slot can be selected, but the panels and the announced price stay as they were.
    if (!request) return;
    // A dropped request stays on the board after its wait while the vehicle is away, but can't be sent.
    if (request->time.IsRunning() || request->State() == QuestState::None) {
        modeSwitcher->SetMode(1);
        timerPanel->Init(request);
    } else {
        modeSwitcher->SetMode(0);
        detailPanel->Init(request);
    }
    const bool isActive = request->State() == QuestState::Active;
    OnPriceUpdate.Raise(*this, isActive ? DeliveryRequests::FirstMissingUnit(*request) : ItemList());
}

// UIOrderItem ---------------------------------------------------------------------------------------------------------

void UIOrderItem::Describe(TypeBuilder<UIOrderItem>& type) {
    type.Name("UIOrderItem")
        .Base<GUIItem>()
        .Field("activityModeSwitcher", &UIOrderItem::activityModeSwitcher)
        .Field("readyModeSwitcher", &UIOrderItem::readyModeSwitcher)
        .Field("selectModeSwitcher", &UIOrderItem::selectModeSwitcher)
        .Field("rewardList", &UIOrderItem::rewardList)
        .Field("portrait", &UIOrderItem::portrait)
        .Field("timeText", &UIOrderItem::timeText)
        .Field("anim", &UIOrderItem::anim);
}

void UIOrderItem::OnCreate() {
    constexpr float MostTilt = 5;
    DefaultScale = GetObject().LocalScale();
    DefaultRotation = Quaternion::Euler({0, 0, Random::Shared().Between(-MostTilt, MostTilt)});
}

void UIOrderItem::Set(const Shared<QuestInfo>& request, int slot) {
    index = slot;
    // A request in state None is drawn like an empty slot, though its wait is still counted down
    // below.
    const bool hasOrder = request && request->State() != QuestState::None;
    activityModeSwitcher->SetMode(hasOrder ? 1 : 0);
    selectModeSwitcher->SetMode(index == UIOrdersInterface::Instance->Selected() ? 1 : 0);
    readyModeSwitcher->SetMode(hasOrder && (request->State() == QuestState::Pending || request->Ready()) ? 1 : 0);
    rewardList->Clear();
    if (hasOrder) {
        for (const Shared<Item>& reward : DeliveryRequests::VisibleRewards(*request)) {
            rewardList->GetItem<ItemPrefab>()->Init(reward);
        }
        const DeliveryTarget* const giver = UIOrdersInterface::GiverOf(request);
        if (portrait && giver != nullptr) portrait->SetSprite(giver->Image);
    }

    // The countdown of the tile's former request would keep writing to the same label.
    countdown.Stop();
    if (timeText) countdown = Start(CountDown(request));
    if (anim) Delay::Call(Action(anim.Get(), [animator = anim, hasOrder] { animator->SetBool("IsActive", hasOrder); }));
}

// The request is taken by value, so the routine keeps it alive between its one-second steps even
// if the board drops it.
Routine<> UIOrderItem::CountDown(Shared<QuestInfo> request) {
    while (request && request->time.IsRunning()) {
        timeText->SetText(Clocks::SecToTimeWithoutLetters(static_cast<float>(request->time.SecondsLeft())));
        co_await Seconds(1);
    }
    timeText->SetText("");
}

void UIOrderItem::ShowSelected(bool isSelected) const {
    selectModeSwitcher->SetMode(isSelected ? 1 : 0);
    if (anim) anim->SetBool("IsActive", !isSelected);
}

void UIOrderItem::SetAnimationSpeed(float speed) const {
    if (anim) anim->SetSpeed(speed);
}

void UIOrderItem::OnPointerClick(PointerEvent&) { UIOrdersInterface::Instance->SelectOrder(index); }

}  // namespace Tolvar::SDK
