/*
 * Gives stored components their default behaviour: how they find players and other components,
 * when they may be saved, and which reading hooks run for data of a given serialization system.
 * Subclasses do the actual reading and writing in the hooks called here.
 */
#include "player/profile/PlayerStored.h"

#include "engine/log/Log.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

void PlayerStoredBase::Describe(TypeBuilder<PlayerStoredBase>& type) {
    type.Name("Tolvar.SDK.PlayerStoredBase").Base<Component>();
}

const Ref<Player>& PlayerStoredBase::CurrentPlayer() { return Player::Current(); }

const Ref<Player>& PlayerStoredBase::ActivePlayer() { return Player::Active(); }

Ref<PlayerStoredBase> PlayerStoredBase::Get(const Ref<Player>& owner, const Type& type) {
    return owner ? owner->GetComponent(type) : nullptr;
}

// The active player saves all its components; a current player that isn't active saves just the
// multiplayer ones. On false, Player::Record keeps the sections stored before.
bool PlayerStoredBase::CanSave() const {
    if (player == Player::Active()) return true;
    return player == Player::Current() && IsMultiplayer();
}

void PlayerStoredBase::BeforeDeserializeCompatibility(const Shared<JsonObject>& data,
                                                      const Shared<JsonObject>& sceneData, bool,
                                                      SerializationSystem previous) {
    if (previous == SerializationSystem::MultiScene) BeforeDeserializeScene(sceneData);
    BeforeDeserialize(data);
}

void PlayerStoredBase::DeserializeCompatibility(const Shared<JsonObject>& data, const Shared<JsonObject>& sceneData,
                                                bool, SerializationSystem previous) {
    // Scene data counts only if the data was stored as MultiScene. The global data is read last,
    // so it prevails where both hooks set the same value.
    if (previous == SerializationSystem::MultiScene) DeserializeScene(sceneData);
    Deserialize(data);
}

bool PlayerStoredBase::LaunchPadTest() {
    Log::Info("{} have no any test.", GetNameFull());
    return true;
}

}  // namespace Tolvar::SDK
