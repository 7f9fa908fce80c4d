#pragma once

#include "core/data/ISerializable.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

class Player;

/// A part of the player's profile: a component in a folder of its own below the Player, which loads, saves and switches
/// it. Derive from PlayerStored.
class PlayerStoredBase : public Component, public ISerializable<> {
public:
    static void Describe(TypeBuilder<PlayerStoredBase>& type);

    /// A class with this constant exists only where the player's template has its folder. All others every player has.
    static constexpr const char* Optional = "PlayerStoredOptional";

    /// How the sections of a component are kept: one for all, or one for all and one for each scene beside it.
    enum class SerializationSystem { LegacySingleScene, MultiScene };

    /// The key of its sections in the profile.
    virtual std::string_view GetNameShort() const = 0;
    /// The name of its folder.
    virtual std::string_view GetNameFull() const = 0;

    virtual void OnActivated() {}
    virtual void OnDeactivated() {}
    /// Whether it goes on, and goes on being saved, while the player visits somebody else.
    virtual bool IsMultiplayer() const { return false; }
    virtual bool CanSave() const;
    /// Forgets the profile: another one comes, or the game ends.
    virtual void Unload() {}
    virtual SerializationSystem GetSerializationSystem() const { return SerializationSystem::LegacySingleScene; }

    // All parts get their "before" calls ahead of the first real one. Sections may be missing.

    virtual Shared<JsonObject> SerializeScene() { return nullptr; }
    virtual void BeforeDeserializeScene(const Shared<JsonObject>&) {}
    virtual void DeserializeScene(const Shared<JsonObject>&) {}
    Shared<JsonObject> Serialize() const override { return nullptr; }
    virtual void BeforeDeserialize(const Shared<JsonObject>&) {}
    void Deserialize(const Shared<JsonObject>&) override {}

    /// In place of those above when the sections were saved by another system than today's.
    virtual void BeforeDeserializeCompatibility(const Shared<JsonObject>& data, const Shared<JsonObject>& sceneData,
                                                bool isMainScene, SerializationSystem previous);
    virtual void DeserializeCompatibility(const Shared<JsonObject>& data, const Shared<JsonObject>& sceneData,
                                          bool isMainScene, SerializationSystem previous);

    /// Looks for mistakes of designers and logs them; true when there was one.
    virtual bool LaunchPadTest();

    const Ref<Player>& GetPlayer() const { return player; }
    bool IsActivated() const { return isActivated; }

protected:
    static const Ref<Player>& CurrentPlayer();
    static const Ref<Player>& ActivePlayer();
    /// The part of a player that is of exactly this class; none without a player, too.
    static Ref<PlayerStoredBase> Get(const Ref<Player>& owner, const Type& type);

private:
    friend class Player;

    Ref<Player> player;
    bool isActivated = false;
};

/// A part of the profile that everybody reaches as `PlayerItems::Current()`.
///
/// A class T has `NameShort` and `NameFull` constants and describes itself with `.Base<PlayerStored<T>>()`.
template<class T>
class PlayerStored : public PlayerStoredBase {
public:
    static void Describe(TypeBuilder<PlayerStored>& type) {
        type.template Base<PlayerStoredBase>().Constant("NameFull", std::string(T::NameFull));
    }

    std::string_view GetNameShort() const override { return T::NameShort; }
    std::string_view GetNameFull() const override { return T::NameFull; }

    /// Of the local player; none before there is one.
    static const Ref<T>& Current() {
        if (!current) current = Get(CurrentPlayer());
        return current;
    }
    /// Of the player who is shown: somebody else's during a visit.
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
