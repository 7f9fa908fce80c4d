/*
 * Old saves are adapted here in three ways. A start-up hook redirects older profiles to the main
 * scene, VCConvertID replaces entity ids inside the saved entity section, and LegacyMorpher turns
 * a flat item list into storages. The last one fills the live inventory first and then serializes
 * its storages back into the section, so inventory and section change together.
 */
#include "game/migrations/SaveConverters.h"

#include <set>

#include "core/data/JSONHelper.h"
#include "engine/log/Log.h"
#include "entities/registry/PlayerEntities.h"
#include "items/inventory/PlayerItems.h"
#include "items/records/ItemDatabase.h"
#include "player/scenes/PlayerSceneManager.h"

namespace Tolvar::SDK {

namespace {

// Returns the ids of the items that the player has seen, from the highest down.
Shared<JsonArray> KnownItems(const Shared<JsonObject>& section, const ItemList& held) {
    std::vector<int> ids = JSONHelper::FromJsonArray<int>(JSONHelper::GetList(section, "s"));
    // With no saved ids, the list is rebuilt from experience, gems, coins and whatever the player
    // holds.
    if (ids.empty()) {
        ids = {Item::ExperienceID(), Item::GemID(), Item::CoinID()};
        for (const Shared<Item>& item : held) ids.push_back(item->ID());
    }
    const auto known = MakeShared<JsonArray>();
    // The set drops duplicates and sorts downwards, and the range check drops ids beyond the
    // database. With a MaxID of 50, the ids 3, 70, 3, 12 become 12, 3.
    for (const int id : std::set<int, std::greater<>>(ids.begin(), ids.end())) {
        if (id >= 0 && id <= ItemDatabase::Instance()->MaxID()) known->push_back(id);
    }
    return known;
}

void ConvertToStorages(PlayerItems& inventory, const Shared<JsonObject>& section) {
    ItemList held = JSONHelper::Deserialize<Item>(section, "i");
    // Items without data go first, so they add nothing to the rebuilt list of known ids and enter
    // no storage.
    std::erase_if(held, [](const Shared<Item>& item) { return !item->Data(); });
    const Shared<JsonArray> known = KnownItems(section, held);
    if (const auto level = JSONHelper::TryGet<int>(section, "lv")) inventory.Storages().at(0)->SetStorageLevel(*level);
    // A section without the flat list keeps its content, but a level found in it has already been
    // applied to the first storage.
    if (section->Find("i") == nullptr) return;

    // Emptying the storages first keeps the saved items from being added to contents that are
    // already there.
    for (const Shared<Storage>& storage : inventory.Storages()) storage->Clear();
    for (const Shared<Item>& item : held) {
        inventory.GetStorage(item->ID()).Add(item->ID(), item->Count(), ProcessMethod::NoCheck);
    }
    section->Set("st", JSONHelper::Serialize(inventory.Storages()));
    section->Set("s", known);
}

}  // namespace

void StartOldProfilesAtHome() {
    PlayerSceneManager::OnBeforeLoad.Add(
        nullptr, [](std::string& sceneName, const PlayerSceneManager::PreloadedProfileData* profile) {
            GameVersion version;
            // Without a profile or a readable version, the scene name stays as it was.
            if (profile != nullptr && profile->GetVersion(version) && version < GameVersion::Current()) {
                sceneName = PlayerSceneManager::Instance()->Main();
            }
        });
}

void VCConvertID::Describe(TypeBuilder<VCConvertID>& type) { type.Base<Component>().Field("ids", &VCConvertID::ids); }

void VCConvertID::ConvertID::Describe(TypeBuilder<ConvertID>& type) {
    type.Field("From", &ConvertID::From).Field("To", &ConvertID::To);
}

void VCConvertID::ValidateID(const Player::SavedSections& saved) {
    if (dynamic_cast<PlayerEntities*>(&saved.component) == nullptr) return;
    const bool isPerScene = saved.systemInSave == PlayerStoredBase::SerializationSystem::MultiScene;
    const Shared<JsonObject> section = isPerScene ? saved.scene : saved.global;
    const auto removed = JSONHelper::GetList(section, "rem");
    const auto records = JSONHelper::GetList(section, "list");
    for (Value& id : *removed) Convert(id);
    // Removed entities are listed as bare ids, while a record keeps its id under "eId". Records
    // that aren't maps or lack that field are skipped.
    for (const Value& record : *records) {
        if (Value* id = record.Map() != nullptr ? record.Map()->Find("eId") : nullptr) Convert(*id);
    }
}

void VCConvertID::Convert(Value& id) const {
    const auto packed = [](uint16_t local) { return EntityID(local, {.isDefault = true}).GetValue(); };
    for (const ConvertID& pair : ids) {
        if (id.Whole() != packed(pair.From)) continue;
        id = packed(pair.To);
        // An id changes at most once per run. With the pairs 1 to 2 and 2 to 3, a saved 1 ends
        // this run as 2, but another run would make it 3.
        return;
    }
}

Shared<JsonObject> LegacyMorpher::Morpher(PlayerStoredBase& component, const Shared<JsonObject>& section) {
    auto* const inventory = dynamic_cast<PlayerItems*>(&component);
    if (!section || inventory == nullptr) return section;
    try {
        ConvertToStorages(*inventory, section);
    } catch (const std::exception& error) {
        // Without its storages, the section would be read as the inventory of a new player.
        Log::Error("[LegacyMorpher] Error into Legacy2SDK transform process.\n{}", error.what());
        throw;
    }
    return section;
}

}  // namespace Tolvar::SDK
