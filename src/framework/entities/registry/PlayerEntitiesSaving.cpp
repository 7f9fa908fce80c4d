/*
 * Writes the player's entities to JSON and rebuilds them from it, with one section for the current
 * scene and one for global entities. Each section is loaded in a fixed order: removed ids, default
 * entities, storage, reservation of the saved ids, saved records and finally `AfterDeserialize`.
 * Later steps rely on earlier ones, so the order matters. The scene is read before the global
 * section, because `Deserialize` ends by updating and showing what has been loaded.
 */
#include <algorithm>
#include <unordered_set>

#include "core/data/JSONHelper.h"
#include "engine/log/Log.h"
#include "entities/base/EntityData.h"
#include "entities/registry/PlayerEntities.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

namespace {

bool Contains(const std::vector<EntityID>& ids, EntityID id) { return std::ranges::find(ids, id) != ids.end(); }

Shared<JsonArray> ToNumbers(const std::vector<EntityID>& ids) {
    const auto numbers = MakeShared<JsonArray>();
    for (const EntityID id : ids) numbers->push_back(id.GetValue());
    return numbers;
}

/// Reads the distinct integers between 1 and `largest` from the list under `key`.
std::vector<int> ReadNumbers(const Shared<JsonObject>& section, const char* key, int largest) {
    std::vector<int> numbers;
    std::vector<bool> isTaken(static_cast<size_t>(largest) + 1);
    for (const Value& entry : *JSONHelper::GetList(section, key)) {
        const int64_t number = entry.Whole().value_or(-1);
        if (number < 1 || number > largest) {
            Log::Warning("Saved entities: {} in \"{}\" is out of range. Ignoring...", number, key);
            continue;
        }
        if (isTaken[static_cast<size_t>(number)]) {
            Log::Warning("ID {} is already in the list. Ignoring...", number);
            continue;
        }
        isTaken[static_cast<size_t>(number)] = true;
        numbers.push_back(static_cast<int>(number));
    }
    return numbers;
}

/// Returns the empty id if the record has no valid entity id.
EntityID ReadID(const Value& record) {
    const int64_t number = record.Map() != nullptr ? record.Map()->Get("eId").Whole().value_or(0) : 0;
    // The range is checked before the cast, which would wrap: 65537 would become 1 and claim
    // another entity's id. Here it becomes 0, the empty id.
    return EntityID(static_cast<uint16_t>(number > 0 && number <= UINT16_MAX ? number : 0));
}

}  // namespace

// Writing -------------------------------------------------------------------------------------------------------------

// Temporary entities aren't saved. Their ids count as free, or as removed if a designer placed them.
Shared<JsonArray> PlayerEntities::SerializeEntities(bool isGlobal, std::vector<EntityID>& removed,
                                                    std::vector<int>& freed) const {
    std::vector<Shared<EntityBase>> saved;
    // Loops over a copy, so that `BeforeSerialize` may add or remove entities without invalidating
    // the iteration.
    for (const Shared<EntityBase>& entity : std::vector(entities)) {
        const EntityID id = entity->GetEntityID();
        if (id.GetGlobal() != isGlobal) continue;
        if (!entity->IsTemporary()) {
            entity->BeforeSerialize();
            saved.push_back(entity);
        } else if (!id.GetDefault()) {
            freed.push_back(id.GetID());
        } else if (!Contains(removed, id)) {
            removed.push_back(id);
        }
    }
    const Shared<JsonArray> records = JSONHelper::Serialize(saved);
    // A default entity writes no record while it is as the designer placed it.
    std::erase_if(*records, [](const Value& record) { return record.IsNone(); });
    return records;
}

