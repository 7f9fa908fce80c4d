/*
 * Keeps keyed values for code that has no profile section of its own. Subscribers register
 * delegates in one static State shared by all players, while each PlayerData object holds the
 * values of its own player. On load, the saved sections are merged into currentData first, then
 * handed to the deserializers pass by pass. On save, Write asks the serializers for new values and
 * puts them into both the section and currentData. Device data takes a separate path through
 * PlayerPrefs and is written along with the current player's section.
 */
#include "player/profile/PlayerData.h"

#include "core/data/PlayerPrefs.h"
#include "engine/log/Log.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

struct PlayerData::Registration {
    std::string key;
    SerializatorDelegate serialize;
    DeserializatorDelegate deserialize;
    Pass pass;
    bool isMultiplayer;

    // An empty delegate doesn't count as dead, so a key with only a serializer stays registered as
    // long as that one lives.
    bool IsLiving() const { return (!serialize || serialize.IsLiving()) && (!deserialize || deserialize.IsLiving()); }
};

// State that outlives players and scenes.
struct PlayerData::State {
    std::vector<Registration> registrations;
    std::map<std::string, Action<Value()>> globals;
    Shared<JsonObject> globalData;  // loaded on first use

    // Drops registrations with a dead delegate first, so that their keys count as free and can be
    // taken again. The pointer goes into the vector and must not be used after the next change to
    // it.
    const Registration* Find(const std::string& key) {
        std::erase_if(registrations, [](const Registration& entry) { return !entry.IsLiving(); });
        const auto found = std::ranges::find(registrations, key, &Registration::key);
        return found != registrations.end() ? &*found : nullptr;
    }
};

PlayerData::State& PlayerData::The() {
    static State state;
    return state;
}

void PlayerData::Describe(TypeBuilder<PlayerData>& type) {
    type.Name("Tolvar.SDK.PlayerData").Base<PlayerStored<PlayerData>>();
}

void PlayerData::Reset() { The() = {}; }

// Registered keys ----------------------------------------------------------------------------------------------------

bool PlayerData::SerializationSubscribe(const std::string& key, SerializatorDelegate serialize,
                                        DeserializatorDelegate deserialize, Pass pass, bool isMultiplayer) {
    if (The().Find(key) != nullptr) return false;
    The().registrations.push_back({key, std::move(serialize), deserialize, pass, isMultiplayer});
    const Ref<PlayerData>& data = Current();
    // Delivers a copy, because the deserializer may itself subscribe or unsubscribe keys, which
    // can move or erase the entry in the vector.
    if (deserialize && data && data->isRead) data->Deliver(Registration(The().registrations.back()));
    return true;
}

void PlayerData::SerializationUnsubscribe(const std::string& key) {
    std::erase_if(The().registrations, [&](const Registration& entry) { return entry.key == key; });
}

Value PlayerData::GetValue(const std::string& key, bool refresh, const Ref<Player>& player) {
    const Ref<PlayerData> data = PlayerStored::Get(player);
    if (!data) return {};
    const Registration* const entry = refresh ? The().Find(key) : nullptr;
    // A fresh value goes to the caller and isn't put into currentData. Without a serializer, a
    // refresh falls back to the last known value.
    return entry != nullptr && entry->serialize ? entry->serialize(*player) : data->currentData->Get(key);
}

void PlayerData::Set(const std::string& key, Value value, const Ref<Player>& player) {
    if (const Ref<PlayerData> data = PlayerStored::Get(player)) data->currentData->Set(key, std::move(value));
}

void PlayerData::ClearData(const std::string& key, const Ref<Player>& player) {
    const Ref<PlayerData> data = PlayerStored::Get(player);
    if (data) key.empty() ? data->currentData->Clear() : void(data->currentData->Remove(key));
}

// Device data --------------------------------------------------------------------------------------------------------

JsonObject& PlayerData::GlobalData() {
    Shared<JsonObject>& data = The().globalData;
    if (!data) {
        data = MakeShared<JsonObject>();  // kept if parsing fails
        if (const auto stored = JsonObject::FromJson(PlayerPrefs::GetString(GlobalKey))) data = stored;
    }
    return *data;
}

Value PlayerData::SubscribeGlobal(const std::string& key, Action<Value()> serialize) {
    // A key registered for the profile gets no serializer here, though its stored device value is
    // still returned. try_emplace leaves an earlier serializer in place.
    if (The().Find(key) == nullptr) The().globals.try_emplace(key, std::move(serialize));
    return GetGlobalValue(key, false);
}

void PlayerData::GlobalSerializationUnsubscribe(const std::string& key) { The().globals.erase(key); }

Value PlayerData::GetGlobalValue(const std::string& key, bool refresh) {
    const auto found = The().globals.find(key);
    return refresh && found != The().globals.end() && found->second ? found->second() : GlobalData().Get(key);
}

void PlayerData::SetGlobal(const std::string& key, Value value) { GlobalData().Set(key, std::move(value)); }

void PlayerData::ClearGlobalData(const std::string& key) {
    const Shared<JsonObject> data = The().globalData;
    if (data) key.empty() ? data->Clear() : void(data->Remove(key));
}

void PlayerData::SerializeGlobal() {
    if (!The().globalData) return;
    // Goes through a copy, as a serializer may subscribe or unsubscribe global keys. A dead one is
    // skipped, and the value stored earlier is written again.
    for (const auto& [key, serialize] : std::map(The().globals)) {
        if (serialize.IsLiving()) SetGlobal(key, serialize());
    }
    PlayerPrefs::SetString(GlobalKey, Json::Write(The().globalData));
}

