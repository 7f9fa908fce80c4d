#pragma once

#include <string>
#include <vector>

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Engine {
class Template;
}

namespace Tolvar::SDK {

class EntityData;

/// The registry of the characters that windows can show. Look-ups return null if nothing matches.
class CharacterPrefabs final : public Component {
public:
    static void Describe(TypeBuilder<CharacterPrefabs>& type);

    struct Character {
        static void Describe(TypeBuilder<Character>& type);

        std::string Name;  // The name by which content refers to the character.
        Ref<EntityData> Entity;
        Ref<Template> StaticPrefab, Prefab;  // The still and the animated figure.
    };

    /// A window's choice of a character and of the way to show it.
    struct DisplayCharacter {
        static void Describe(TypeBuilder<DisplayCharacter>& type);

        /// Returns the chosen template of the last character with this record.
        Ref<Template> GetPrefab() const;

        Ref<EntityData> Entity = {};
        bool IsStaticPrefab = false;
        std::string Animation = "Static";
    };

    std::vector<Character> Prefabs;

    /// Returns the registry that was enabled last, or else the first one in the loaded scenes.
    static Ref<CharacterPrefabs> Instance();

    std::vector<std::string> GetNames() const;
    /// Returns "Default", followed by all names.
    std::vector<std::string> GetNamesWithNull() const;
    /// Returns the animated template of the last character with this name.
    Ref<Template> GetByName(std::string_view name) const;

    // These return the first match.

    const Character* GetCharacter(std::string_view name) const;
    const Character* GetCharacter(int entityId) const;
    const Character* GetCharacter(const EntityData& entity) const;
    const Character* GetCharacter(const Template& prefab) const;
    Ref<EntityData> GetFromPrefab(const Template& prefab) const;

    void OnEnable() override { instance = this; }

private:
    static constinit Ref<CharacterPrefabs> instance;
};

}  // namespace Tolvar::SDK
