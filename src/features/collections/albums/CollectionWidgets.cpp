/*
 * Draws collections, their goal items, rewards and bonuses, and handles the clicks on them. Data
 * flows one way: a row or card reads the progress object and the player's inventory when it is
 * initialised or updated, and copies the result into its lists, switchers and bound properties.
 * Clicks go back through bound actions to the progress object, the hint windows or the payment.
 * The bubble at the end has its own small cycle of showing, waiting a frame and hiding on a
 * pointer release.
 */
#include "collections/albums/CollectionWidgets.h"

#include <algorithm>

#include "core/facades/Statistics.h"
#include "core/localisation/Language.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/widgets/Button.h"
#include "engine/input/Input.h"
#include "engine/text/NumberText.h"
#include "gui/fonts/FontColorSettings.h"
#include "gui/lists/GUIList.h"
#include "gui/windows/GUIController.h"
#include "items/inventory/PlayerItems.h"
#include "items/payment/GamePricing.h"
#include "items/payment/Payment.h"
#include "presentation/modes/ModeSwitcher.h"

namespace Tolvar::SDK {

// ItemCollectionDataView ----------------------------------------------------------------------------------------------

void ItemCollectionDataView::Describe(TypeBuilder<ItemCollectionDataView>& type) {
    type.Name("Tolvar.SDK.Collections.ItemCollectionDataView")
        .Base<ItemPrefabCustom>()
        .Field("rarity", &ItemCollectionDataView::rarity);
}

void ItemCollectionDataView::Init(const Shared<Item>& item, Look look) {
    Init(item, std::string());
    if (modeSwitcher) modeSwitcher->SetMode(look.isKnown ? 1 : 0);
    // An item without data leaves the rarity switcher in its present mode.
    if (rarity && item->Data()) rarity->SetMode(item->Data()->GetRarity().RarityName());
    SetActive(look.isActive);
}

// UIItemCollectionsView -----------------------------------------------------------------------------------------------

void UIItemCollectionsView::Describe(TypeBuilder<UIItemCollectionsView>& type) {
    type.Name("Tolvar.SDK.Collections.UIItemCollectionsView")
        .Base<GUIItem>()
        .Field("requests", &UIItemCollectionsView::requests)
        .Field("rewards", &UIItemCollectionsView::rewards)
        .Field("rewardButtonStatus", &UIItemCollectionsView::rewardButtonStatus)
        .Field("useSorting", &UIItemCollectionsView::useSorting)
        .Property("CollectionName", &UIItemCollectionsView::CollectionName)
        .Property("TryTakeReward", &UIItemCollectionsView::TryTakeReward);
}

// Sorts a copy, so the record keeps its own order. The sort is stable: goals of equal rarity stay
// in the order of the record.
std::vector<ItemLight> UIItemCollectionsView::GetSortedItems() const {
    std::vector<ItemLight> goals = Data()->Data().Requests();
    if (useSorting) std::ranges::stable_sort(goals, {}, [](const ItemLight& goal) { return goal.data->GetRarity(); });
    return goals;
}

// Rebuilds both lists from scratch, and does nothing until the data and both lists are set. The
// amounts are read at this moment, so the row must be updated again after the inventory changes.
void UIItemCollectionsView::UpdateView() {
    if (!Data() || !requests || !rewards) return;
    const ItemCollections& collection = *Data();
    requests->Clear();
    for (const ItemLight& goal : GetSortedItems()) {
        const double held = PlayerItems::Current()->ItemCount(goal.ID());
        // The two flags are independent. An item in Known() of which the player now holds none is
        // shown as known but grey. Holding any amount is enough for the active look: with 1 held
        // of a goal of 3 the icon is already active.
        const ItemCollectionDataView::Look look{std::ranges::count(collection.Known(), goal.data) > 0, held > 0};
        requests->GetItem<ItemCollectionDataView>()->Init(MakeShared<Item>(goal.data, held), look);
    }
    rewards->Clear();
    for (const ItemLight& reward : collection.Data().Rewards()) {
        // Rewards take the default look, known and active, whatever the player owns.
        rewards->GetItem<ItemCollectionDataView>()->Init(reward.AsItem(), ItemCollectionDataView::Look());
    }
    if (rewardButtonStatus) rewardButtonStatus->SetMode(collection.CanComplete() ? 1 : 0);
    TryTakeReward.SetValue(Bind<&UIItemCollectionsView::TakeReward>(this));
    CollectionName.SetValue(Language::Get(collection.Data().Name()));
}

// UIItemCollectionsAdditionalRewardView -------------------------------------------------------------------------------

void UIItemCollectionsAdditionalRewardView::Describe(TypeBuilder<UIItemCollectionsAdditionalRewardView>& type) {
    using Self = UIItemCollectionsAdditionalRewardView;
    type.Name("UIItemCollectionsAdditionalRewardView")
        .Base<GUIItem>()
        .Property("RequireCompletedCount", &Self::RequireCompletedCount)
        .Property("CompletedStatus", &Self::CompletedStatus)
        .Property("ShowHint", &Self::ShowHint);
}

void UIItemCollectionsAdditionalRewardView::ApplyData(const Shared<CollectionsRewardData>& bonus) {
    // Without a bonus the properties keep their previous values.
    if (!bonus) return;
    RequireCompletedCount.SetValue(std::to_string(bonus->RequireCompleted()));
    CompletedStatus.SetValue(bonus->IsTaken() ? CompletedStatusEnum::Yes : CompletedStatusEnum::No);
    ShowHint.SetValue(Bind<&UIItemCollectionsAdditionalRewardView::ShowRewardsHint>(this));
}

// Reads the bonus at the time of the click, so the hint lists the rewards of the bonus that the
// view holds then.
void UIItemCollectionsAdditionalRewardView::ShowRewardsHint() {
    GUIController::ShowHint(&GetObject(),
                            {.items = Data()->Rewards(), .flags = {HintFlags::CleanDescription, HintFlags::Alternate}});
}

// CollectionItemPrefab ------------------------------------------------------------------------------------------------

namespace {

void BuyCollectionPiece(const Ref<ItemData>& piece) {
    PlayerItems& items = *PlayerItems::Current();
    // Storage is tested before the payment starts. If there is no room, the player gets the
    // upgrade request and pays nothing.
    if (!items.CanAddItem(piece->ID(), 1)) return items.StorageRequestUpgrade(piece->ID());
    // Holds its own reference to the piece and looks up the inventory again, so it doesn't depend
    // on the locals of this function when the payment calls it.
    const auto deliver = [piece] {
        PlayerItems::Current()->AddItem(piece->ID(), 1, nullptr, ProcessMethod::NoCheck);
        Statistics::SetEvent(StatEvent::EVENT, {"buy_item", piece->Name()});
    };
    // The player has none, so the payment takes the piece's price in gems.
    Payment::Pay({MakeShared<Item>(piece, 1)}, Action<>(&items, deliver), {}, {},
                 Payment::Options{.showBuyDialog = false});
}

}  // namespace

void CollectionItemPrefab::Describe(TypeBuilder<CollectionItemPrefab>& type) {
    type.Name("CollectionItemPrefab")
        .Base<ItemPrefab>()
        .Field("twin", &CollectionItemPrefab::twin)
        .Field("modes", &CollectionItemPrefab::modes)
        .Field("BuyButton", &CollectionItemPrefab::BuyButton);
}

void CollectionItemPrefab::Init(const Ref<ItemData>& item, Modes shown) {
    Show(item, FontColorSettings::StandartColor(), shown);
}

void CollectionItemPrefab::Init(const Ref<DatabaseEntry>& record, const std::string&, std::optional<Color> textColor) {
    Show(record, textColor, Modes::Ready);
}

// Both Init overloads end here. A card counts as found only with a record and Modes::Ready. With 3
// units owned it then shows "3", while Modes::None gives an empty label and an inactive card.
// Ready with 0 units shows "0" together with the buy button.
void CollectionItemPrefab::Show(const Ref<DatabaseEntry>& record, std::optional<Color> textColor, Modes shown) {
    const bool isFound = record && shown == Modes::Ready;
    twin->SetSprite(record ? record->Icon() : nullptr);
    modes->SetMode(shown);
    ItemPrefab::Init(record, isFound ? NumberText(PlayerItems::Current()->ItemCount(record->ID())).ToString() : "",
                     textColor);
    SetActive(isFound);
    // Tests the entry that the base Init has just received, so it must stay after that call. The
    // button doesn't depend on the mode: an item not yet found can be bought too.
    BuyButton->GetObject().SetActive(EntryItem() && !hasItem());
    // A card can be initialised repeatedly. Without clearing, one click would call BuyItem once
    // for each earlier Init.
    BuyButton->OnClick.Clear();
    BuyButton->OnClick.Add<&CollectionItemPrefab::BuyItem>(this);
}

bool CollectionItemPrefab::hasItem() const { return EntryItem() && PlayerItems::Current()->ItemCount(EntryID()) > 0; }

// Needs an item entry, which holds while the button is visible. The price is worked out for one
// unit and shown in gems on the dialog's button.
void CollectionItemPrefab::BuyItem() {
    const Ref<ItemData> piece = EntryItem();
    const auto one = MakeShared<Item>(piece, 1);
    const auto price = MakeShared<Item>(Item::Gem(), GamePricing::ItemPrice(*one));
    // Captures the piece and not the card's entry, so the dialog sells the item it shows even if
    // the card has been given another record meanwhile.
    const Action<> buy(this, [piece] { BuyCollectionPiece(piece); });
    GUIController::ShowDialog(Language::Get("collection"),
                              {GUIController::AddItemsList({}, {one}),
                               GUIController::AddButtonDefault(Language::Get("naw_button"), buy, price)});
}

// UICollectionHint ----------------------------------------------------------------------------------------------------

void UICollectionHint::Describe(TypeBuilder<UICollectionHint>& type) {
    type.Name("UICollectionHint")
        .Base<Component>()
        .Field("hint", &UICollectionHint::hint)
        .Property("RewardItems", &UICollectionHint::RewardItems)
        .Property("HintMode", &UICollectionHint::HintMode)
        .Operation("ShowItems", &UICollectionHint::ShowItems)
        .Operation("ShowInfo", &UICollectionHint::ShowInfo)
        .Operation("Hide", &UICollectionHint::Hide);
}

// The anchor, mode and list are set before Show, so the bubble appears with its new content. The
// view must already hold a bonus.
void UICollectionHint::ShowItems(const Ref<UIItemCollectionsAdditionalRewardView>& view) {
    if (!view) return;
    hintTransform = &view->GetObject();
    HintMode.SetValue(0);
    RewardItems.Replace(view->Data()->Rewards());
    Show();
}

void UICollectionHint::ShowInfo(const Ref<SceneObject>& anchor) {
    if (!anchor) return;
    hintTransform = anchor;
    HintMode.SetValue(1);
    Show();
}

void UICollectionHint::Show() {
    // Stops the routine of an earlier call and clears isOpened. Otherwise the old routine could
    // let the same release close the new bubble.
    Hide();
    if (hintTransform) hint->SetPosition(hintTransform->Position());
    hint->SetActive(true);
    // Starts after the bubble has been activated, because the routine takes isOpened from its
    // active state.
    Start(OpenNextFrame());
}

// The release that opened the bubble must not close it.
Routine<> UICollectionHint::OpenNextFrame() {
    co_await Frame();
    // Reads the real state, so a bubble that was switched off during the waiting frame doesn't
    // count as opened.
    isOpened = hint->IsActive();
}

void UICollectionHint::Hide() {
    // A routine still waiting for its frame must not run on after the bubble is hidden.
    StopAll();
    isOpened = false;
    if (hint) hint->SetActive(false);
}

void UICollectionHint::OnUpdate() {
    // Releases are ignored until the waiting frame has passed. After that a release anywhere
    // closes the bubble, even one over the bubble itself.
    if (isOpened && Input::WentUp()) Hide();
}

}  // namespace Tolvar::SDK
