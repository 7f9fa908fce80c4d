/*
 * Fills an icon card from an item, a record or a pair of counts, and turns taps on it into a hint
 * window. The overloads here all reach the one that takes a label and a colour, which clears the
 * old counts and stops following the inventory. The overload with counts then stores the new ones
 * and follows the inventory again, so that each change of the item's stock runs HandleItems, which
 * repeats Init with the fresh amount. ShowHint relies on the counts left by the latest Init to
 * decide whether the shortfall can be bought.
 */
#include "itemgui/widgets/ItemPrefab.h"

#include "core/data/NumberShortener.h"
#include "core/localisation/ExLocalization.h"
#include "core/localisation/Language.h"
#include "engine/animation/StateAnimator.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/widgets/Button.h"
#include "entities/base/EntityData.h"
#include "gui/fonts/FontColorSettings.h"
#include "gui/windows/GUIController.h"
#include "itemgui/widgets/ExItems.h"
#include "itemgui/widgets/UIItemHint.h"
#include "items/inventory/PlayerItems.h"
#include "items/payment/GamePricing.h"
#include "items/payment/Payment.h"
#include "world/camera/GameCamera.h"

namespace Tolvar::SDK {

void ItemPrefab::Describe(TypeBuilder<ItemPrefab>& type) {
    type.Name("ItemPrefab")
        .Base<IconPrefab>()
        .Field("ClickTarget", &ItemPrefab::clickTarget)
        .Field("showHint", &ItemPrefab::showHint)
        .Field("isPurchasable", &ItemPrefab::isPurchasable)
        .Field("mask", &ItemPrefab::mask)
        .Field("InstantShowButton", &ItemPrefab::instantShowButton)
        .Field("ShowFulfilled", &ItemPrefab::showFulfilled)
        .Property("EntryID", &ItemPrefab::EntryID);
}

void ItemPrefab::OnCreate() {
    if (!clickTarget && image) clickTarget = &image->GetObject();
    if (instantShowButton) instantShowButton->OnClick.Add<&ItemPrefab::ShowWhereToGet>(this);
}

// Counts may have changed while it was hidden.
void ItemPrefab::OnEnable() {
    IconPrefab::OnEnable();
    // Only an Init with counts leaves a needed amount above 0, so cards with a plain count or a
    // text don't follow the inventory.
    if (!IsInitialized() || needed <= 0 || !EntryItem()) return;
    PlayerItems& items = *PlayerItems::Current();
    // Init may already have subscribed this card, so the handler is removed first to keep a single
    // subscription.
    items.ItemsUpdatedEvent.Remove<&ItemPrefab::HandleItems>(this);
    items.ItemsUpdatedEvent.Add<&ItemPrefab::HandleItems>(this);
    // Compares with the stock seen by Init, not with `owned`. If the caller gave 3 owned of 5
    // while the inventory held 7, the card keeps "3/5" as long as the stock is 7, and shows "8/5"
    // once it is 8.
    if (items.ItemCount(EntryID()) != inInventory) HandleItems(EntryID());
}

void ItemPrefab::OnDisable() {
    if (const Ref<PlayerItems>& items = PlayerItems::Current()) {
        items->ItemsUpdatedEvent.Remove<&ItemPrefab::HandleItems>(this);
    }
}

// Display -------------------------------------------------------------------------------------------------------------

void ItemPrefab::Init(const Shared<Item>& item, Counts counts) {
    Init(item ? item->Data() : nullptr, item ? item->Count() : 0, counts);
}

void ItemPrefab::Init(const Ref<ItemData>& item, double count, Counts counts) {
    if (!item) {
        Init(item, "?");
    } else if (counts == Counts::OfNeeded) {
        // Here `count` is the needed amount and the inventory supplies the owned one: a count of 5
        // with 2 in stock gives "2/5".
        Init(item, count, PlayerItems::Current()->ItemCount(item->ID()));
    } else {
        Init(item, ToStringShortened(count), std::nullopt);
        // Set after Init, which clears it. It keeps the exact amount behind a shortened label.
        shownCount = count;
    }
}

void ItemPrefab::Init(const Ref<DatabaseEntry>& newEntry, const std::string& label) {
    Init(newEntry, label, FontColorSettings::StandartColor());
}

void ItemPrefab::Init(const Ref<DatabaseEntry>& newEntry, const std::vector<std::string>& labels) {
    Init(newEntry, Masked(labels));
}

std::string ItemPrefab::Masked(const std::vector<std::string>& labels) const {
    // An empty list has no front element, so it must be handled before the line below.
    if (labels.empty()) return {};
    return mask.empty() ? labels.front() : Language::Fill(mask, labels);
}

void ItemPrefab::Init(const Ref<DatabaseEntry>& newEntry, const std::string& label, std::optional<Color> textColor) {
    entry = newEntry;
    // Forgets the counts of the previous record. Otherwise a card reused for a plain text could
    // still offer to buy the old shortfall.
    needed = owned = 0;
    shownCount.reset();
    if (const Ref<PlayerItems>& items = PlayerItems::Current()) {
        // A card that followed the inventory before must stop, or the next change would replace
        // this label with "owned/needed".
        items->ItemsUpdatedEvent.Remove<&ItemPrefab::HandleItems>(this);
    }
    IconPrefab::Init(entry ? entry->Icon() : nullptr, label, textColor);
    SetActive(true);
    // No shortfall is known at this point. The overload with counts calls this again once it has
    // them.
    RefreshShowButton(false);
}

void ItemPrefab::Init(const Ref<DatabaseEntry>& newEntry, double newNeeded, double newOwned) {
    constexpr double LongestSum = 200;  // From this sum on, only the needed amount fits on the card.
    const std::string need = ToStringShortened(newNeeded);
    // Needing 5 and owning 2 gives "2/5". Needing 150 and owning 60 adds up to 210, so the card
    // shows just the needed amount, and only the colour tells whether there is enough. Owning
    // exactly the needed amount counts as enough.
    Init(newEntry, newNeeded + newOwned >= LongestSum ? need : ToStringShortened(newOwned) + "/" + need,
         newNeeded <= newOwned ? FontColorSettings::GoodColor() : FontColorSettings::BadColor());
    // The counts are stored after the inner Init because that call sets them to 0.
    shownCount = needed = newNeeded;
    owned = newOwned;
    RefreshShowButton(owned < needed);
    // Records other than items have no stock to follow.
    if (!EntryItem()) return;
    inInventory = PlayerItems::Current()->ItemCount(EntryID());
    PlayerItems::Current()->ItemsUpdatedEvent.Add<&ItemPrefab::HandleItems>(this);
}

void ItemPrefab::HandleItems(int id) {
    if (id != EntryID()) return;
    const bool wasActive = IsActive();
    // Passes a copy of the reference, because Init assigns to `entry` while it still reads its
    // argument. The call is virtual, so derived cards refresh their own parts too.
    Init(Ref(entry), needed, PlayerItems::Current()->ItemCount(id));
    // Init activates the card, so a card that was greyed out has to be put back into that state.
    SetActive(wasActive);
}

void ItemPrefab::ApplyDataContext(const Value& data) {
    if (auto* record = dynamic_cast<DatabaseEntry*>(data.Target())) {
        // A bare record brings no amount, so its card gets an empty label, while an Item below
        // shows its count.
        Init(Ref(record));
    } else if (auto* item = dynamic_cast<Item*>(data.Target())) {
        Init(Shared<Item>(item));
    } else {
        IconPrefab::ApplyDataContext(data);
    }
}

Ref<ItemData> ItemPrefab::EntryItem() const { return dynamic_cast<ItemData*>(entry.Get()); }

void ItemPrefab::PlayAnimation(const std::string& name) const {
    if (itemAnim) itemAnim->Play(name);
}

// Taps ----------------------------------------------------------------------------------------------------------------

void ItemPrefab::OnPointerClick(PointerEvent&) {
    if (!IsActive()) return;
    if (OnTapCustom) {
        OnTapCustom.Raise(*this);
    } else {
        ShowHint();
    }
}

void ItemPrefab::ShowHint() {
    if (!showHint || !entry) return;
    HintData hint{.title = entry->Name()};
    if (const Ref<ItemData> item = EntryItem()) {
        if (item->Settings().IsCurrency) return;
        const ExItemDescription::Text info = ExItemDescription::GetDecription(*item, ItemDescription::Type::info);
        hint.targetItem = item;
        hint.description = info.text;
        hint.icon = info.icon;
        hint.flags = {HintFlags::CleanDescription};
        // The order matters: AddShowButton adds its button and also reports whether it could. A
        // unique item or a restricted UI therefore rules out the purchase as well.
        if (AddShowButton(hint, item) && isPurchasable && needed > owned) OfferPurchase(hint, item);
    } else if (const auto* kind = dynamic_cast<EntityData*>(entry.Get())) {
        // Replaces the whole hint, including the title set above.
        hint = UIItemHint::Explain(*kind);
    } else {
        hint.description = ExLocalization::LocalizeIfAny(entry->Name() + "_info");
        hint.flags = {HintFlags::CleanDescription};
    }
    GUIController::ShowHint(&GetObject(), hint);
}

void ItemPrefab::HideHint() { GUIController::CloseHint(); }

bool ItemPrefab::AddShowButton(HintData& hint, const Ref<ItemData>& item) {
    if (item->Settings().IsUnique || GameCamera::IsRestricted(Restrictions::UI)) return false;
    hint.buttons.push_back({.text = Language::Get("show"),
                            .action = Action<>(item.Get(), [item] { ExItems::ShowProducerDefault(item); })});
    return true;
}

void ItemPrefab::OfferPurchase(HintData& hint, const Ref<ItemData>& item) {
    // The amount and the price are fixed when the hint is built: with "2/5" it sells 3 items. The
    // action captures both, so a later Init of the card doesn't change what an open hint sells.
    const auto lacking = MakeShared<Item>(item, needed - owned);
    hint.purchasePrice = {MakeShared<Item>(Item::Gem(), GamePricing::ItemPrice(*lacking))};
    hint.purchaseAction = Action<>(this, [this, lacking, price = hint.purchasePrice] {
        const auto receive = [this, lacking] {
            PlayerItems::Current()->AddItem(*lacking, &GetObject(), ProcessMethod::NoCheck);
        };
        Payment::Pay(price, Action<>(this, receive), {}, {}, &GetObject());
    });
}

void ItemPrefab::RefreshShowButton(bool isLacking) const {
    // Hidden on an empty card and shown for a record that isn't an item. An item needs a shortfall
    // or `showFulfilled`, so one with a plain count normally hides it.
    if (instantShowButton)
        instantShowButton->GetObject().SetActive(entry && (!EntryItem() || isLacking || showFulfilled));
}

void ItemPrefab::ShowWhereToGet() { ExItems::ShowProducerDefault(entry); }

}  // namespace Tolvar::SDK