// The section --------------------------------------------------------------------------------------------------------

void PlayerData::Unload() {
    currentData = MakeShared<JsonObject>();
    unread.clear();
    isRead = false;
}

Shared<JsonObject> PlayerData::Serialize() const {
    auto saved = MakeShared<JsonObject>();
    for (const auto& [key, value] : *currentData) {
        // Values without a living registration are carried over, so they outlast sessions in which
        // nobody subscribes to their key. Registered keys are left to Write, which sorts them by
        // pass.
        if (The().Find(key.ToString()) == nullptr) saved->Set(key, value);
    }
    Write(Pass::Early, *saved);
    Write(Pass::Default, *saved);
    if (saved->Count() == 0) return nullptr;
    // Device data is written with the current player only. A failure there is caught and logged,
    // so the profile section is still returned.
    if (GetPlayer() == CurrentPlayer()) {
        try {
            SerializeGlobal();
        } catch (...) {
            Log::Error(
                "Failed to encode to JSON. Custom structures and classes can't be serialized - use JsonObjects and "
                "JsonArrays instead.\n{}",
                Engine::Describe(std::current_exception()));
        }
    }
    return saved;
}

Shared<JsonObject> PlayerData::SerializeScene() {
    auto saved = MakeShared<JsonObject>();
    Write(Pass::SceneEarly, *saved);
    Write(Pass::Scene, *saved);
    return saved->Count() > 0 ? saved : nullptr;
}

// A key keeps its last value if that couldn't be read, or if its writer fails or may not write during a visit.
void PlayerData::Write(Pass pass, JsonObject& target) const {
    const bool isAtHome = Player::IsAtHome();
    for (const Registration& entry : std::vector(The().registrations)) {
        if (entry.pass != pass || !entry.IsLiving()) continue;
        Value value = currentData->Get(entry.key);
        if (entry.serialize && (isAtHome || entry.isMultiplayer) && !unread.contains(entry.key)) {
            Guard(this, [&] { value = entry.serialize(*GetPlayer()); });
        }
        if (value.IsNone()) {
            // Null from the serializer deletes the key. If the old value stayed in currentData,
            // Get would still return it.
            currentData->Remove(entry.key);
            continue;
        }
        target.Set(entry.key, value);
        currentData->Set(entry.key, value);
    }
}

void PlayerData::Merge(const Shared<JsonObject>& saved) {
    if (!saved) return;
    // If both sections hold a key, the later merge wins. The scene section is merged first, so the
    // global one takes precedence.
    for (const auto& [key, value] : *saved) currentData->Set(key, value);
}

void PlayerData::Read(Pass pass) {
    for (const Registration& entry : std::vector(The().registrations)) {
        if (entry.pass == pass && entry.deserialize.IsLiving()) Deliver(entry);
    }
}

// An owner that can't read its value starts as in a new game. The value stays in the profile, because a later version
// may read it.
void PlayerData::Deliver(const Registration& entry) {
    unread.erase(entry.key);
    try {
        entry.deserialize(*GetPlayer(), Value(currentData->Get(entry.key)));
    } catch (...) {
        JSONHelper::ReportDamage(
            fmt::format("{} can't be read: {}", entry.key, Engine::Describe(std::current_exception())));
        // From now on, Write skips the serializer and saves what currentData holds. If a key has a
        // text that its deserializer rejects, the owner gets null from the call below, yet the
        // same text goes into the next save.
        unread.insert(entry.key);
        Guard(this, [&] { entry.deserialize(*GetPlayer(), Value()); });
    }
}

void PlayerData::BeforeDeserializeScene(const Shared<JsonObject>& saved) { Merge(saved); }

void PlayerData::BeforeDeserialize(const Shared<JsonObject>& saved) {
    Merge(saved);
    // SceneEarly keys are read here and not in BeforeDeserializeScene, because a load through the
    // compatibility calls doesn't go through that method.
    Read(Pass::SceneEarly);
    Read(Pass::Early);
}

void PlayerData::Deserialize(const Shared<JsonObject>&) {
    Read(Pass::Scene);
    // Set between the passes. A Default key subscribed by a Scene deserializer is read below,
    // while one subscribed during the Default pass isn't in the copy that Read goes through, so
    // SerializationSubscribe has to deliver it.
    isRead = true;
    Read(Pass::Default);
}

void PlayerData::BeforeDeserializeCompatibility(const Shared<JsonObject>& data, const Shared<JsonObject>& sceneData,
                                                bool isMainScene, SerializationSystem previous) {
    if (previous != SerializationSystem::LegacySingleScene) {
        Merge(sceneData);
        return BeforeDeserialize(data);
    }
    // The legacy format had one section for all scenes, which belonged to the main scene.
    const auto common = data ? MakeShared<JsonObject>(*data) : nullptr;
    for (const Registration& entry : The().registrations) {
        // In another scene, the deserializers of these keys are then called with null. Removing
        // from a copy leaves the caller's section as it is.
        if (common && !isMainScene && entry.pass == Pass::Scene) common->Remove(entry.key);
    }
    BeforeDeserialize(common);
}

void PlayerData::DeserializeCompatibility(const Shared<JsonObject>& data, const Shared<JsonObject>&, bool,
                                          SerializationSystem) {
    Deserialize(data);
}

}  // namespace Tolvar::SDK
