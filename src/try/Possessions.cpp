#include "try/Possessions.h"

#include <fmt/format.h>

#include <algorithm>
#include <set>
#include <sstream>

#include "core/config/SceneData.h"
#include "engine/text/NumberText.h"
#include "engine/values/Json.h"
#include "engine/values/ValueList.h"
#include "entities/registry/PlayerEntities.h"
#include "items/records/ItemDatabase.h"
#include "player/profile/Player.h"
#include "progression/achievements/AchievementData.h"
#include "progression/quests/QuestData.h"

namespace Try {

namespace SDK = Tolvar::SDK;
using Engine::Value;

namespace {

using Lines = std::multiset<std::string>;

int64_t NumberIn(const Value& value) {
    return value.Whole().value_or(Engine::ParseInteger<int64_t>(value.Text()).value_or(0));
}

// An event takes time, and shifts the random numbers that are drawn after it.
bool IsPassing(const std::string& path, const Value& value) {
    constexpr std::string_view Parts[] = {
        "/MAP/p",                       // where an animal is in its yard
        "/fid/",                        // the next entities' numbers
        "/max",                         // the same
        "/task/",                       // what orders and requests ask for
        "/rew/",                        // what they pay
        "/qsts/",                       // the requests of people
        "/haveProgress",                // whether a room was changed since the last load
        "/been",                        // whether a trip has met an objective
        "/save_vault/",                 // copies of the save from before each update
        "Achievements/list/landowner",  // scripts open land without buying it
        "Custom Data/town",             // the town's random id
        "Custom Data/states",           // when it was played
    };
    constexpr int64_t FirstMoment = 1'500'000'000;  // Times are saved in seconds since the year 1 or 1970.
    const bool isOffer = path.ends_with("/st") && value.Text() == "Active";
    // Which of the customers are in town is left to chance.
    const bool isVisit = path.starts_with("Entities/") && path.ends_with("/st") &&
                         NumberIn(value) >= static_cast<int>(SDK::EntityState::AWAY);
    return isOffer || isVisit || NumberIn(value) > FirstMoment ||
           std::ranges::any_of(Parts, [&](auto part) { return path.find(part) != std::string::npos; });
}

// Only a few quests run at a time, so an event can change which of them are next. Their progress must stay.
bool IsFreshQuest(const std::string& path, const Value& value) {
    const bool hasProgress = NumberIn(value) != 0 || Engine::Json::Write(value) == "true";
    return path.starts_with("Quests/") && path.find("/s/") != std::string::npos &&
           (!hasProgress || path.ends_with("/_i") || path.ends_with("/h"));
}

// Returns the name of the record that the map belongs to, so that lists can be compared whatever their order is.
std::string NameOf(const std::string& path, const Engine::ValueMap& map, size_t index) {
    const auto id = [&map](const char* key) { return static_cast<int>(map.Get(key).Whole().value_or(-1)); };
    if (const int entity = id("eId"); entity >= 0) {
        const auto found = SDK::PlayerEntities::Current()->GetEntityByID(SDK::EntityID(static_cast<uint16_t>(entity)));
        return found ? found->ToString() : std::to_string(entity);
    }
    if (path.starts_with("Achievements")) {
        if (const auto achievement = SDK::AchievementDatabase::Instance()->Get(id("id"))) return achievement->Name();
    }
    if (const auto quest = SDK::QuestDatabase::Instance()->Get(id("_i"))) return quest->Name();
    for (const char* key : {"n", "i", "_id"}) {
        if (const auto item = SDK::ItemDatabase::Instance()->Get(id(key))) return item->Name();
    }
    const std::string_view name = map.Get("n").Text();
    return name.empty() ? std::to_string(index) : std::string(name);
}

void Collect(const std::string& path, const Value& value, Lines& lines) {
    if (value.GetKind() == Value::Kind::Map) {
        for (const auto& [name, member] : *value.Map()) Collect(path + '/' + name.ToString(), member, lines);
    } else if (value.GetKind() == Value::Kind::List) {
        for (size_t i = 0; i < value.List()->size(); ++i) {
            const Value& item = (*value.List())[i];
            const Engine::ValueMap* const record = item.Map();
            Collect(path + '/' + (record != nullptr ? NameOf(path, *record, i) : "*"), item, lines);
        }
    } else if (!IsPassing(path, value) && !IsFreshQuest(path, value)) {
        lines.insert(path + " = " + Engine::Json::Write(value));
    }
}

Lines Split(const std::string& text) {
    std::istringstream stream(text);
    Lines lines;
    for (std::string line; std::getline(stream, line);) lines.insert(line);
    return lines;
}

}  // namespace

std::string Possessions::List() {
    SDK::Player& player = *SDK::Player::Current();
    player.Save(true);
    const SDK::ProfileDictionary& saved = SDK::Player::GetLastLoadedProfile();
    Lines lines{fmt::format("Level = {}", player.Level())};
    for (const auto& component : player.Components()) {
        const std::string name(component->GetNameShort());
        for (const std::string& key : {name, name + '_' + SDK::SceneData::GetKey()}) {
            const auto section = saved.find(key);
            if (section == saved.end() || section->second.empty()) continue;
            Collect(std::string(component->GetNameFull()), Engine::Json::ReadLeniently(section->second), lines);
        }
    }
    return fmt::format("{}\n", fmt::join(lines, "\n"));
}

std::string Possessions::Compare(const std::string& before, const std::string& now) {
    const Lines old = Split(before), current = Split(now);
    std::string difference;
    const auto add = [&](char sign, const Lines& lines, const Lines& others) {
        Lines rest;
        std::ranges::set_difference(lines, others, std::inserter(rest, rest.end()));
        for (const std::string& line : rest) difference += fmt::format("\n  {} {}", sign, line);
    };
    add('-', old, current);
    add('+', current, old);
    return difference;
}

}  // namespace Try
