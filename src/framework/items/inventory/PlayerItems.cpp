/*
 * Keeps a player's items in one or more storages, chosen by item id through a binding table, and
 * counts external storages together with them. InitCacheForced builds the tables indexed by id, on
 * which the other methods rely. Adding tries the external storages first and then the bound one,
 * while removing drains the bound one first. Both then pass a signed change to OnItemsUpdate,
 * which raises the events and either displays the change or queues it on the open effect stack.
 */
#include "items/inventory/PlayerItems.h"

#include <algorithm>

#include "core/extensions/ExList.h"
#include "engine/drawing/Sprite.h"
#include "engine/log/Log.h"
#include "engine/scene/SceneObject.h"
#include "items/inventory/ExternalStorageManager.h"
#include "items/records/ItemDatabase.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

// These events are shared by the inventories of all players, so a listener that cares whose items
// changed reads the player from ItemChange. OnAddOrRemoveItems carries just the id and the amount.
StaticEvent<const ItemChange&> PlayerItems::OnGlobalItemsUpdate;
StaticEvent<const ItemChange&> PlayerItems::ItemsUpdatedEventGlobal;
StaticEvent<const ItemChange&> PlayerItems::ItemUpdatedEventEndGlobal;
StaticEvent<int, double> PlayerItems::OnAddOrRemoveItems;

void PlayerItems::Describe(TypeBuilder<PlayerItems>& type) {
    type.Name("Tolvar.SDK.Items.PlayerItems")
        .Base<PlayerStored<PlayerItems>>()
        .Field("itemsDefault", &PlayerItems::itemsDefault)
        .Field("storages", &PlayerItems::storages);
}

void PlayerItems::OnCreate() {
    if (shownItems.empty()) InitCacheForced();
}

void PlayerItems::InitCacheForced() {
    const Ref<ItemDatabase> database = ItemDatabase::Instance();
    if (!database) return;
    if (storages.empty()) storages.push_back(MakeShared<Storage>());
    // Ids serve as indexes, so the tables need one entry more than the highest id: a MaxID of 40
    // gives 41 entries, 0 to 40. Each id starts out bound to the first storage.
    shownItems.assign(static_cast<size_t>(database->MaxID()) + 1, false);
    storageBindings.assign(shownItems.size(), storages.front().Get());
    for (const Shared<Storage>& storage : storages) {
        storage->owner = this;
        storage->filteredItems.clear();
    }
    for (const Ref<ItemData>& data : database->Entries()) {
        // The first storage in list order whose filters match gets the item, so the order of the
        // storages decides between overlapping filters. Without a match, the binding to the first
        // storage stands.
        const auto storage = std::ranges::find_if(
            storages, [&](const Shared<Storage>& one) { return CheckFilter(one->filters, *data, Match::Any); });
        if (storage != storages.end()) storageBindings[data->ID()] = storage->Get();
        storageBindings[data->ID()]->filteredItems.insert(data->ID());
    }
    // Removing before adding keeps a single subscription when this method runs again; otherwise an
    // external change could be reported twice. The bound 1 or -1 becomes the sign in
    // HandleExternal.
    ExternalStorageManager::OnElementAdded.Remove<&PlayerItems::HandleExternal>(this, 1);
    ExternalStorageManager::OnElementAdded.Add<&PlayerItems::HandleExternal>(this, 1);
    ExternalStorageManager::OnElementRemoved.Remove<&PlayerItems::HandleExternal>(this, -1);
    ExternalStorageManager::OnElementRemoved.Add<&PlayerItems::HandleExternal>(this, -1);
}

// Item requesters -----------------------------------------------------------------------------------------------------

void PlayerItems::OnStart() {
    requesters = GetPlayer()->GetObject().FindAllBelow<IItemRequester>(Search::All);
    for (const Ref<IItemRequester>& requester : requesters) {
        requester->OnRequestsChanged().Add<&PlayerItems::SumUpRequests>(this);
    }
    requestCount.assign(shownItems.size(), 0);
    Player::OnBeforeLoad.Add<&PlayerItems::ForgetRequests>(this);
}

void PlayerItems::SumUpRequests() {
    // Rebuilds the totals from zero, so lowered requests are covered too: requests of 3 and 2 for
    // an id give 5, and after the first drops to 1 they give 3.
    ForgetRequests();
    for (const Ref<IItemRequester>& requester : requesters) {
        if (!requester) continue;
        for (int id = 0; id < std::ssize(requestCount); ++id) requestCount[id] += requester->GetItemRequested(id);
    }
}

double PlayerItems::GetItemRequested(int id) const { return ExList::Get(requestCount, id); }

// Reading -------------------------------------------------------------------------------------------------------------

double PlayerItems::ItemCountInStorage(int id) const {
    const Shared<Item> item = GetItemInStorage(id);
    return item ? item->Count() : 0;
}