Shared<JsonObject> PlayerEntities::Serialize() const {
    const auto section = MakeShared<JsonObject>();
    if (!globals->Entities.empty()) {
        // A copy, because the ids of temporary entities belong in the save but not in the running
        // registry, where those entities still live. `SerializeEntities` appends to it, so "rem"
        // must be written afterwards.
        std::vector<EntityID> removed = removedGlobal;
        std::vector<int> freed;
        section->Set("list", SerializeEntities(true, removed, freed));
        section->Set("rem", ToNumbers(removed));
    }
    const auto stored = MakeShared<JsonArray>();
    for (const Ref<EntityData>& data : entitiesInStorage) stored->push_back(data->ID());
    section->Set("stlist", stored);
    section->Set("v", CurrentSaveVersion);
    return section;
}

Shared<JsonObject> PlayerEntities::SerializeScene() {
    const auto section = MakeShared<JsonObject>();
    std::vector<EntityID> removed = removedScene;
    // If 11 is free and a temporary entity has 12, "fid" lists both while `freeIDs` keeps only 11.
    std::vector<int> freed = freeIDs;
    section->Set("max", maxId);
    section->Set("list", SerializeEntities(false, removed, freed));
    section->Set("rem", ToNumbers(removed));
    section->Set("fid", JSONHelper::ToJsonArray(freed));
    section->Set("v", CurrentSaveVersion);
    return section;
}

// Reading -------------------------------------------------------------------------------------------------------------

void PlayerEntities::DeserializeScene(const Shared<JsonObject>& saved) {
    maxId = JSONHelper::Get(saved, "max", START_ID);
    // `MaxLocalID + 1` is valid and means that the last number has been given out. After a reset,
    // `ReserveIDs` raises the counter again from the records.
    if (maxId < START_ID || maxId > EntityID::MaxLocalID + 1) {
        Log::Warning("Saved entities: {} can't be the next number. Counting anew...", maxId);
        maxId = START_ID;
    }
    // Only numbers below `maxId` can have been given out. With "max" at 13, a listed 12 is kept
    // and 13 is dropped.
    freeIDs = ReadNumbers(saved, "fid", maxId - 1);
    DeserializeEntities(saved, false);
}

void PlayerEntities::Deserialize(const Shared<JsonObject>& saved) {
    DeserializeEntities(saved, true);
    ForceUpdate();
    ShowAll();
}

// A save with a single section describes the main scene, so `data` is read as that scene's
// section. Any other scene gets null and starts with its defaults, as do the global entities.
void PlayerEntities::DeserializeCompatibility(const Shared<JsonObject>& data, const Shared<JsonObject>& sceneData,
                                              bool isMainScene, SerializationSystem previous) {
    const bool wasOneSection = previous == SerializationSystem::LegacySingleScene;
    const Shared<JsonObject> ofMainScene = isMainScene ? data : nullptr;
    DeserializeScene(wasOneSection ? ofMainScene : sceneData);
    Deserialize(wasOneSection ? nullptr : data);
}

void PlayerEntities::DeserializeEntities(const Shared<JsonObject>& section, bool isGlobal) {
    std::vector<EntityID>& removed = isGlobal ? removedGlobal : removedScene;
    for (const int number : ReadNumbers(section, "rem", UINT16_MAX)) {
        removed.emplace_back(static_cast<uint16_t>(number));
    }
    CreateDefaults(isGlobal ? *globals : *Defaults(), removed, section != nullptr);
    for (const Value& number : *JSONHelper::GetList(section, "stlist")) {
        const Ref<EntityData> data = EntityDatabase::Instance()->Get(static_cast<int>(number.Whole().value_or(-1)));
        if (data) entitiesInStorage.push_back(data);
    }
    const auto records = JSONHelper::GetList(section, "list");
    // Must come before `CreateSaved`. Otherwise a record that needs a new id could get one that a
    // later record still claims.
    ReserveIDs(*records);
    CreateSaved(*records);
    FinishLoading();
}

