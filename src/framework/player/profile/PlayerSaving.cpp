/*
 * Collects the player's state in `param` and hands it to the current profile store, and decides
 * when a new day or session begins. Save asks the CanSave handlers, records the components and the
 * player's own values, and calls Store; ReportSave then waits for the result. SaveComponent
 * records a single component and uses the same Store. Values pass through SetParam, which also
 * notes the game version that wrote them, and WriteVersions turns these notes into one more entry.
 * Autosave, pause and quit all lead to Save.
 */
#include <ranges>

#include "core/config/SceneData.h"
#include "core/data/JSONHelper.h"
#include "core/data/PlayerPrefs.h"
#include "core/runtime/Clocks.h"
#include "core/runtime/Delay.h"
#include "engine/log/Log.h"
#include "engine/time/WorkTimer.h"
#include "player/profile/Player.h"
#include "player/profile/SavedMoment.h"

namespace Tolvar::SDK {

namespace {

constexpr int64_t TicksPerDay = 86'400 * DateTime::TicksPerSecond;

/// Shifts a time so that the day changes at `hour` instead of midnight.
DateTime ByDaysFrom(int hour, DateTime local) { return local.PlusSeconds(-3600 * hour); }

// Tells whether a change of day at `hour` lies between the two times. With hour 4, 03:00 and 05:00
// of one date shift to 23:00 and 01:00, whose day numbers differ, so the result is true. It is
// false if `later` is before `earlier`.
bool IsHourBetween(int hour, DateTime earlier, DateTime later) {
    return ByDaysFrom(hour, earlier).ticks / TicksPerDay < ByDaysFrom(hour, later).ticks / TicksPerDay;
}

}  // namespace

void Player::Save(bool forced) {
    if (!IsCurrent()) return;
    // Saving now would replace the stored profile with a state that was never fully loaded.
    if (!Loaded()) {
        if (GotLoadingError()) Log::Error("Can't save. There were errors during loading:\n{}", lastLoadError);
        return;
    }
    bool canSave = true;
    if (!forced) {
        // The handlers share one flag, so a later one sees, and can change, the answer of those
        // before it. A forced save doesn't ask.
        for (const auto& ask : CanSave.Take()) Guard(this, [&] { ask(canSave); });
    }
    if (!canSave) return;

    // A new day that begins during a visit begins in the own town when the player comes home.
    if (IsAtHome() && IsDateChangedNow()) BeginDay();
    const std::string sceneKey = SceneData::GetKey();
    const auto systems = MakeShared<JsonObject>();
    for (const Ref<PlayerStoredBase>& component : components) {
        Record(*component, sceneKey);
        // A component that couldn't be read keeps its old sections, so the system noted for it
        // must be the one those were written with.
        systems->Set(component->GetNameShort(),
                     static_cast<int>(component->unreadSystem.value_or(component->GetSerializationSystem())));
    }
    // A day that begins only now must still be noticed by the next save, and one that has begun must not begin again
    // after the clock was set back.
    if (IsAtHome() && !IsDateChangedNow()) {
        isDateChanged = false;
        if (!SavedMoment::IsAhead(lastSaveUpdated)) lastSaveUpdated = Clocks::DateTimeNow();
        SetParam("last", SavedMoment::Write(lastSaveUpdated));
        SetParam(LastSaveInSceneKey(), SavedMoment::Write(lastSaveUpdated));
    }
    loadedSerializationVersion = LatestSerializationVersion;
    SetParam("lvl", std::to_string(level));
    SetParam("days", std::to_string(daysPlayed));
    SetParam("time", std::to_string(Clocks::totalTimeInGame()));
    SetParam("nick", nickName);
    SetParam("avatar", avatar);
    SetParam("imei", IMEI());
    SetParam("sno", std::to_string(sessionNumber));
    SetParam("ver", GameVersion::Current().ToString());
    SetParam("sver", std::to_string(static_cast<int>(LatestSerializationVersion)));
    SetParam("smeta", Json::Write(systems));
    // Must follow the values above, because Store passes `param` on and WriteVersions compares the
    // entries with the version of "ver".
    const std::shared_future<bool> isWritten = Store();
    // The write may still be running here; OnSaved follows from ReportSave once it has succeeded.
    OnSaving.RaiseAndLog("error while OnSaving event execute ", *this);
    Delay::Coroutine(ReportSave(isWritten));
}

void Player::SaveComponent(PlayerStoredBase& component) {
    // "ver" isn't renewed here, so after a game update the section's newer version is listed in
    // "vers" until the next full save.
    if (IsCurrent() && Loaded() && Record(component, SceneData::GetKey())) Store();
}

void Player::BeginDay() {
    ++daysPlayed;
    // IsTimeReachedNow measures from this moment, so an hour that has already passed no longer
    // counts as reached.
    lastSaveUpdated = Clocks::DateTimeNow();
    OnDaysPlayedChanged.RaiseAndLog("error while OnDaysPlayedChanged ", *this);
}

std::string Player::LastSaveInSceneKey() { return "last_in_" + SceneData::GetKey(); }

std::shared_future<bool> Player::Store() {
    SetParam("ahead", std::to_string(Clocks::AheadOfUniversal()));
    SetParam("aheadAt", SavedMoment::Now());  // "last" stands still during a visit.
    WriteVersions();
    return CurrentProfileLoader()->Save(param);
}

// Takes the future by value, because the routine goes on after Save has returned. It polls once a
// frame, so `get` below doesn't block.
Routine<> Player::ReportSave(std::shared_future<bool> isWritten) {
    while (!WorkTimer::IsReady(isWritten)) co_await Frame();
    if (!isWritten.get()) co_return OnProblem.Raise(Problem::NotWritten);
    OnSaved.RaiseAndLog("error while OnSaved event execute ", *this);
    OnPlayerSaved.RaiseAndLog("error while OnPlayerSaved event execute ", param);
}

void Player::FinishSaving() {
    if (currentProfileLoader) currentProfileLoader->FinishSaving();
}

// Returns false if the component declined to save, couldn't be read or failed; its previous sections are then kept.
bool Player::Record(PlayerStoredBase& component, const std::string& sceneKey) {
    const auto write = [](const std::string& key, const Shared<JsonObject>& section) {
        if (section) {
            SetParam(key, Json::Write(section));
        } else if (param.contains(key)) {
            // A component that has nothing to store any more gets its old section blanked, or the
            // outdated data would be loaded again. A key that never existed isn't created.
            SetParam(key, "");
        }
    };
    try {
        if (component.unreadSystem || !component.CanSave()) return false;
        const std::string name(component.GetNameShort());
        const bool hasScene = !sceneKey.empty() &&
                              component.GetSerializationSystem() == PlayerStoredBase::SerializationSystem::MultiScene;
        // Both sections are built before either is written. If SerializeScene throws, the old pair
        // stays together instead of a new global section beside an old scene section.
        const Shared<JsonObject> global = component.Serialize();
        const Shared<JsonObject> scene = hasScene ? component.SerializeScene() : nullptr;
        write(name, global);
        if (hasScene) write(name + "_" + sceneKey, scene);
        return true;
    } catch (...) {
        Log::Error("Attention! Serialization error in {} {}", component.GetNameFull(),
                   Engine::Describe(std::current_exception()));
        return false;
    }
}

void Player::SetParam(std::string_view key, std::string text) {
    param.insert_or_assign(std::string(key), std::move(text));
    if (current) current->versions.insert_or_assign(std::string(key), GameVersion::Current());
}

// Lists the sections that another version than "ver" has written.
void Player::WriteVersions() {
    const auto others = MakeShared<JsonObject>();
    const GameVersion ofProfile = VersionOf("ver");
    // "vers" must not list itself, which is also why it is written below without SetParam.
    versions.erase("vers");
    for (const auto& [key, version] : versions) {
        if (version != ofProfile) others->Set(key, version.ToString());
    }
    param.insert_or_assign("vers", others->Count() > 0 ? Json::Write(others) : "");
}

void Player::Delete() {
    if (const Ref<PlayerProfile> store = CurrentProfileLoader()) store->Delete();
}

void Player::DeleteFull() {
    // Clears all preferences, not just the profile, whereas Delete leaves it to the current store
    // what to remove.
    PlayerPrefs::DeleteAll();
    PlayerPrefs::Save();
}

void Player::Print() const {
    Log::Info("Level:{}", PlayerPrefs::GetInt("lvl", levelDefault));
    for (const Ref<PlayerStoredBase>& component : components) {
        const std::string_view key = component->GetNameShort();
        if (PlayerPrefs::HasKey(key)) Log::Info("{} : {}", key, PlayerPrefs::GetString(key));
    }
}

std::string Player::GetSaveBlockerList() {
    std::string list;
    for (const auto& ask : CanSave.Take() | std::views::reverse) {
        // Each handler starts with a fresh flag that is then ignored: only the returned text
        // counts. Reasons "a" and "b" give the heading, then "b", then "a".
        bool canSave = true;
        const std::string reason = ask(canSave);
        if (!reason.empty()) list += (list.empty() ? "Save Blockers: \n" : "\n") + reason;
    }
    return list;
}

Routine<> Player::Autosave() {
    co_await Frame();
    // Never ends by itself; HandlePause stops the routine and starts it anew on return.
    while (true) {
        co_await Seconds(AutosaveInterval);
        Save();
    }
}

void Player::HandlePause(bool isPaused) {
    constexpr int64_t LongestBreak = 180;  // seconds; a longer break starts a new session
    Save();
    if (!IsCurrent()) return;
    if (isPaused) {
        // Save may still be writing on another thread, and a paused app may be ended before that
        // is done.
        FinishSaving();
        pauseTime = Clocks::UnixTime();
        autosaveRoutine.Stop();
        return;
    }
    Restart(autosaveRoutine, Autosave());
    // After a pause at 1000, a return at 1180 continues the session and one at 1181 starts a new
    // one. A `pauseTime` of 0 means there was no pause yet.
    if (pauseTime <= 0 || !Loaded() || Clocks::UnixTime() - pauseTime <= LongestBreak) return;
    pauseTime = Clocks::UnixTime();
    ++sessionNumber;
    OnNewSession.Raise(*this);
}

void Player::HandleQuit() {
    isQuitting = true;
    Save();
    // The write must be finished before Unload, and Unload comes last because Save does nothing
    // for a player that isn't loaded.
    FinishSaving();
    Unload();
}

bool Player::IsTimeReachedNow(int hour) const { return IsHourBetween(hour, lastSaveUpdated, Clocks::DateTimeNow()); }

// A day that has begun stays begun when the clock is set back.
bool Player::IsTimeReachedOffline(int hour) const {
    return IsHourBetween(hour, lastSave, std::max(Clocks::DateTimeNow(), lastSaveUpdated));
}

// Returns seconds. With a DateChangeHour of 4, 03:00 shifts to 23:00, which leaves 3600. At the
// very moment of change the result is a full 86400, not 0.
int Player::TimeTillDateChange() {
    const int64_t sinceChange = ByDaysFrom(DateChangeHour, Clocks::DateTimeNow()).ticks % TicksPerDay;
    return static_cast<int>((TicksPerDay - sinceChange) / DateTime::TicksPerSecond);
}

}  // namespace Tolvar::SDK
