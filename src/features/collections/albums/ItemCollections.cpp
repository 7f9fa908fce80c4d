/*
 * Tracks how far the player is with one collection: which goal items have been seen, whether the
 * set is held in full and how often it was handed in. CheckItems sorts received goal items into
 * pending or known and raises the events, and FlushPendingItems later moves pending ones to known.
 * TryComplete exchanges the items for the rewards, counts the completion and passes it to the
 * manager.
 */
#include "collections/albums/ItemCollections.h"

#include <algorithm>

#include "collections/albums/EntityCollections.h"
#include "core/data/JSONHelper.h"
#include "items/inventory/PlayerItems.h"

namespace Tolvar::SDK {

namespace {

void AddPieceOnce(std::vector<Ref<ItemData>>& pieces, const Ref<ItemData>& piece) {
    if (piece && std::ranges::count(pieces, piece) == 0) pieces.push_back(piece);
}

}  // namespace

ItemCollections::ItemCollections(CollectionData& record, EntityCollections& owner) : data(&record), manager(&owner) {}

// isActive is tested on its own because an inactive collection reports progress 0, which would
// equal the size of an empty goal list.
bool ItemCollections::CanComplete() const { return isActive && CurrentProgress() == std::ssize(data->Requests()); }

int ItemCollections::CurrentProgress() const {
    const auto isHeld = [](const ItemLight& goal) {
        return PlayerItems::Current()->CanRemoveItem(goal.ID(), goal.count);
    };
    return isActive ? static_cast<int>(std::ranges::count_if(data->Requests(), isHeld)) : 0;
}

bool ItemCollections::TryComplete() {
    if (!manager || !CanComplete() || ReachedCompleteLimit()) return false;
    // Must come before the removal: the flush keeps only items that are still held, so pieces
    // taken away first would be dropped instead of becoming known.
    FlushPendingItems();
    PlayerItems& items = *PlayerItems::Current();
    if (data->RemoveItemsAtComplete()) {
        items.RemoveItems(ItemLight::AsItems(data->Requests()), nullptr, DisplayType::Hidden);
    }
    items.AddItems(ItemLight::AsItems(data->Rewards()), nullptr, ProcessMethod::NoCheck);
    // Counted before the manager is told, because its bonus check sums the completion counts.
    ++completedCount;
    manager->CollectionComplete(*this);
    return true;
}

void ItemCollections::DisableCollection() {
    if (std::exchange(isActive, false)) EntityCollections::OnCollectionDisabled.Raise(*this);
}

void ItemCollections::EnableCollection() {
    if (!std::exchange(isActive, true)) EntityCollections::OnCollectionEnabled.Raise(*this);
}

void ItemCollections::CheckItems(int id, double change) {
    if (std::ranges::count(data->Requests(), id, &ItemLight::ID) == 0) return;
    const Ref<ItemData> item = Item::Get(id);
    if (!item) return;
    if (change >= 0) {
        // After a first completion, or for an item already seen, the piece isn't news and skips
        // the pending list.
        const bool isKnown = completedCount > 0 || std::ranges::count(knownItems, item) > 0;
        AddPieceOnce(isKnown ? knownItems : pendingItems, item);
        if (CanComplete()) EntityCollections::OnCollectionCanCompleted.Raise(*this);
    }
    // The update holds references, one of them to the local `item`, so a listener mustn't keep it
    // after the call.
    EntityCollections::OnCollectionUpdated.Raise({*this, item, change > 0});
}

void ItemCollections::FlushPendingItems() {
    // The list is emptied up front. An item that was spent in the meantime is dropped, and can
    // become pending again when it is next received.
    for (const Ref<ItemData>& item : std::exchange(pendingItems, {})) {
        if (PlayerItems::Current()->ItemCount(item->ID()) > 0) AddPieceOnce(knownItems, item);
    }
}

void ItemCollections::CheckForAlreadyHavingKnownItems() {
    for (const ItemLight& goal : data->Requests()) {
        if (goal.data && PlayerItems::Current()->ItemCountInStorage(goal.ID()) > 0) AddPieceOnce(knownItems, goal.data);
    }
}

Shared<JsonObject> ItemCollections::Serialize() const {
    const auto known = MakeShared<JsonArray>();
    for (const Ref<ItemData>& item : knownItems) known->push_back(item->ID());
    const auto saved = MakeShared<JsonObject>();
    saved->Set("name", data->Name());
    saved->Set("cou", completedCount);
    saved->Set("en", isActive);
    saved->Set("knw", known);
    return saved;
}

void ItemCollections::Deserialize(const Shared<JsonObject>& saved) {
    completedCount = JSONHelper::GetCount(saved, "cou");
    isActive = JSONHelper::Get(saved, "en", false);
    knownItems.clear();
    for (const int id : JSONHelper::FromJsonArray<int>(JSONHelper::GetList(saved, "knw"))) {
        AddPieceOnce(knownItems, Item::Get(id));
    }
    // Pending items aren't saved; instead, goal items found in storage count as seen after a load.
    CheckForAlreadyHavingKnownItems();
}

}  // namespace Tolvar::SDK
