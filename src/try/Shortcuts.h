#pragma once

#include <string>

#include "engine/routines/Routine.h"

/// Lets a script start where it needs to, through the game's own operations. Each throws a Failure if it can't be done.
namespace Try::Shortcuts {

/// Returns whether the profile has loaded and neither the boot screen nor a trip is left to wait for.
bool IsPlayable();
/// Gives experience until the player has `level`. Returns false if the player already had it.
bool RaiseLevel(int level);
/// Adds `count` of the item to the inventory without checking its capacity. A negative count removes items.
void Give(const std::string& item, double count);
/// Centres the camera on a point of the ground at once.
void LookAt(float x, float z);
/// Starts the trip to a scene, whatever the player's level.
void Travel(const std::string& scene);
bool IsTravelling();
void SwitchLanguage(const std::string& code);
/// Starts a visit to a friend without a server. The friend's town is a copy of the player's own.
void Visit();
/// Plays a new town for a second, as from the profile window, and then loads the player's own again.
Engine::RoutineRef<> ChangeTowns();

}  // namespace Try::Shortcuts
