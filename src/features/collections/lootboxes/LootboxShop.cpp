/*
 * Lists the lootboxes of the player's collections, sells and opens them, and shows their animated
 * pictures. The provider rebuilds the list from the current collections entity and initialises one
 * item for each box shown. An item works out its drop shares and payment mode once, in `Init`, and
 * binds an action that leads through a video or a payment to opening the box. The picture is
 * separate from this path: its component spawns a view for the bound box and destroys it on the
 * next render or when disabled.
 */
#include "collections/lootboxes/LootboxShop.h"

#include "collections/albums/CollectionComponents.h"
#include "collections/albums/EntityCollections.h"
#include "collections/lootboxes/CollectionLootbox.h"
#include "core/facades/AdsTolvar.h"
#include "engine/assets/Template.h"
#include "entities/components/CustomComponentsController.h"
#include "gui/lists/GUIList.h"
#include "gui/videos/WatchVideo.h"
#include "itemgui/lootboxes/LootboxController.h"
#include "itemgui/lootboxes/LootboxWidgets.h"
#include "itemgui/widgets/ItemPrefab.h"
#include "items/inventory/PlayerItems.h"
#include "items/payment/Payment.h"
#include "items/tasks/TaskDatabase.h"

namespace Tolvar::SDK {

void GUINumber::Describe(TypeBuilder<GUINumber>& type) {
    type.Name("Tolvar.SDK.Collections.Lootbox.GUINumber").Base<GUIItem>().Property("Value", &GUINumber::Number);
}

// UICollectionLootboxItem ---------------------------------------------------------------------------------------------

void UICollectionLootboxItem::Describe(TypeBuilder<UICollectionLootboxItem>& type) {
    using Self = UICollectionLootboxItem;
    type.Name("Tolvar.SDK.Collections.Lootbox.UICollectionLootboxItem")
        .Base<GUIItem>()
        .Property("LootboxItem", &Self::LootboxItem)
        .Property("ShowPriceMode", &Self::ShowPriceMode)
        .Property("Buy", &Self::Buy)
        .Property("LootboxIcon", &Self::LootboxIcon)
        .Property("Description", &Self::Description)
        .Property("ItemDropCount", &Self::ItemDropCount)
        .Property("DropProbability", &Self::DropProbability);
}

// Items are reused by the list, so both ways through this method set the mode, the drop count and
// the action anew. A box without a generator gets a mode that offers no purchase, and an empty
// action.
void UICollectionLootboxItem::Init(const Shared<ICollectionLootbox>& lootbox) {
    using enum CollectionLootboxMode;
    GUIItem::Init();
    data = lootbox;
    LootboxItem.SetValue(data->Price());
    if (data->Icon()) LootboxIcon.SetValue(data->Icon());
    Description.SetValue(data->Description());

    const LootboxRecord* record = LootboxData::GetLootboxRecord(data->LootboxId());
    const Ref<TaskData> generator = record != nullptr ? TaskDatabase::GetGenerator(record->RewardGenerator) : nullptr;
    // `ShowContents` only appends, and the branch below returns early, so without this a reused
    // item would keep the shares of its former box.
    DropProbability.Clear();
    if (!generator) {
        ItemDropCount.SetValue(0);
        ShowPriceMode.SetValue(data->IsAds() ? AdsNotReady : CannotPay);
        return Buy.SetValue({});
    }
    ShowContents(*generator);
    if (data->IsAds()) {
        ShowPriceMode.SetValue(AdsTolvar::RewardVideoReady(data->AdsTag()) ? Ads : AdsNotReady);
    } else {
        // The mode doesn't gate the action: `Buy` is bound below for `CannotPay` and `AdsNotReady`
        // too, and `Purchase` doesn't look at the mode.
        ShowPriceMode.SetValue(PlayerItems::Current()->CanRemoveItem(*data->Price()) ? Pay : CannotPay);
    }
    Buy.SetValue(Bind<&UICollectionLootboxItem::Purchase>(this));
}

// Turns the weights of the reward groups into percentages of their sum: weights of 1 and 3 give 25
// and 75.
void UICollectionLootboxItem::ShowContents(const TaskData& generator) {
    ItemDropCount.SetValue(TaskData::Calculate(generator.Settings().RewardSize, {}));
    double total = 0;
    for (const WeightedItems& group : generator.RewardList.SourceList) total += group.Weight;
    // Guards the division. Without groups, or with weights that add up to zero, the list of shares
    // stays empty.
    if (total <= 0) return;
    for (const WeightedItems& group : generator.RewardList.SourceList) {
        DropProbability.Add(static_cast<float>(100 * group.Weight / total));
    }
}

// The callback keeps the id, because the list may have reused this item by the time it runs.
void UICollectionLootboxItem::Purchase() {
    const int id = data->LootboxId();
    const Action<> open(this, [id] { TryBuyAndOpen(id); });
    // The box is opened only through `open`, which goes either to the video or to the payment, so
    // a box with a video never charges its price.
    if (data->IsAds()) return WatchVideo(data->AdsTag(), open);
    Payment::Pay(*data->Price(), open, {}, "collection_" + LootboxController::GetLootboxName(id));
}

// Takes no payment itself, so it belongs behind a payment or a video, as in `Purchase`. The box's
// id also serves as the owner id.
bool UICollectionLootboxItem::TryBuyAndOpen(int lootboxId) {
    return LootboxBuilder(lootboxId).SetOwnerId(lootboxId).TryOpen();
}

// UIBuyCollectionLootboxProvider --------------------------------------------------------------------------------------

void UIBuyCollectionLootboxProvider::Describe(TypeBuilder<UIBuyCollectionLootboxProvider>& type) {
    type.Name("Tolvar.SDK.Collections.Lootbox.UIBuyCollectionLootboxProvider")
        .Base<Component>()
        .Field("lootboxesList", &UIBuyCollectionLootboxProvider::lootboxesList)
        .Field("tickets", &UIBuyCollectionLootboxProvider::tickets)
        .Field("showCount", &UIBuyCollectionLootboxProvider::showCount)
        .Field("showAll", &UIBuyCollectionLootboxProvider::showAll);
}

// Enabling already fills the list; the event covers a window that opens again while this component
// stays enabled. Without a window above, only enabling refreshes it.
void UIBuyCollectionLootboxProvider::OnStart() {
    const Ref<WindowBase> parent = GetObject().FindAbove<WindowBase>(Search::All);
    if (parent) parent->OnThisOpened.Add<&UIBuyCollectionLootboxProvider::Process>(this);
}

// Without a current collections entity, the list and the tickets stay as they were.
void UIBuyCollectionLootboxProvider::Process() {
    const Ref<EntityCollections> entity = EntityCollections::Current();
    if (!entity) return;
    ShowTickets(*entity);
    lootboxesList->Clear();
    int index = 0;
    for (const Shared<ICollectionLootbox>& lootbox : entity->Lootboxes()) {
        // `index` counts the boxes shown, not those skipped, and the limit is inclusive: a
        // `showCount` of 2 shows indices 0, 1 and 2, and 0 still shows one box. A negative value
        // sets no limit.
        if (showCount >= 0 && index > showCount) break;
        if (showAll || lootbox->CanBeBought()) lootboxesList->GetItem<UICollectionLootboxItem>(index++)->Init(lootbox);
    }
}

// Uses only the first item of the first exchange, and leaves the widget untouched if there is no
// exchange.
void UIBuyCollectionLootboxProvider::ShowTickets(const EntityCollections& entity) const {
    const auto exchange = CustomComponentsController::GetCustomComponent<CCPayItemForLootbox>(entity);
    if (!tickets || !exchange || exchange->Settings().empty()) return;
    tickets->Init(exchange->Settings().front().Items.front().AsItem(), ItemPrefab::Counts::OfNeeded);
}

// BindCollectionLootbox -----------------------------------------------------------------------------------------------

void BindCollectionLootbox::Describe(TypeBuilder<BindCollectionLootbox>& type) {
    type.Name("BindingDataComponents.BindCollectionLootbox")
        .Base<BindLabel>()
        .Operation("PlayOpen", &BindCollectionLootbox::PlayOpen);
}

// The former view goes first, so that there is at most one, and so that binding null or a box
// without a skeleton leaves none behind.
void BindCollectionLootbox::Render() {
    CleanUp();
    const auto* lootbox = dynamic_cast<const CollectionLootboxWithSkeleton*>(Value().Get());
    if (lootbox == nullptr || !lootbox->SkeletonView()) return;
    lootboxView = lootbox->SkeletonView()->Spawn({.parent = &GetObject()}).Find<UILootboxView>();
    lootboxView->Init(UILootboxReward::LootboxRewardViewType::FirstShow);
}

void BindCollectionLootbox::PlayOpen() {
    if (lootboxView) lootboxView->Init(UILootboxReward::LootboxRewardViewType::Opened);
}

void BindCollectionLootbox::OnDisable() {
    BindLabel::OnDisable();
    CleanUp();
}

// The member is emptied before the object is destroyed, so a second call finds null and does
// nothing, and `PlayOpen` can't reach a destroyed view.
void BindCollectionLootbox::CleanUp() {
    if (const Ref<UILootboxView> view = std::exchange(lootboxView, nullptr)) view->GetObject().Destroy();
}

}  // namespace Tolvar::SDK
