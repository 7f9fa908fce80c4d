/*
 * Draws buttons for the looks of a stage, lets the player switch between them and applies the
 * confirmed one, after a payment, a video or both where needed. OfferVariants finds the look to
 * start with, DrawVariantButtons builds the buttons, and SelectVariant works out the price and the
 * mode and keeps them in `choice`. Confirm reads that mode and goes straight to PickItem or takes
 * the way through BuyItem or CallVideo. Drawing sets `hasAds` and selecting reads it, so the
 * buttons and the price treat a video look alike.
 */
#include "interior/windows/InteriorVariants.h"

#include <algorithm>

#include "core/facades/AdsTolvar.h"
#include "core/localisation/ExLocalization.h"
#include "core/runtime/Delay.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/widgets/Button.h"
#include "gui/lists/GUIList.h"
#include "gui/windows/GUIController.h"
#include "interior/views/InteriorAtlas.h"
#include "itemgui/widgets/ItemPrefab.h"
#include "items/inventory/PlayerItems.h"
#include "items/payment/Payment.h"
#include "presentation/modes/ModeSwitcher.h"

namespace Tolvar::SDK {

namespace {

bool IsChoiceFree() { return RoomDatabase::FreeChoiseEffect() && RoomDatabase::FreeChoiseEffect()->IsActive(); }

/// Returns the first item whose look the player chooses at this level of the group, or null.
const std::string* FirstUpgradedItem(const RoomItemGroup& group, int level) {
    // Levels count from 1, so level 1 reads index 0 and level 0 is out of range. The returned
    // pointer leads into the group's data and is valid only as long as that data is.
    const auto& changes = group.levels.at(level - 1).itemStates;
    const auto found =
        std::ranges::find(changes, RoomItemGroup::ItemState::Upgraded, &RoomItemGroup::ItemUpgrade::change);
    return found != changes.end() ? &found->item : nullptr;
}

}  // namespace

void ItemVariantButton::Describe(TypeBuilder<ItemVariantButton>& type) {
    type.Base<SimpleButtonItem>()
        .Field("buttonMode", &ItemVariantButton::buttonMode)
        .Field("priceMode", &ItemVariantButton::priceMode)
        .Field("preview", &ItemVariantButton::preview)
        .Field("price", &ItemVariantButton::price);
}

void ItemVariantButton::Init(const Action<>& onClick, const Offer& offer) {
    InitButton(onClick);
    if (preview) {
        preview->SetSprite(offer.picture);
        preview->SetEnabled(static_cast<bool>(offer.picture));
    }
    // Kept because ShowChoice runs again, without the offer, when the object is enabled or
    // disabled.
    lastActive = offer.isChosen;
    ShowChoice();
    // The lock's enum value serves as the mode number, so LockType must keep matching the modes of
    // priceMode. A look without a lock gets 2.
    if (priceMode) priceMode->SetMode(offer.lock ? static_cast<int>(*offer.lock) : 2);
    if (price && offer.price) price->Init(offer.price);
}

void ItemVariantButton::ShowChoice() {
    // An inactive object gets mode 2 even if its look is chosen; lastActive decides between 0 and
    // 1 once it is active again.
    if (buttonMode) buttonMode->SetMode(!GetObject().IsActiveInScene() ? 2 : lastActive ? 0 : 1);
}

// A mode may activate objects, which isn't safe while their parent is being activated or deactivated.
void ItemVariantButton::ShowChoiceLater() { Delay::Call(Action<>(Bind<&ItemVariantButton::ShowChoice>(this))); }

// `choice` and `hasAds` aren't registered, as they are working state that is set while looks are
// drawn and selected.
void InteriorVariants::Describe(TypeBuilder<InteriorVariants>& type) {
    type.Base<Component>()
        .Field("variantButtonList", &InteriorVariants::variantButtonList)
        .Field("price", &InteriorVariants::price)
        .Field("useShortFormPrice", &InteriorVariants::useShortFormPrice)
        .Field("priceSwitcher", &InteriorVariants::priceSwitcher)
        .Field("adsPriceInGems", &InteriorVariants::adsPriceInGems)
        .Field("confirm", &InteriorVariants::confirm)
        .Field("back", &InteriorVariants::back)
        .Field("unlockAdTag", &InteriorVariants::unlockAdTag)
        .Field("statTag", &InteriorVariants::statTag)
        .Field("notLoadedTitleTag", &InteriorVariants::notLoadedTitleTag)
        .Field("notLoadedTag", &InteriorVariants::notLoadedTag)
        .Field("setDefaultVariant", &InteriorVariants::setDefaultVariant);
}

void InteriorVariants::OnCreate() {
    if (confirm) confirm->OnClick.Add<&InteriorVariants::Confirm>(this);
    if (back) back->OnClick.Add(this, [this] { OnBackPress.Raise(); });
}

std::vector<const ItemVariant*> InteriorVariants::SortVatiants(const IRoom& room, const RoomStage& stage) {
    const RoomData& data = *room.Data();
    std::vector<const ItemVariant*> sorted;
    if (data.GetItem(stage.name) == nullptr) return sorted;
    for (const ItemVariant& variant : data.GetVariants(stage.name)) {
        if (variant.name != data.defaultVariant) sorted.push_back(&variant);
    }
    // The sort is stable, so looks of the same kind keep the order of the room's data: priced A,
    // free B, video C, free D become B, D, C, A.
    std::ranges::stable_sort(sorted, {}, [&](const ItemVariant* variant) {
        const auto* lock = data.GetGroup(stage.name)->ItemVariantUnlock(variant->name);
        return lock == nullptr ? 0 : lock->lockType == IRoom::LockType::video ? 1 : 2;
    });
    return sorted;
}

void InteriorVariants::OfferVariants(IRoom& room, const RoomStage& stage) {
    const RoomItemGroup& group = *room.Data()->GetGroup(stage.name);
    const std::string* earlierItem = nullptr;
    // Searches the levels below this stage and stops at the first that upgrades an item: a stage
    // of level 3 tries 1, then 2. The present state of that item becomes the starting look, so a
    // later stage goes on with the look already applied.
    for (int level = 1; level < stage.level && earlierItem == nullptr; ++level)
        earlierItem = FirstUpgradedItem(group, level);
    std::string shown = earlierItem != nullptr ? room.GetItemState(*earlierItem) : "";

    if (const std::string* item = FirstUpgradedItem(group, stage.level)) {
        if (room.StepComplete(stage)) {
            // A completed stage shows what its own item has now, not what an earlier level
            // suggests.
            shown = room.GetItemState(*item);
        } else {
            const std::vector<const ItemVariant*> sorted = SortVatiants(room, stage);
            // Without an earlier look the first in sorted order is taken, which is a free one if
            // there is one. If there are no looks to offer, `shown` stays empty.
            if (shown.empty() && !sorted.empty()) shown = sorted.front()->name;
            if (setDefaultVariant && !room.StepPaid(stage)) room.PickVariantInStage(stage, shown);
        }
        // Must run before the SelectVariant below, which reads the `hasAds` that drawing sets.
        DrawVariantButtons(room, stage, shown);
    } else {
        // A stage that upgrades no item has no looks to offer. It still goes through
        // SelectVariant, so that it can be confirmed.
        variantButtonList->Clear();
    }
    SelectVariant(room, stage, shown);
}

void InteriorVariants::DrawVariantButtons(IRoom& room, const RoomStage& stage, const std::string& chosen) {
    variantButtonList->Clear();
    for (const ItemVariant* variant : SortVatiants(room, stage)) {
        ItemVariantButton::Offer offer{.isChosen = variant->name == chosen};
        if (InteriorAtlas::Current) offer.picture = InteriorAtlas::Current->GetSprite(variant->icon);
        const auto* lock = room.CheckItemVariantUnlock(*room.Data()->GetGroup(stage.name), variant->name);
        const bool isForVideo = lock != nullptr && lock->lockType == IRoom::LockType::video;
        // Asked anew while drawing. Looks with other locks leave the value alone, and
        // SelectVariant uses it just for video looks.
        if (isForVideo) hasAds = AdsTolvar::GetLeftCount(unlockAdTag) > 0 && AdsTolvar::RewardVideoReady(unlockAdTag);
        if (lock != nullptr && !IsChoiceFree()) {
            // A video lock turns into a price when no video can be shown: with adsPriceInGems at
            // 3, the button asks for 3 gems. While the choice is free, the lock stays unset and
            // the button shows mode 2.
            offer.lock = isForVideo && hasAds ? IRoom::LockType::video : IRoom::LockType::price;
            if (offer.lock == IRoom::LockType::price) offer.price = isForVideo ? GemPrice() : lock->price;
        }
        // The room is held by a Shared, but the stage by reference and the variant by pointer, so
        // both must outlive the buttons. The redraw after the selection moves the mark to the new
        // look.
        const auto choose = [this, target = Shared<IRoom>(&room), &stage, variant] {
            SelectVariant(*target, stage, variant->name);
            DrawVariantButtons(*target, stage, variant->name);
        };
        variantButtonList->GetItem<ItemVariantButton>()->Init(Action<>(this, choose), offer);
    }
}

void InteriorVariants::SelectVariant(IRoom& room, const RoomStage& stage, const std::string& variant) {
    // A paid stage starts from an empty list, so what remains to pay is the cost of the look
    // alone.
    choice = {Shared<IRoom>(&room), &stage, variant, room.StepPaid(stage) ? ItemList() : stage.price};
    const auto* lock = room.CheckItemVariantUnlock(choice.Group(), variant);
    const bool isForVideo = lock != nullptr && lock->lockType == IRoom::LockType::video;
    // The parts are merged, because a payment checks each entry by itself.
    const Shared<Item> extra = isForVideo ? (hasAds ? nullptr : GemPrice()) : lock != nullptr ? lock->price : nullptr;
    choice.price = BoostItems(choice.price, 0, true);
    if (extra) AddItemsToListWithoutDuplicates(*extra, choice.price);

    if (IsChoiceFree()) {
        choice.mode = PriceMode::Hide;
    } else if (isForVideo && hasAds) {
        // On a paid stage the list is empty here and the video is the whole cost. An unpaid stage
        // also asks for its own price, which makes it PriceAds.
        choice.mode = choice.price.empty() ? PriceMode::AdsOnly : PriceMode::PriceAds;
    } else {
        // A video look for which no video is ready has GemPrice in its list, so it is bought like
        // a priced one.
        choice.mode = choice.price.empty() ? PriceMode::Hide : PriceMode::Price;
    }
    if (priceSwitcher) priceSwitcher->SetMode(choice.mode);
    if (price) {
        price->Clear();
        for (const Shared<Item>& item : choice.price) PriceItemInit(item);
    }
    // The room learns of the look before it is confirmed. The windows take this back with a null
    // stage and an empty name.
    room.SelectVariant(&stage, variant);
}

void InteriorVariants::PriceItemInit(const Shared<Item>& item) const {
    price->GetItem<ItemPrefab>()->Init(item,
                                       useShortFormPrice ? ItemPrefab::Counts::Plain : ItemPrefab::Counts::OfNeeded);
}

void InteriorVariants::Confirm() {
    // There is no room before the first selection and after PickItem has cleared the choice.
    if (!choice.room) return;
    // PickItem resets `choice` before it reads its argument, so passing the member itself would
    // leave it without a room.
    const Choice confirmed = choice;
    if (confirmed.mode == PriceMode::Hide) return PickItem(confirmed);
    if (confirmed.mode == PriceMode::Price) return BuyItem(confirmed);
    CallVideo(confirmed);
}

void InteriorVariants::BuyItem(const Choice& bought) {
    // Captures a copy, because `bought` refers to a local of Confirm, which is gone if the payment
    // is accepted later.
    const auto accept = [this, bought] {
        // Statistics expect the lock type `video` for every bought look.
        bought.room->UnlockVariant(bought.Group(), bought.variant, IRoom::LockType::video);
        PickItem(bought);
    };
    Payment::Pay(bought.price, Action<>(this, accept), {}, statTag, &GetObject());
}

// The price is paid before the video starts, and FinishVideo gives it back if the look isn't
// unlocked. In mode AdsOnly that price is an empty list.
void InteriorVariants::CallVideo(const Choice& bought) {
    const auto accept = [this, bought] {
        AdsTolvar::ShowRewardVideo(
            Action<bool>(this, [this, bought](bool wasWatched) { FinishVideo(bought, wasWatched); }), unlockAdTag);
    };
    Payment::Pay(bought.price, Action<>(this, accept), {}, statTag, &GetObject());
}

void InteriorVariants::FinishVideo(const Choice& bought, bool wasWatched) {
    if (wasWatched && bought.room->CheckItemVariantUnlock(bought.Group(), bought.variant) != nullptr) {
        bought.room->UnlockVariant(bought.Group(), bought.variant, IRoom::LockType::video);
        OfferVariants(*bought.room, *bought.stage);
        return PickItem(bought);
    }
    // Reached if the video wasn't watched or the room no longer reports a lock for the look.
    PlayerItems::Current()->AddItems(bought.price, &GetObject(), ProcessMethod::NoCheck);
    if (!wasWatched) return;
    GUIController::ShowDialog(
        ExLocalization::Localize(notLoadedTitleTag),
        {GUIController::AddTextLabel(ExLocalization::Localize(notLoadedTag)), GUIController::AddButtonConfirm({})});
}

void InteriorVariants::PickItem(const Choice& picked) {
    choice = {};  // so that a second click can't pay again
    variantButtonList->Clear();
    picked.room->PickVariantInStage(*picked.stage, picked.variant);
    // Raised last, so that listeners find the look applied and can close the panel.
    OnPickVariant.Raise(*picked.room, *picked.stage, picked.variant);
}

// Follows the buttons of the moment: the result is empty after PickItem, and a redraw makes an
// earlier result outdated.
std::vector<Ref<SceneObject>> InteriorVariants::GetVariantTargets() const {
    std::vector<Ref<SceneObject>> targets;
    for (const Ref<GUIItem>& button : variantButtonList->Items()) targets.emplace_back(&button->GetObject());
    return targets;
}

}  // namespace Tolvar::SDK
