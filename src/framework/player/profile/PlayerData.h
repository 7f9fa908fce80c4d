#pragma once

#include <set>

#include "core/data/JSONHelper.h"
#include "player/profile/PlayerStored.h"

namespace Tolvar::SDK {

/// Stores small values in the profile for code that is not a PlayerStored. Each value is registered with a key, a
/// serializer and a deserializer.
class PlayerData final : public PlayerStored<PlayerData> {
public:
    static constexpr const char* NameShort = "cdt";
    static constexpr const char* NameFull = "Custom Data";
    static constexpr const char* GlobalKey = "cdt_global";
    static void Describe(TypeBuilder<PlayerData>& type);
    static void Reset();

    /// Selects when a value is read and whether it is stored per scene.
    enum class Pass { Default, Early, Scene, SceneEarly };

    using SerializatorDelegate = Action<Value(Player&)>;
    /// Called on every load, with a null value if the profile doesn't have the key.
    using DeserializatorDelegate = Action<Player&, const Value&>;

    /// Returns false if the key is taken. If the profile is already loaded, `deserialize` is called immediately. During
    /// a visit to another town, only the values with `isMultiplayer` are written; the others keep their last state.
    static bool SerializationSubscribe(const std::string& key, SerializatorDelegate serialize,
                                       DeserializatorDelegate deserialize, Pass pass = Pass::Default,
                                       bool isMultiplayer = false);
    /// The stored value stays in the profile.
    static void SerializationUnsubscribe(const std::string& key);

    /// Returns the last known value. With `refresh`, gets a new one from the key's serializer.
    template<class T>
    static T Get(const std::string& key, bool refresh = false, const Ref<Player>& player = CurrentPlayer()) {
        return GetValue(key, refresh, player).To<T>();
    }
    static void Set(const std::string& key, Value value, const Ref<Player>& player = CurrentPlayer());
    static void ClearData(const std::string& key = {}, const Ref<Player>& player = CurrentPlayer());

    // Data stored per device rather than per profile ------------------------------------------------------------------

    /// Returns the value stored under `key`. The first serializer registered for a key is the one that writes it.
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
    void Deliver(const Registration& entry);

    Shared<JsonObject> currentData = MakeShared<JsonObject>();  // the last known value of every key
    std::set<std::string> unread;                               // keys whose owner couldn't read the stored value
    bool isRead = false;                                        // all registered deserializers have been called
};

}  // namespace Tolvar::SDK