double PlayerItems::ItemCount(int id) const {
    return ExternalStorageManager::GetCountItemInStorages(id) + ItemCountInStorage(id);
}

double PlayerItems::ItemCount(std::string_view name) const {
    const Ref<ItemData> data = ItemDatabase::Instance()->Get(name);
    return data ? ItemCount(data->ID()) : 0;
}

Shared<Item> PlayerItems::GetItem(int id) const {
    const double count = ItemCount(id);
    return count > 0 ? MakeShared<Item>(id, count) : nullptr;
}

Shared<Item> PlayerItems::GetItem(std::string_view name) const {
    const Ref<ItemData> data = ItemDatabase::Instance()->Get(name);
    return data ? GetItem(data->ID()) : nullptr;
}

Shared<Item> PlayerItems::GetItemForced(int id) {
    GetStorage(id).GetItemForced(id);
    return MakeShared<Item>(id, ItemCount(id));
}

ItemList PlayerItems::GetItems(const std::function<bool(const Item&)>& match) const {
    ItemList found;
    const auto add = [&](const Shared<Item>& item) {
        if (match(*item)) found.push_back(item);
    };
    // External items come first, then the storages from last to first, each read backwards.
    // Nothing is merged, so an id held both externally and in a storage can appear twice.
    std::ranges::for_each(ExternalStorageManager::GetItems(), add);
    for (auto storage = storages.rbegin(); storage != storages.rend(); ++storage) {
        const ItemList& items = (*storage)->GetItems();
        std::for_each(items.rbegin(), items.rend(), add);
    }
    return found;
}

Storage& PlayerItems::GetStorage(int itemId) const {
    return ExList::IsInRange(storageBindings, itemId) ? *storageBindings[itemId] : *storages.at(0);
}

Storage& PlayerItems::GetStorage(std::string_view tag) const {
    const auto found = std::ranges::find(storages, tag, [](const auto& storage) { return storage->StorageName(); });
    // An empty tag selects the first storage, even if a later one has an empty name.
    return found != storages.end() && !tag.empty() ? **found : *storages.at(0);
}

// Checking ------------------------------------------------------------------------------------------------------------

bool PlayerItems::CanRemoveItems(const ItemList& list) const {
    return std::ranges::all_of(list, [&](const Shared<Item>& item) { return CanRemoveItem(*item); });
}

ItemList PlayerItems::NotEnought(const ItemList& list) const {
    ItemList missing;
    for (const Shared<Item>& item : list) {
        // Each entry is compared with the full inventory: with 3 held, two entries of 4 give two
        // shortages of 1.
        if (const double count = NotEnought(*item); count > 0) missing.push_back(MakeShared<Item>(item->ID(), count));
    }
    return missing;
}

bool PlayerItems::CanAddItem(int id, double count, ProcessMethod method) {
    return ExternalStorageManager::CanAdd(Item(id, count)) || GetStorageTight(id, count, method) == nullptr;
}

bool PlayerItems::CanAddItems(const ItemList& list, ProcessMethod method) {
    return std::ranges::all_of(list, [&](const auto& item) { return CanAddItem(item->ID(), item->Count(), method); });
}

Storage* PlayerItems::GetStorageTight(int id, double count, ProcessMethod method) {
    Storage& storage = GetStorage(id);
    return storage.CanAdd(id, count, method) ? nullptr : &storage;
}

Storage* PlayerItems::GetStorageTight(const ItemList& list, ProcessMethod method) {
    if (method == ProcessMethod::NoCheck) return nullptr;
    std::unordered_map<const Storage*, double> needs;
    for (const Shared<Item>& item : list) {
        const Ref<ItemData>& data = item->Data();
        if (!data || data->Weight == ItemData::WeightMode::Weightless) continue;
        // Under Reject the whole units are summed, so 2.7 and 3 add 5 to their storage; with 16 of
        // 20 used, 21 exceeds the size and that storage is returned. The other methods reaching
        // this line count 1 for an entry, whatever its amount.
        needs[&GetStorage(data->ID())] += method == ProcessMethod::Reject ? std::trunc(item->Count()) : 1;
    }
    for (const Shared<Storage>& storage : storages) {
        const double need = needs[storage.Get()];
        if (need > 0 && !storage->Unlimited() && storage->CurrentAmount() + need > storage->Size()) {
            return storage.Get();
        }
    }
    return nullptr;
}

void PlayerItems::StorageRequestUpgrade(const ItemList& items) {
    if (Storage* storage = GetStorageTight(items, ProcessMethod::Reject)) storage->RequestUpgrade();
}

// Changing ------------------------------------------------------------------------------------------------------------

