#pragma once

#include <optional>

#include "core/data/JsonObject.h"
#include "core/runtime/Deadline.h"
#include "engine/objects/Owned.h"
#include "engine/routines/OneSlot.h"
#include "network/profiles/ProfileInfo.h"
#include "network/server/NetworkController.h"

namespace Tolvar::SDK::Network {

/// Keeps the town on this device in step with the player's account on the game server. The game uses it through
/// ProfileController, which makes the requests, and ProfileDispatcher, which knows the users.
class Account final : public Object {
public:
    enum class State : uint8_t {
        /// The device isn't registered. The next attempt follows by itself.
        Offline,
        Connecting,
        /// The device is registered, and its town will be compared with the account's once it is shown.
        Comparing,
        /// Local saves are uploaded.
        InStep
    };

    /// Start-up hook, before the first scene, whose windows may already ask for the state.
    static void Init() { current = MakeOwned<Account>(); }
    static void Reset() { current = {}; }
    static Account& Current() { return *current; }

    Account();

    State GetState() const { return state; }
    bool IsRegistered() const { return state >= State::Comparing; }
    /// Returns the global values of the last registration, or none.
    const Shared<JsonObject>& GlobalData() const { return globalData; }

    /// Registers the device, and repeats that until it succeeds. Does nothing while an attempt is under way.
    void Connect();
    /// Decides to which game profile the town on this device belongs, and offers the player the account's town if that
    /// is further on.
    Routine<> CompareTowns();

    /// Uploads the last local save if the level has changed or the pause between uploads is over.
    Routine<> UploadIfDue();
    /// Saves the town and uploads it without a pause.
    void SaveAndUpload();
    /// Makes sure that the server has the town, before another one replaces it. Call SaveAndUpload first.
    Routine<bool> SecureTown();
    /// Shows a dialog which says that the account is full.
    void ExplainFullAccount();
    /// Replaces the town with a save of the game profile `profileId`, or with a new town if the save is empty. If that
    /// fails, keeps the town and returns false.
    Routine<bool> PlaySave(ProfileDictionary save, int profileId);

    /// Requests the current names, pictures and levels of the player's friends, at most once a minute.
    Routine<> RefreshFriends();
    /// Returns when the player last did anything in the town that is stored on this device, or 0 if that is unknown.
    int64_t LastPlayed() const { return lastPlayed; }
    /// Returns the random id that a town keeps in all its saves, so that an account has one game profile for it.
    static std::string TownId();
    /// Returns the id with which the server finds the town's profile, or none while another one is offered.
    static std::string TownToFind();
    /// Returns the game profile whose newest save the player has declined in favour of the town on this device.
    int DeclinedProfileId() const { return declined; }

private:
    Routine<> Register();
    static Shared<JsonObject> RegistrationParameters();
    Routine<RequestOutcome> SendRegistration();
    void AskLater(std::string text, int profile);
    void Ask(const std::string& text, int profile);
    void KeepTown();
    void NoteSave();
    void UploadBeforeQuitting();
    Routine<std::optional<GameProfiles>> SendTown();
    void UseProfile(int profileId);

    static inline Owned<Account> current;

    State state = State::Offline;
    Shared<JsonObject> globalData;
    RoutineRef<> registration;
    OneSlot town;                  // held while the town is uploaded or replaced
    int64_t lastUpload = 0;        // on the scale of Clocks::time; 0 if the next save shall be uploaded at once
    int uploadedLevel = 0;         // of the last upload in this run
    int64_t lastPlayed = 0;        // as of the last load or save
    Deadline friendsPause;         // until the friends may be asked for again
    bool uploadsAnyLevel = false;  // set by the first save from the least level on
    int refusedProfile = 0;        // whose upload the server has refused in this run
    int askedAbout = 0;            // the game profile that was offered in this run
    int declined = 0;              // see DeclinedProfileId; this town's own profile only until the next upload
    bool hasExplainedFullAccount = false;
};

}  // namespace Tolvar::SDK::Network
