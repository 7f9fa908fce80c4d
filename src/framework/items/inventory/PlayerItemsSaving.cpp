/*
 * Writes the inventory to JSON and restores it, adapting it to the storages that exist now.
 * Loading clears the storages, refills them from the save or from the default items, then adds the
 * items of vanished storages, and finally marks the shown ids and raises OnDeserialized. The keys
 * written by Serialize must match those read while loading. LaunchPadTest checks the configured
 * storages and default items.
 */
#include <set>

#include "core/data/JSONHelper.h"
#include "core/extensions/ExList.h"
#include "engine/log/Log.h"
#include "engine/scene/SceneObject.h"
#include "items/inventory/PlayerItems.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

StaticEvent<> PlayerItems::OnDeserialized;

Shared<JsonObject> PlayerItems::Serialize() const {
    const auto saved = MakeShared<JsonObject>();
    const auto shown = MakeShared<JsonArray>();
    for (int id = static_cast<int>(std::ssize(shownItems)) - 1; id >= 0; --id) {
        if (shownItems[id]) shown->push_back(id);
    }
    saved->Set("st", JSONHelper::Serialize(storages));
    saved->Set("s", shown);
    return saved;
}

void PlayerItems::ClearStorages() {
    for (const Shared<Storage>& storage : storages) storage->Clear();
}

void PlayerItems::BeforeDeserialize(const Shared<JsonObject>&) {
    ClearStorages();
    shownItems.assign(shownItems.size(), false);
}

void PlayerItems::Deserialize(const Shared<JsonObject>& saved) {
    ClearStorages();
    ItemList orphans;
    if (const auto storageList = JSONHelper::FindList(saved, "st")) {
        orphans = RestoreStorages(*storageList);
    } else {
        for (const Shared<Storage>& storage : storages) storage->SetStorageLevel(0);
        for (const ItemLight& item : itemsDefault) {
            if (item.data) GetStorage(item.ID()).Add(item.ID(), item.count, ProcessMethod::NoCheck);
        }
    }
    AddItems(orphans, nullptr, ProcessMethod::NoCheck, DisplayType::Hidden);
    // Must come after the items are restored, because without a saved list it derives the flags
    // from what the storages hold.
    RestoreShownItems(JSONHelper::FindList(saved, "s"));
    OnDeserialized.Raise();
}

// Puts each item into its current storage, regardless of where it was saved. Returns the items of storages that no
// longer exist; new storages inherit the level of those.
ItemList PlayerItems::RestoreStorages(const JsonArray& saved) {
    ItemList orphans;
    int orphanLevel = 0;
    std::set<std::string> names;
    for (const Value& stored : saved) {
        const Shared<JsonObject> entry = JSONHelper::GetRecord(stored);
        if (!entry) continue;
        const auto name = JSONHelper::Get<std::string>(entry, "n");
        const auto level = JSONHelper::GetRecord(entry, "lv");
        ItemList items = JSONHelper::Deserialize<Item>(entry, "i");
        // Drops items without data before they can reach a storage or the orphans.
        std::erase_if(items, [](const Shared<Item>& item) { return !item->Data(); });
        const auto storage = std::ranges::find(storages, name, [](const auto& one) { return one->StorageName(); });
        if (storage == storages.end()) {
            Log::Error("Storage with tag {} not found", name);
            // Keeps the highest level among the missing storages: levels 2 and 5 give 5. Storages
            // that the save doesn't name receive it below, or 0 if none are missing.
            orphanLevel = std::max(orphanLevel, JSONHelper::Get(level, "l", 0));
            orphans.insert(orphans.end(), items.begin(), items.end());
        } else if (names.insert(name).second) {
            // Reached only for the first entry with a given name; later entries with that name are
            // ignored along with their items.
            if (level) (*storage)->SetStorageLevel(JSONHelper::Get(level, "l", 0));
            for (const Shared<Item>& item : items) {
                GetStorage(item->ID()).Add(item->ID(), item->Count(), ProcessMethod::NoCheck);
            }
        }
    }
    for (const Shared<Storage>& storage : storages) {
        if (!names.contains(storage->StorageName())) storage->SetStorageLevel(orphanLevel);
    }
    return orphans;
}

void PlayerItems::RestoreShownItems(const Shared<JsonArray>& saved) {
    const auto show = [&](int id) {
        // Ids outside the current table are ignored, for example if the save comes from a larger
        // item database.
        if (ExList::IsInRange(shownItems, id)) shownItems[id] = true;
    };
    if (saved && !saved->empty()) {
        for (const int id : JSONHelper::FromJsonArray<int>(saved)) show(id);
        return;
    }
    // Without a saved list, or with an empty one, these three ids and all stored items count as
    // shown.
    for (const int id : {Item::ExperienceID(), Item::GemID(), Item::CoinID()}) show(id);
    for (const Shared<Storage>& storage : storages) {
        for (const Shared<Item>& item : storage->GetItems()) show(item->ID());
    }
}

bool PlayerItems::LaunchPadTest() {
    const bool haveStorages =
        std::ranges::any_of(storages, [](const auto& one) { return !one->StorageName().empty(); });
    // The result is true if a problem was found. Storages without a name don't count as present,
    // so having only those is reported too.
    bool isWrong = !haveStorages;
    for (const ItemLight& item : itemsDefault) {
        if (item.data) continue;
        Log::Error("Items. 1. Default items contains null");
        isWrong = true;
    }
    if (!haveStorages) Log::Error("Items. 2. No storages found");
    if (!isWrong) Log::Info("Items is Ok.");
    return isWrong;
}

}  // namespace Tolvar::SDK
