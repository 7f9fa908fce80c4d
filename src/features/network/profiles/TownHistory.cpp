#include "network/profiles/TownHistory.h"

#include <random>

#include "core/data/JSONHelper.h"
#include "engine/time/WallClock.h"
#include "network/server/ServerText.h"
#include "player/profile/Player.h"
#include "player/profile/PlayerData.h"

namespace Tolvar::SDK::Network {

namespace {

// The keys in PlayerData, which the server uses too.
constexpr const char *TownKey = "town", *LastStateKey = "played", *StatesKey = "states";

/// The character after a state in the list says whether the player has gone on from it, or has left it for another one.
/// This town then lacks what was earned there, so the server keeps that save.
constexpr char GoneOnFrom = ' ', Left = ',';

/// As the first in the list, it keeps the other states from counting as older than the list.
constexpr const char* BeforeAllStates = "000000000000000000 ";

/// Returns 0, the unknown state, for a number that can't come from a clock. The moments of our time all have 18 digits,
/// so the order of their names as texts is that of time.
int64_t Valid(int64_t state) {
    constexpr int64_t End = 1'000'000'000'000'000'000;  // in the year 3169
    return state > 0 && state < End ? state : 0;
}

/// Returns the present moment. If the clock was set back, returns a random one in the second after the former state, so
/// that no two states have the same name.
int64_t NewState(int64_t former) {
    return std::max(WallClock::Now().universal.ticks, former + 1 + std::random_device()() % DateTime::TicksPerSecond);
}

void Append(std::string& states, int64_t state, char relation) {
    constexpr size_t MostStates = 300;
    const std::string name = std::to_string(state);
    if (state == 0 || states.find(name) != std::string::npos) return;
    states += name + relation;
    if (states.size() > MostStates * (name.size() + 1)) states.erase(0, name.size() + 1);
}

/// Lets the town on this device continue a state.
void AddState(int64_t state, char relation = GoneOnFrom) {
    std::string states = PlayerData::Get<std::string>(StatesKey);
    Append(states, state, relation);
    PlayerData::Set(StatesKey, states);
}

/// Returns the values of PlayerData in a save, or none if they are damaged.
Shared<JsonObject> DataIn(const ProfileDictionary& save) {
    const auto section = save.find(PlayerData::NameShort);
    return section != save.end() && !section->second.empty() ? ServerText::ReadObject(section->second)
                                                             : MakeShared<JsonObject>();
}

}  // namespace

void TownHistory::Begin() {
    if (Player::GetLastLoadedProfile().empty()) SetTownId({});
    if (LastState() == 0) {
        // The first versions didn't name their states. Such a state is as old as the save.
        const WallTime now = WallClock::Now();
        PlayerData::Set(LastStateKey, Player::Current()->LastSave().ticks - now.Local().ticks + now.universal.ticks);
    }
    if (!Player::Current()->CurrentProfileLoader()->IsWhole()) {
        // What is left of a damaged save is a new state that continues no other, so the player is asked if the server
        // has the whole town. Its name is the next one, because the question shows when the town was last played.
        PlayerData::Set(StatesKey, BeforeAllStates);
        PlayerData::Set(LastStateKey, LastState() + 1);
    }
    AddState(LastState());
}

void TownHistory::SetTownId(std::string id) {
    std::random_device random;
    if (id.empty()) id = fmt::format("{:08x}{:08x}", random(), random());
    PlayerData::Set(TownKey, id);
}

void TownHistory::BeginState() { PlayerData::Set(LastStateKey, NewState(LastState())); }

void TownHistory::Decline(int64_t state) {
    AddState(state, Left);
    PlayerData::Set(LastStateKey, NewState(std::max(state, LastState())));
}

std::string TownHistory::TownId() { return PlayerData::Get<std::string>(TownKey); }

int64_t TownHistory::LastState() { return Valid(PlayerData::Get<int64_t>(LastStateKey)); }

int64_t TownHistory::LastStateIn(const Shared<JsonObject>& data) {
    return Valid(JSONHelper::Get<int64_t>(data, LastStateKey));
}

// States older than the first in the list count as continued. They are from before an update, or have left the list.
bool TownHistory::Continues(int64_t state) {
    const std::string states = PlayerData::Get<std::string>(StatesKey), name = std::to_string(state);
    return states.find(name) != std::string::npos || name < states;
}

void TownHistory::Send(const ProfileDictionary& save, JsonObject& request) {
    const Shared<JsonObject> data = DataIn(save);
    for (const char* key : {TownKey, LastStateKey, StatesKey}) {
        // A damaged section is never saved again, so only the running game knows its values.
        request.Set(key, data ? JSONHelper::Get<std::string>(data, key) : PlayerData::Get<std::string>(key));
    }
    AddState(Valid(request.Get(LastStateKey).To<int64_t>()));
}

void TownHistory::ContinueNewest(ProfileDictionary& save, const Shared<JsonObject>& profile) {
    const Shared<JsonObject> data = DataIn(save);
    if (!data) return;
    const int64_t last = LastStateIn(data), newest = LastStateIn(profile);
    // The town on this device is uploaded before the save replaces it, perhaps to the same profile.
    const int64_t replaced = LastStateIn(DataIn(Player::GetLastLoadedProfile()));
    std::string states(data->Get(StatesKey).Text());
    Append(states, last, GoneOnFrom);
    for (const int64_t state : {newest, replaced}) Append(states, state, Left);
    data->Set(StatesKey, states);
    if (last != newest) data->Set(LastStateKey, NewState(newest));
    // The first versions gave their towns no ids, but the server has.
    if (const auto town = JSONHelper::Get<std::string>(profile, TownKey); !town.empty()) data->Set(TownKey, town);
    save.insert_or_assign(PlayerData::NameShort, data->ToJson());
}

}  // namespace Tolvar::SDK::Network
