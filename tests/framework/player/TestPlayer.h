#pragma once

#include "core/runtime/InBackground.h"
#include "core/TestCore.h"
#include "engine/device/DeviceStandIn.h"
#include "engine/types/Fields.h"
#include "engine/types/NoMistakes.h"
#include "player/profile/Player.h"
#include "player/profile/PlayerData.h"
#include "player/Types.h"

namespace Tolvar::SDK {

/// A profile store that keeps the profile in memory.
class StoreInMemory final : public PlayerProfile {
public:
    static void Describe(TypeBuilder<StoreInMemory>& type) { type.Name("StoreInMemory").Base<PlayerProfile>(); }

    static inline ProfileDictionary stored;
    static inline std::vector<ProfileDictionary> backups;  // the oldest first
    static inline std::string damageKeptAside;
    static inline std::shared_future<bool> isWritten;  // the result of all saves
    static inline bool isWhole;

    Routine<ProfileDictionary> Load() override { co_return stored; }
    Routine<ProfileDictionary> LoadBackup() override {
        if (backups.empty()) co_return ProfileDictionary();
        const ProfileDictionary newest = backups.back();
        backups.pop_back();
        co_return newest;
    }
    bool IsWhole() const override { return isWhole; }
    std::shared_future<bool> Save(const ProfileDictionary& profile) override {
        stored = profile;
        return isWritten;
    }
    void Delete() override { stored.clear(); }
    void KeepAside(const ProfileDictionary&, std::string_view damage) override { damageKeptAside = damage; }
};

/// A fake device. As the first base class, it is created before the rest of the fixture and destroyed after it.
struct TestDevice {
    DeviceStandIn device{{.version = "1.5"}};
};

/// A fixture with a player who has loaded a profile, by default a new one.
class TestPlayer : public TestDevice, public TestCore {
public:
    /// `registerOthers` registers profile components from other libraries: `TestPlayer({}, RegisterItemTypes)`.
    explicit TestPlayer(ProfileDictionary profile = {}, void (*registerOthers)() = nullptr) {
        RegisterPlayerTypes();
        if (registerOthers != nullptr) registerOthers();
        Type::Register<StoreInMemory>();
        StoreInMemory::stored.clear();
        StoreInMemory::isWritten = ReadyFuture(true);
        StoreInMemory::isWhole = true;
        Hooks::RunBeforeFirstScene();
        Hooks::RunAfterFirstScene();

        SceneObject& object = SceneObject::Create("player");
        object.SetActive(false);
        // Profile components load in the order of their folders, which is that of content/player/player.json.
        for (const char* folder :
             {"Effects", "Items", "Tasks", "Triggers", "Life Time Value", "Quests", "Custom Data", "Entities"}) {
            SceneObject::Create(folder, &object);
        }
        NoMistakes context;
        // The population is optional, but the game's template has it.
        if (const Type* kind = Type::Find("Population")) SceneObject::Create("Population", &object).Add(*kind);
        ReadFields(object.Add<Player>(), {{"profileLoaderDefault", "StoreInMemory"}}, context);
        object.SetActive(true);
        Load(std::move(profile));
    }

    Player& Get() const { return *Player::Current(); }

    /// Loads another profile and waits for the load to finish.
    void Load(ProfileDictionary profile) { Finish(Get().LoadProfile(std::move(profile))); }
    /// Saves and reloads the profile, as a scene change does.
    void Reload() { Finish(Get().Load()); }
    /// Saves the profile and returns it.
    const ProfileDictionary& Save() {
        Get().Save();
        return StoreInMemory::stored;
    }
    void Finish(const RoutineRef<>& routine) {
        while (routine.IsRunning()) Step();
        EXPECT_EQ(Get().LastLoadError(), "");
    }
};

}  // namespace Tolvar::SDK
