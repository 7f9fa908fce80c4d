#pragma once

#include "core/TestCore.h"
#include "engine/device/DeviceStandIn.h"
#include "engine/types/Fields.h"
#include "player/profile/Player.h"
#include "player/profile/PlayerData.h"
#include "player/Types.h"

namespace Tolvar::SDK {

/// Keeps the profile in a variable.
class StoreInMemory final : public PlayerProfile {
public:
    static void Describe(TypeBuilder<StoreInMemory>& type) { type.Name("StoreInMemory").Base<PlayerProfile>(); }

    static inline ProfileDictionary stored;

    Routine<ProfileDictionary> Load() override { co_return stored; }
    void Save(const ProfileDictionary& profile) override { stored = profile; }
    void Delete() override { stored.clear(); }
};

/// Is there before the rest of the game and goes after it.
struct TestDevice {
    DeviceStandIn device{{.version = "1.5"}};
};

/// A game with a player who has loaded a profile: a new one, unless the test gives another.
class TestPlayer : public TestDevice, public TestCore {
public:
    /// Parts of the profile from other folders need their types registered first: `TestPlayer({}, RegisterItemTypes)`.
    explicit TestPlayer(ProfileDictionary profile = {}, void (*registerOthers)() = nullptr) {
        RegisterPlayerTypes();
        if (registerOthers != nullptr) registerOthers();
        Type::Register<StoreInMemory>();
        StoreInMemory::stored.clear();
        Hooks::RunBeforeFirstScene();
        Hooks::RunAfterFirstScene();

        SceneObject& object = SceneObject::Create("player");
        object.SetActive(false);
        struct NoMistakes final : FieldContext {
            void Report(const std::string& path, std::string_view expected) override {
                ADD_FAILURE() << path << ": expected " << expected;
            }
        } context;
        ReadFields(object.Add<Player>(), {{"profileLoaderDefault", "StoreInMemory"}}, context);
        object.SetActive(true);
        Load(std::move(profile));
    }

    Player& Get() const { return *Player::Current(); }

    /// Plays another profile from here on.
    void Load(ProfileDictionary profile) { Finish(Get().LoadProfile(std::move(profile))); }
    /// Saves and reads it again, as a change of scene does.
    void Reload() { Finish(Get().Load()); }
    /// The profile as it was saved now.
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
