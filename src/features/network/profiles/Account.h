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
        Registered
    };

    /// Start-up hook, before the first scene, whose windows may already ask for the state.
    static void Init() { current = MakeOwned<Account>(); }
    static void Reset() { current = {}; }
    static Account& Current() { return *current; }

    Account();

    State GetState() const { return state; }
    bool IsRegistered() const { return state == State::Registered; }
    /// Returns the global values of the last registration, or none.
    const Shared<JsonObject>& GlobalData() const { return globalData; }

    /// Registers the device, and repeats that until it succeeds. Does nothing while an attempt is under way.
    void Connect();
    /// Compares this device's town with the game profile in an answer of the server. Asks the player which one to play,
    /// or else uploads the town if the account doesn't have it yet or has it at another level.
    void CompareTowns(const Shared<JsonObject>& answer);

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
    /// Notes the town's game profile, and whether another device has played on there.
    void NoteUpload(const Shared<JsonObject>& answer);

private:
    /// A game profile of the account. All fields are empty if there is none.
    struct SavedTown {
        int profile = 0, level = 0;
        std::string id;         // see TownHistory::TownId
        int64_t lastState = 0;  // of the newest save; see TownHistory::LastState

        static SavedTown In(const Shared<JsonObject>& answer);
    };

    Routine<> Register();
    static Shared<JsonObject> RegistrationParameters();
    Routine<RequestOutcome> SendRegistration();
    Routine<> AskOrUpload();
    bool IsSavedTownOffered() const;
    void AskLater();
    void Ask();
    void NoteSave();
    void UploadBeforeQuitting();
    Routine<std::optional<GameProfiles>> SendTown();

    static inline Owned<Account> current;

    State state = State::Offline;
    Shared<JsonObject> globalData;
    RoutineRef<> registration;
    OneSlot town;                  // held while the town is uploaded or replaced
    int64_t lastUpload = 0;        // on the scale of Clocks::time; 0 if the next save shall be uploaded at once
    int uploadedLevel = 0;         // of the last upload in this run
    bool wasRefused = false;       // whether the server has refused the last upload
    Deadline friendsPause;         // until the friends may be asked for again
    bool uploadsAnyLevel = false;  // set by the first save from the least level on
    SavedTown saved;               // with which this device's town was last compared
    int askedAbout = 0;            // the profile about which the player was last asked in this run
    bool hasExplainedFullAccount = false;
};

}  // namespace Tolvar::SDK::Network