void PlayerEntities::CreateDefaults(const EntitiesData& designed, std::vector<EntityID>& removed, bool wasPlayed) {
    const GameVersion version = GetPlayer()->VersionLoaded();
    for (const EntityDefaultCache& entry : designed.Entities) {
        if (Contains(removed, entry.id)) continue;
        // An entry newer than the save stays out of a game already played. It is also noted as
        // removed, because once the game is saved under a newer version, this comparison alone
        // would let the entity appear.
        if (wasPlayed && version < entry.OnlyFromVersion) {
            removed.push_back(entry.id);
            continue;
        }
        // If entry 7 has parent 4, it is created only when 4 is in `removed`. Until then the
        // parent hides it.
        const bool isHidden = entry.Parent != EntityID() && !Contains(removed, entry.Parent);
        if (isHidden) continue;
        // An unchanged default entity has no record, so the save can't tell where it stood. Saves
        // up to and including `LegacyPositionVersion` get the old position.
        const bool isElsewhere = entry.LegacyPositionVersion.IsDefined() && version <= entry.LegacyPositionVersion;
        Guard(this, [&] {
            EntityBase::Create(entry.Entity, isElsewhere ? entry.LegacyPosition : entry.Position,
                               {.id = entry.id, .controller = this});
        });
    }
}

// Ensures that new ids never collide with saved entities, even if the save lists their ids as free.
void PlayerEntities::ReserveIDs(const JsonArray& records) {
    for (const Value& record : records) {
        const EntityID id = ReadID(record);
        if (id == EntityID() || id.GetDefault()) continue;
        if (std::erase(freeIDs, id.GetID()) > 0) {
            const Ref<EntityData> kind =
                EntityDatabase::Instance()->Get(JSONHelper::Get(Shared(record.Map()), "sId", -1));
            Log::Warning("Fixing existing ID found in FreeIDs: {} for entity {}", id.GetID(),
                         kind ? kind->Name() : "null");
        }
        // With `maxId` at 10, a record with number 14 raises it to 15. A lower number leaves it
        // alone.
        maxId = std::max(maxId, id.GetID() + 1);
    }
}

void PlayerEntities::CreateSaved(const JsonArray& records) {
    // Holding the empty id from the start makes a record without a readable id count as a
    // duplicate, so it gets a new one.
    std::unordered_set<EntityID> isTaken{EntityID()};
    for (const Value& entry : records) {
        JSONHelper::ReadRecord(entry, [&](const Shared<JsonObject>& record) {
            if (!record) return;
            const EntityID id = ReadID(entry);
            if (!id.GetDefault() && JSONHelper::Get(record, "sId", -1) < 0) {
                throw std::invalid_argument("It names no kind of entity");
            }
            // Living entities are checked only for ids that no designer gave, since
            // `CreateDefaults` may already have created the entity of a default record. Of two
            // records with number 12, the first keeps it and the second gets another.
            const bool isNew =
                isTaken.insert(id).second && (id.GetDefault() || (!id.GetGlobal() && !GetEntityByID(id)));
            if (!isNew && !id.GetDefault()) {
                Log::Warning("Saved entities: {} is no number of its own. Getting another...", Json::Write(entry));
                record->Set("eId", 0);
            }
            // A second record for the same default id never reaches `Create`, because its id can't
            // be exchanged. It ends at the warning below.
            if ((isNew || !id.GetDefault()) && EntityBase::Create(record, *this)) return;
            Log::Warning("Saved entities: {} is none that the game knows. Ignoring...", Json::Write(entry));
        });
    }
}

// Visits each entity once, including those created during the loop.
void PlayerEntities::FinishLoading() {
    std::unordered_set<const EntityBase*> finished;
    // Stops after a pass that finds nothing new. With three entities, `before` goes from SIZE_MAX
    // to 0 to 3: the first pass visits three, the second none, and then 3 equals 3.
    for (size_t before = SIZE_MAX; std::exchange(before, finished.size()) != finished.size();) {
        for (const Shared<EntityBase>& entity : std::vector(entities)) {
            // The copy keeps entities alive that an earlier `AfterDeserialize` destroyed, so they
            // have to be skipped here.
            if (!finished.insert(entity.Get()).second || entity->IsDestroyed() || !entity->JSONData()) continue;
            Guard(this, [&] { entity->AfterDeserialize(entity->JSONData()); });
        }
    }
}

}  // namespace Tolvar::SDK
