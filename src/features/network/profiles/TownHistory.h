#pragma once

#include "core/data/JsonObject.h"
#include "player/profile/ProfileDictionary.h"

namespace Tolvar::SDK::Network {

/// A save says by itself which town it holds, and which states of that town it continues, as a commit names its
/// ancestors. Whether a device has missed anything follows from that alone.
///
/// A state is named by the moment of the player's last press in the town. The list holds the states that others may
/// know, because they were loaded or sent.
class TownHistory {
public:
    /// Call this when the town is loaded. Gives a new town its id and its first state.
    static void Begin();
    /// Gives the town an id, which is random if `id` is empty. The first versions of the game gave none.
    static void SetTownId(std::string id);
    /// Call this when the player does anything in the town.
    static void BeginState();

    /// These describe the town on this device.
    static std::string TownId();
    static int64_t LastState();
    static bool Continues(int64_t state);
    /// Returns the last state that a game profile in an answer of the server names, or 0 if that is unknown.
    static int64_t LastStateIn(const Shared<JsonObject>& data);
    /// Makes the town continue a state that the player has declined, under a new name that other devices don't know.
    static void Decline(int64_t state);

    /// Adds what a save says about its town to the request that uploads it.
    static void Send(const ProfileDictionary& save, JsonObject& request);
    /// Changes a downloaded save so that it continues the newest one of its game profile, which `profile` describes.
    static void ContinueNewest(ProfileDictionary& save, const Shared<JsonObject>& profile);
};

}  // namespace Tolvar::SDK::Network
