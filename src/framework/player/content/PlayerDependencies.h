#pragma once

#include "player/content/DependencyResolver.h"
#include "player/profile/PlayerStored.h"
#include "player/profile/ProfileDictionary.h"

namespace Tolvar::SDK {

/// Records the content labels that a profile needs, and has them loaded before the profile is read. A label that is
/// added during play is loaded at the first profile load after the next save.
class PlayerDependencies final : public PlayerStored<PlayerDependencies> {
public:
    static constexpr const char* NameShort = "dpds";
    static constexpr const char* NameFull = "Dependencies";
    static void Describe(TypeBuilder<PlayerDependencies>& type);
    /// Start-up hook, before the first scene.
    static void SubscribeEvents();
    static void Reset() { knownProfiles.clear(); }

    using Labels = std::vector<std::string>;

    /// A scene's labels, stored in its SceneData under "dpds".
    struct DependencyData final : Counted {
        static void Describe(TypeBuilder<DependencyData>& type);

        Labels requiredForScene;
        Labels addedToProfile;  // also saved with every profile that is loaded in this scene
    };

    /// Returns the main scene's record, or an empty one.
    static Shared<DependencyData> SceneDependencies();
    /// Returns the labels of all profiles that are loaded or being loaded. It may hold duplicates.
    static Labels GetCurrentDependencies();
    /// Returns the labels of the main scene, followed by those that `profile` records for all scenes and for this one.
    /// A save is untrusted, so only those of its labels count that the catalogue lists. Throws if a section is damaged.
    static Labels GetDependencies(const ProfileDictionary& profile);

    // These return whether they changed anything.
    bool AddGlobalDependency(const std::string& label) { return AddLabel(requiredGlobal, label); }
    bool AddSceneDependency(const std::string& label) { return AddLabel(requiredScene, label); }
    bool RemoveGlobalDependency(const std::string& label) { return std::erase(requiredGlobal, label) > 0; }
    bool RemoveSceneDependency(const std::string& label) { return std::erase(requiredScene, label) > 0; }

    SerializationSystem GetSerializationSystem() const override { return SerializationSystem::MultiScene; }
    void Unload() override;
    Shared<JsonObject> Serialize() const override { return WriteLabels(requiredGlobal); }
    Shared<JsonObject> SerializeScene() override { return WriteLabels(requiredScene); }
    void Deserialize(const Shared<JsonObject>& saved) override;
    void DeserializeScene(const Shared<JsonObject>& saved) override { ReadLabels(saved, requiredScene); }

private:
    struct KnownProfile {
        Ref<Player> player;
        ProfileDictionary sections;  // only this component's
    };

    static RoutineRef<> GetTask(Player& player, const ProfileDictionary& profile);
    static void RememberProfile(Player& player);
    static void ForgetProfile(Player& player);
    static void SetKnownProfile(Player& player, const ProfileDictionary& profile);

    static bool AddLabel(Labels& labels, const std::string& label);
    static void ReadLabels(const Shared<JsonObject>& section, Labels& labels);
    static Shared<JsonObject> WriteLabels(const Labels& labels);

    static std::vector<KnownProfile> knownProfiles;

    Labels requiredGlobal, requiredScene;
};

/// Names the labels of the main scene and of the known profiles.
class PlayerDependenciesProvider final : public DependencyResolver::DependenciesProvider {
public:
    static void Describe(TypeBuilder<PlayerDependenciesProvider>& type);

    Delivery::Keys CollectKeys() const override { return PlayerDependencies::GetCurrentDependencies(); }
};

}  // namespace Tolvar::SDK
