/*
 * Looks up characters in the Prefabs list by name, entity, entity ID or template. Every search is
 * linear and goes through FirstCharacter; GetPrefab and GetByName hand it the reversed list, so
 * for duplicates they pick the last entry, while the GetCharacter overloads pick the first. The
 * shared instance is set by OnEnable or, failing that, searched for on demand.
 */
#include "units/appearance/CharacterPrefabs.h"

#include <algorithm>
#include <ranges>

#include "engine/assets/Template.h"
#include "engine/scene/Scene.h"
#include "entities/base/EntityData.h"

namespace Tolvar::SDK {

namespace {

using Character = CharacterPrefabs::Character;

// The result points into the caller's list itself, even through a reversed view, so it is valid
// only until Prefabs is changed.
const Character* FirstCharacter(const auto& characters, const auto& matches) {
    const auto found = std::ranges::find_if(characters, matches);
    return found != characters.end() ? &*found : nullptr;
}

}  // namespace

constinit Ref<CharacterPrefabs> CharacterPrefabs::instance;

void CharacterPrefabs::Character::Describe(TypeBuilder<Character>& type) {
    type.Field("Name", &Character::Name)
        .Field("Entity", &Character::Entity)
        .Field("StaticPrefab", &Character::StaticPrefab)
        .Field("Prefab", &Character::Prefab);
}

void CharacterPrefabs::DisplayCharacter::Describe(TypeBuilder<DisplayCharacter>& type) {
    type.Field("Entity", &DisplayCharacter::Entity)
        .Field("IsStaticPrefab", &DisplayCharacter::IsStaticPrefab)
        .Field("Animation", &DisplayCharacter::Animation);
}

void CharacterPrefabs::Describe(TypeBuilder<CharacterPrefabs>& type) {
    type.Name("Tolvar.SDK.CharacterPrefabs").Base<Component>().Field("Prefabs", &CharacterPrefabs::Prefabs);
}

Ref<CharacterPrefabs> CharacterPrefabs::Instance() {
    // If no registry is found, the instance stays null and the next call searches again.
    if (!instance) instance = Scenes::FindFirst<CharacterPrefabs>();
    return instance;
}

Ref<Template> CharacterPrefabs::DisplayCharacter::GetPrefab() const {
    // Calling Instance also fills the static instance, which the next line uses directly.
    if (!Entity || !Instance()) return nullptr;
    // If entries 0 and 2 have the same entity, the reversed search meets entry 2 first and returns
    // its template.
    const Character* last = FirstCharacter(instance->Prefabs | std::views::reverse,
                                           [&](const Character& character) { return character.Entity == Entity; });
    if (last == nullptr) return nullptr;
    return IsStaticPrefab ? last->StaticPrefab : last->Prefab;
}

std::vector<std::string> CharacterPrefabs::GetNames() const {
    std::vector<std::string> names;
    for (const Character& character : Prefabs) names.push_back(character.Name);
    return names;
}

std::vector<std::string> CharacterPrefabs::GetNamesWithNull() const {
    std::vector<std::string> names = GetNames();
    // Moves every name up by one: the name at index 3 belongs to Prefabs[2].
    names.insert(names.begin(), "Default");
    return names;
}

Ref<Template> CharacterPrefabs::GetByName(std::string_view name) const {
    const Character* last = FirstCharacter(Prefabs | std::views::reverse,
                                           [&](const Character& character) { return character.Name == name; });
    return last != nullptr ? last->Prefab : nullptr;
}

const Character* CharacterPrefabs::GetCharacter(std::string_view name) const {
    return FirstCharacter(Prefabs, [&](const Character& character) { return character.Name == name; });
}

const Character* CharacterPrefabs::GetCharacter(int entityId) const {
    // Entries without an entity are skipped, because they have no ID to compare.
    return FirstCharacter(
        Prefabs, [&](const Character& character) { return character.Entity && character.Entity->ID() == entityId; });
}

const Character* CharacterPrefabs::GetCharacter(const EntityData& entity) const { return GetCharacter(entity.ID()); }

const Character* CharacterPrefabs::GetCharacter(const Template& prefab) const {
    return FirstCharacter(Prefabs, [&](const Character& character) {
        // Either template identifies the character, so a still figure and an animated one lead to
        // the same entry.
        return character.Prefab == &prefab || character.StaticPrefab == &prefab;
    });
}

Ref<EntityData> CharacterPrefabs::GetFromPrefab(const Template& prefab) const {
    const Character* character = GetCharacter(prefab);
    // Null can mean that no character uses the template, or that the one found has no entity.
    return character != nullptr ? character->Entity : nullptr;
}

}  // namespace Tolvar::SDK
