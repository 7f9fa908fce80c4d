#pragma once

#include "core/Core.h"
#include "engine/events/Action.h"
#include "engine/objects/Ref.h"
#include "engine/routines/Routine.h"
#include "engine/types/Type.h"
#include "player/profile/ProfileDictionary.h"

namespace Tolvar::SDK {

class Player;

/// Where profiles are kept. The player's template names the class.
class PlayerProfile : public Object {
public:
    static void Describe(TypeBuilder<PlayerProfile>& type) { type.Name("Tolvar.SDK.PlayerProfile"); }

    /// Called once, right after it was made.
    virtual void Init(Player& owner);
    /// What is stored; empty when nothing is.
    virtual Routine<ProfileDictionary> Load() = 0;
    /// The work may go on in the background. A later call takes the place of one that is under way.
    virtual void Save(const ProfileDictionary& profile) = 0;
    /// Returns when what was saved is safe on the disk: for a pause, the end of the game, a change of scene.
    virtual void FinishSaving() {}
    virtual void Delete() = 0;

    // Profiles are kept and sent as one text: a locked archive in Base64. Any thread may pack one.

    /// The password around this piece, or around the one of the general settings.
    static std::string GetPassword(std::string_view piece);
    static std::string GetPassword();
    static std::string EncodeProfile(const ProfileDictionary& profile, const std::string& password = GetPassword());
    /// What can be read of it.
    static ProfileDictionary DecodeProfile(std::string_view text, const std::string& password = GetPassword());
    /// False when it doesn't open.
    static bool DecodeProfile(ProfileDictionary& profile, std::string_view text,
                              const std::string& password = GetPassword());

protected:
    const Ref<Player>& Owner() const { return player; }

private:
    Ref<Player> player;
};

}  // namespace Tolvar::SDK
