/*
 * Holds the list of entities that a new game starts with and finds them by id. OnFilled does the
 * work after loading: it drops invalid entries, derives the full ids, builds the index that Find
 * uses, and links owned entries to their owners. It can run again on the same list, which is
 * needed when isGlobal changes, since the ids depend on it.
 */
#include "entities/registry/EntitiesData.h"

#include <fmt/format.h>

#include "engine/assets/Assets.h"
#include "entities/base/EntityData.h"

namespace Tolvar::SDK {

void EntityDefaultCache::Describe(TypeBuilder<EntityDefaultCache>& type) {
    type.Field("id", &EntityDefaultCache::ID)
        .Field("entity", &EntityDefaultCache::Entity)
        .Field("position", &EntityDefaultCache::Position)
        .Field("rotation", &EntityDefaultCache::Rotation)
        .Field("isFlipped", &EntityDefaultCache::IsFlipped)
        .Field("fields", &EntityDefaultCache::Fields)
        .Field("onlyFromVersion", &EntityDefaultCache::OnlyFromVersion)
        .Field("legacyPositionVersion", &EntityDefaultCache::LegacyPositionVersion)
        .Field("legacyPosition", &EntityDefaultCache::LegacyPosition)
        .Field("owns", &EntityDefaultCache::Owns);
}

void EntitiesData::Describe(TypeBuilder<EntitiesData>& type) {
    type.Name("Tolvar.SDK.EntitiesData").Field("entities", &EntitiesData::Entities);
}

const EntityDefaultCache* EntitiesData::Find(EntityID id) const {
    const auto found = places.find(id);
    return found != places.end() ? &Entities[found->second] : nullptr;
}

void EntitiesData::OnFilled() {
    places.clear();
    std::erase_if(Entities, [this](EntityDefaultCache& entry) {
        const bool isValid = entry.ID > 0 && entry.ID <= EntityID::MaxLocalID;
        if (isValid) entry.id = EntityID(entry.ID, {.isDefault = true, .isGlobal = isGlobal});
        // The count of entries kept so far is the position this one will have once the rejected
        // ones are gone. Numbers 5, 5, 7 give 5 position 0, reject the second 5 and give 7
        // position 1.
        if (isValid && places.emplace(entry.id, places.size()).second) return false;
        Assets::Report(
            fmt::format("entities of a new game: expected a number from 1 to {} that no other one has, not {}",
                        EntityID::MaxLocalID, entry.ID));
        return true;
    });
    // This needs the finished index, as an owner may come before or after what it owns.
    for (const EntityDefaultCache& entry : Entities) {
        for (const int owned : entry.Owns) {
            const auto hidden = places.find(EntityID(owned, {.isDefault = true, .isGlobal = isGlobal}));
            if (hidden != places.end()) Entities[hidden->second].Parent = entry.id;
        }
    }
}

}  // namespace Tolvar::SDK