bool PlayerItems::AddItem(int id, double count, SceneObject* object, ProcessMethod method, DisplayType display) {
    if (!ExList::IsInRange(shownItems, id)) {
        Log::Error("Item with ID {} is out of bounds", id);
        return true;
    }
    const Ref<SceneObject> place = object;
    // The bound storage is tried only if the external ones refuse, so an addition doesn't land in
    // both. On failure no event is raised here and the id isn't marked as shown.
    if (!ExternalStorageManager::Add(Item(id, count)) && !GetStorage(id).Add(id, count, method)) return false;
    // Must be read before the flag is set on the next line, or it would be false for a new item
    // too.
    const bool isFirst = !shownItems[id];
    shownItems[id] = true;
    OnItemsUpdate(id, count, place, display, isFirst);
    OnAddOrRemoveItems.Raise(id, count);
    return true;
}

bool PlayerItems::AddItems(const ItemList& list, SceneObject* object, ProcessMethod method, DisplayType display) {
    const ItemList items = BoostItems(list, 0, true);  // copied, because listeners may modify the originals
    if (!CanAddItems(items, method) || (method == ProcessMethod::Reject && !HaveRoomForAll(items))) return false;
    const Ref<SceneObject> place = object;
    for (const Shared<Item>& item : items) {
        if (item->Count() > 0) AddItem(*item, place.Get(), method, display);
    }
    return true;
}

// Checks the items together, because they may fit individually but not in total.
bool PlayerItems::HaveRoomForAll(const ItemList& list) const {
    // Entries with the same id are merged first, because WeightAdd depends on the count already
    // stored and must see the whole addition at once. Items that an external storage can take need
    // no room here.
    ItemList sums;
    for (const Shared<Item>& item : list) {
        if (item->Count() > 0 && !ExternalStorageManager::CanAdd(*item)) AddItemsToListWithoutDuplicates(*item, sums);
    }
    std::unordered_map<const Storage*, double> needs;
    for (const Shared<Item>& item : sums) {
        needs[&GetStorage(item->ID())] +=
            ItemData::WeightAdd(item->Data(), ItemCountInStorage(item->ID()), item->Count());
    }
    return std::ranges::all_of(needs, [](const auto& need) {
        const auto& [storage, amount] = need;
        return amount <= 0 || storage->Unlimited() || storage->CurrentAmount() + amount <= storage->MaxCapacity();
    });
}

bool PlayerItems::RemoveItem(int id, double count, SceneObject* object, DisplayType display) {
    if (!CanRemoveItem(id, count)) return false;
    const Ref<SceneObject> place = object;
    // Items stored here go first and external ones cover the rest: to remove 5 with 3 stored here,
    // the external part is 2. With 8 stored here the remainder is -3, and both external steps are
    // skipped.
    const double own = std::max(ItemCountInStorage(id), 0.0);
    const Item external(id, count - own);
    // Checked before anything is taken from the bound storage, so that a refusal here leaves it
    // untouched.
    if (external.Count() > 0 && !ExternalStorageManager::CanRemove(external)) return false;
    if (own > 0 && !GetStorage(id).Remove(id, std::min(count, own))) return false;
    if (external.Count() > 0 && !ExternalStorageManager::Remove(external)) return false;
    OnItemsUpdate(id, -count, place, display, false);
    OnAddOrRemoveItems.Raise(id, -count);
    return true;
}

bool PlayerItems::RemoveItems(const ItemList& list, SceneObject* object, DisplayType display) {
    if (!CanRemoveItems(list)) return false;
    const Ref<SceneObject> place = object;
    // Loops over a copy, so a listener to the removal events can change the caller's list without
    // invalidating the loop.
    for (const Shared<Item>& item : ItemList(list)) RemoveItem(*item, place.Get(), display);
    return true;
}

void PlayerItems::RedistributeItems() {
    // Gathers everything and empties all storages before adding anything back; otherwise an item
    // moved to a later storage would be collected a second time. The items go straight to the
    // storages, bypassing AddItem and its events.
    ItemList all;
    for (const Shared<Storage>& storage : storages) {
        all.insert(all.end(), storage->items.begin(), storage->items.end());
        storage->Clear();
    }
    for (const Shared<Item>& item : all) {
        GetStorage(item->ID()).Add(item->ID(), item->Count(), ProcessMethod::NoCheck);
    }
}

void PlayerItems::OnItemsUpdate(int id, double count, Ref<SceneObject> object, DisplayType display, bool isFirst) {
    if (!Player::Current() || !Player::Current()->IsLoaded()) return;
    // Listeners to the override event may rewrite this change, so the display step below reads its
    // fields, while ItemsUpdatedEvent gets the original values.
    ItemChange change{*GetPlayer(), id, count, object, display, isFirst};
    OnGlobalItemsUpdate.Raise(change);
    ItemsUpdatedEventGlobal.Raise(change);
    ItemsUpdatedEvent.Raise(id, count);
    ItemUpdatedEventOverride.Raise(change);
    if (tempStack.empty()) {
        EffectPlay(change.id, change.count, change.object.Get(), change.display, change.isFirst);
    } else {
        tempStack.back()->push_back({change.id, change.count, change.object, change.display, change.isFirst});
    }
}

}  // namespace Tolvar::SDK
