#pragma once

#include <optional>

#include "core/data/ISerializable.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

class Player;

/// Base of the components that make up a profile. Each is in its own folder below the Player, which loads, saves and
/// enables it. Derive from PlayerStored rather than from this class.
class PlayerStoredBase : public Component, public ISerializable<> {
public:
    static void Describe(TypeBuilder<PlayerStoredBase>& type);

    /// A class with this constant is created only if the player's template has its folder. All others are always
    /// created.
    static constexpr const char* Optional = "PlayerStoredOptional";

    /// How a component is stored: in one global section, or in a global section plus one per scene.
    enum class SerializationSystem { LegacySingleScene, MultiScene };

    /// Returns the key of the component's sections in the profile.
    virtual std::string_view GetNameShort() const = 0;
    /// Returns the name of the component's folder.
    virtual std::string_view GetNameFull() const = 0;

    virtual void OnActivated() {}
    virtual void OnDeactivated() {}
    /// Returns whether the component stays enabled and is still saved while the player visits another town.
    virtual bool IsMultiplayer() const { return false; }
    virtual bool CanSave() const;
    /// Clears the loaded state before another profile is loaded or the game ends.
    virtual void Unload() {}
    virtual SerializationSystem GetSerializationSystem() const { return SerializationSystem::LegacySingleScene; }

    // All components get their "Before" call before any is deserialized. Sections may be null.

    virtual Shared<JsonObject> SerializeScene() { return nullptr; }
    virtual void BeforeDeserializeScene(const Shared<JsonObject>&) {}
    virtual void DeserializeScene(const Shared<JsonObject>&) {}
    Shared<JsonObject> Serialize() const override { return nullptr; }
    virtual void BeforeDeserialize(const Shared<JsonObject>&) {}
    void Deserialize(const Shared<JsonObject>&) override {}

    /// Called instead of the methods above when the sections were saved with a different SerializationSystem.
    virtual void BeforeDeserializeCompatibility(const Shared<JsonObject>& data, const Shared<JsonObject>& sceneData,
                                                bool isMainScene, SerializationSystem previous);
    virtual void DeserializeCompatibility(const Shared<JsonObject>& data, const Shared<JsonObject>& sceneData,
                                          bool isMainScene, SerializationSystem previous);

    /// Validates the designer data and logs errors. Returns true if it found any.
    virtual bool LaunchPadTest();

    const Ref<Player>& GetPlayer() const { return player; }
    bool IsActivated() const { return isActivated; }

protected:
    static const Ref<Player>& CurrentPlayer();
    static const Ref<Player>& ActivePlayer();
    /// Returns `owner`'s component of exactly this class, or null if there is no such component or no owner.
    static Ref<PlayerStoredBase> Get(const Ref<Player>& owner, const Type& type);

private:
    friend class Player;

    Ref<Player> player;
    bool isActivated = false;
    /// Set if the stored sections couldn't be read. They stay in the profile as they are, with their system and
    /// version.
    std::optional<SerializationSystem> unreadSystem;
};

/// A profile component with static accessors, such as `PlayerItems::Current()`.
///
/// T must define the constants `NameShort` and `NameFull` and register with `.Base<PlayerStored<T>>()`.
template<class T>
class PlayerStored : public PlayerStoredBase {
public:
    static void Describe(TypeBuilder<PlayerStored>& type) {
        type.template Base<PlayerStoredBase>().Constant("NameFull", std::string(T::NameFull));
    }

    std::string_view GetNameShort() const override { return T::NameShort; }
    std::string_view GetNameFull() const override { return T::NameFull; }

    /// Returns the local player's component, or null if there is no player yet.
    static const Ref<T>& Current() {
        if (!current) current = Get(CurrentPlayer());
        return current;
    }
    /// Returns the component of the player whose town is shown, which differs from Current during a visit.
    static const Ref<T>& Active() {
        if (!active || lastCheckedActive != ActivePlayer()) {
            lastCheckedActive = ActivePlayer();
            active = Get(lastCheckedActive);
        }
        return active;
    }
    static Ref<T> Get(const Ref<Player>& owner) {
        return static_cast<T*>(PlayerStoredBase::Get(owner, Type::Of<T>()).Get());
    }

protected:
    PlayerStored() = default;

private:
    static inline constinit Ref<T> current, active;
    static inline constinit Ref<Player> lastCheckedActive;
};

}  // namespace Tolvar::SDK
