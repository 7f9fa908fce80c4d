#pragma once

#include "core/data/JSONHelper.h"
#include "player/profile/PlayerStored.h"

namespace Tolvar::SDK {

/// Keeps small pieces of the profile for code that is no PlayerStored itself: each has a key, something that writes its
/// value and something that reads it again.
class PlayerData final : public PlayerStored<PlayerData> {
public:
    static constexpr const char* NameShort = "cdt";
    static constexpr const char* NameFull = "Custom Data";
    static constexpr const char* GlobalKey = "cdt_global";
    static void Describe(TypeBuilder<PlayerData>& type);
    static void Reset();

    /// When a value is read, and whether there is one for each scene.
    enum class Pass { Default, Early, Scene, SceneEarly };

    using SerializatorDelegate = Action<Value(Player&)>;
    /// Called on every load; with none where the profile has no such key.
    using DeserializatorDelegate = Action<Player&, const Value&>;

    /// False when the key is taken. Who comes after the profile was read gets the value at once.
    static bool SerializationSubscribe(const std::string& key, SerializatorDelegate serialize,
                                       DeserializatorDelegate deserialize, Pass pass = Pass::Default,
                                       bool isMultiplayer = false);
    /// The stored value stays in the profile.
    static void SerializationUnsubscribe(const std::string& key);

    /// The last known value, or with `refresh` a new one from whoever writes it.
    template<class T>
    static T Get(const std::string& key, bool refresh = false, const Ref<Player>& player = CurrentPlayer()) {
        return GetValue(key, refresh, player).To<T>();
    }
    static void Set(const std::string& key, Value value, const Ref<Player>& player = CurrentPlayer());
    static void ClearData(const std::string& key = {}, const Ref<Player>& player = CurrentPlayer());

    // What belongs to this machine and not to a profile ---------------------------------------------------------------

    /// What is stored under the key. The first one who registers a key writes it from now on.
    template<class T>
    static T GlobalSerializationSubscribe(const std::string& key, Action<Value()> serialize) {
        return SubscribeGlobal(key, std::move(serialize)).To<T>();
    }
    static void GlobalSerializationUnsubscribe(const std::string& key);
    template<class T>
    static T GetGlobal(const std::string& key, bool refresh = false) {
        return GetGlobalValue(key, refresh).To<T>();
    }
    static void SetGlobal(const std::string& key, Value value);
    static void ClearGlobalData(const std::string& key = {});
    static void SerializeGlobal();

    bool IsMultiplayer() const override { return true; }
    SerializationSystem GetSerializationSystem() const override { return SerializationSystem::MultiScene; }
    void Unload() override;
    Shared<JsonObject> Serialize() const override;
    Shared<JsonObject> SerializeScene() override;
    void BeforeDeserializeScene(const Shared<JsonObject>& saved) override;
    void BeforeDeserialize(const Shared<JsonObject>& saved) override;
    void Deserialize(const Shared<JsonObject>& saved) override;
    void BeforeDeserializeCompatibility(const Shared<JsonObject>& data, const Shared<JsonObject>& sceneData,
                                        bool isMainScene, SerializationSystem previous) override;
    void DeserializeCompatibility(const Shared<JsonObject>& data, const Shared<JsonObject>& sceneData, bool isMainScene,
                                  SerializationSystem previous) override;

private:
    struct Registration;
    struct State;

    static State& The();
    static Value GetValue(const std::string& key, bool refresh, const Ref<Player>& player);
    static Value SubscribeGlobal(const std::string& key, Action<Value()> serialize);
    static Value GetGlobalValue(const std::string& key, bool refresh);
    static JsonObject& GlobalData();

    void Merge(const Shared<JsonObject>& saved);
    void Write(Pass pass, JsonObject& target) const;
    void Read(Pass pass);

    Shared<JsonObject> currentData = MakeShared<JsonObject>();  // the last known value of every key
    bool isRead = false;                                        // all who are registered got their values
};

}  // namespace Tolvar::SDK
