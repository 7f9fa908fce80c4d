#pragma once

#include <functional>

#include "engine/chance/Random.h"
#include "player/profile/ProfileDictionary.h"

namespace Try {

/// Loads the player's profile again and again, each time with hostile values in one section, as an edited save or a
/// friend's town could have them. The game may refuse such a profile and log errors, but must not crash or hang.
class ProfileSpoiler {
public:
    /// `wait` steps frames for a number of seconds.
    ProfileSpoiler(std::function<void(double)> wait, uint64_t seed) : pass(std::move(wait)), random(seed) {}

    /// Spoils each section `rounds` times, then loads the sound profile. Throws a Failure if a load doesn't end, or if
    /// the last one fails.
    void Run(int rounds);

    /// Damages the records of each kind, first every other one and then the rest, and loads and saves the profile.
    /// Throws a Failure if anything but the damaged records is lost, or if the damage isn't reported.
    void DamageRecords() const;

private:
    void Load(const Tolvar::SDK::ProfileDictionary& profile) const;

    std::function<void(double)> pass;
    Engine::Random random;
};

}  // namespace Try
