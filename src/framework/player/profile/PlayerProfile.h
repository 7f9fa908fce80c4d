#pragma once

#include <future>

#include "core/Core.h"
#include "engine/events/Action.h"
#include "engine/objects/Ref.h"
#include "engine/routines/Routine.h"
#include "engine/types/Type.h"
#include "player/profile/ProfileDictionary.h"

namespace Tolvar::SDK {

class Player;

/// Interface of a profile store. The player's template names the class to use.
class PlayerProfile : public Object {
public:
    static void Describe(TypeBuilder<PlayerProfile>& type) { type.Name("Tolvar.SDK.PlayerProfile"); }

    /// Called once, right after construction.
    virtual void Init(Player& owner);
    /// Returns the stored profile, or an empty one if there is none.
    virtual Routine<ProfileDictionary> Load() = 0;
    /// Returns whether the stored profile that is being loaded is complete. If not, only a part of it could be read.
    virtual bool IsWhole() const { return true; }
    /// Returns the next older copy of the profile that was loaded last, or an empty one if there is none.
    virtual Routine<ProfileDictionary> LoadBackup() { co_return ProfileDictionary(); }
    /// Saves the profile, possibly on another thread, which then sets the result to whether it has been written. A
    /// later call supersedes a save in progress.
    virtual std::shared_future<bool> Save(const ProfileDictionary& profile) = 0;
    /// Blocks until the last save is on disk. Used on pause, quit and scene change.
    virtual void FinishSaving() {}
    virtual void Delete() = 0;
    /// Keeps a copy of a damaged profile, so that it can be repaired by hand. Does so once for the same `damage`.
    virtual void KeepAside(const ProfileDictionary& /*profile*/, std::string_view /*damage*/) {}

    // Profiles are stored and sent as a Base64 string of an encrypted zip archive. Encoding can run on any thread.

    /// Builds the archive password from `piece`, or from the piece in the general settings.
    static std::string GetPassword(std::string_view piece);
    static std::string GetPassword();
    static std::string EncodeProfile(const ProfileDictionary& profile, const std::string& password = GetPassword());
    /// Returns as much of the profile as can be read.
    static ProfileDictionary DecodeProfile(std::string_view text, const std::string& password = GetPassword());
    /// Returns false if the archive can't be opened.
    static bool DecodeProfile(ProfileDictionary& profile, std::string_view text,
                              const std::string& password = GetPassword());

protected:
    const Ref<Player>& Owner() const { return player; }

private:
    Ref<Player> player;
};

}  // namespace Tolvar::SDK
