#include "try/ProfileSpoiler.h"

#include <algorithm>
#include <array>
#include <cstdio>
#include <set>

#include "core/data/JSONHelper.h"
#include "engine/events/Subscriptions.h"
#include "engine/values/Json.h"
#include "engine/values/ValueList.h"
#include "player/profile/Player.h"
#include "player/scenes/PlayerSceneManager.h"
#include "try/Screenplay.h"

namespace Try {

using namespace Engine;
namespace SDK = Tolvar::SDK;

namespace {

constexpr std::string_view Hostile[] = {"-1",     "0",     "2147483647", "-2147483648", "9223372036854775807",
                                        "1e300",  "-1e30", "1000000",    "null",        "true",
                                        R"("x")", "[]",    "[[null]]",   "{}",          R"({"":null})"};

// Replaces each value inside `value` with the given probability.
Value Spoiled(const Value& value, float share, Random& random) {
    const auto member = [&](const Value& each) {
        return random.Unit() < share ? Json::Read(random.Pick(Hostile)) : Spoiled(each, share, random);
    };
    if (value.GetKind() == Value::Kind::List) {
        auto list = MakeShared<ValueList>();
        for (const Value& item : *value.List()) list->push_back(member(item));
        return list;
    }
    if (value.GetKind() != Value::Kind::Map) return value;
    auto map = MakeShared<ValueMap>();
    for (const auto& [name, item] : *value.Map()) map->Set(name, member(item));
    return map;
}

// Calls `visit` for each value below `value`, parents first, with a path such as "/list/*/cm/JOB". All entries of a
// list have the same path. If `visit` returns false, the values below are left out.
template<class F>
void Visit(Value& value, const std::string& path, const F& visit) {
    const auto enter = [&](Value& member, const std::string& name) {
        if (visit(member, path + '/' + name)) Visit(member, path + '/' + name, visit);
    };
    if (value.List() != nullptr) {
        for (Value& item : *value.List()) enter(item, "*");
    } else if (value.Map() != nullptr) {
        for (auto& [name, item] : *value.Map()) enter(item, name.ToString());
    }
}

bool IsContainer(const Value& value) { return value.Map() != nullptr || value.List() != nullptr; }

// Adds the numbers, texts and flags below `value`, each with its path.
void Collect(Value& value, const std::string& path, std::multiset<std::string>& values) {
    Visit(value, path, [&](const Value& each, const std::string& itsPath) {
        if (!IsContainer(each)) values.insert(itsPath + " = " + Json::Write(each));
        return true;
    });
}

// Replaces every other record or list at `path` by a number, beginning with the first or the second. Returns their
// contents.
std::multiset<std::string> Damage(Value& section, const std::string& key, const std::string& path, int first) {
    std::multiset<std::string> lost;
    int number = first;
    Visit(section, key, [&](Value& value, const std::string& itsPath) {
        if (!IsContainer(value) || itsPath != path || number++ % 2 != 0) return true;
        Collect(value, itsPath, lost);
        value = 5;
        return false;
    });
    return lost;
}

// Returns what is in `all` more often than in `others`.
std::multiset<std::string> Without(const std::multiset<std::string>& all, const std::multiset<std::string>& others) {
    std::multiset<std::string> rest;
    std::ranges::set_difference(all, others, std::inserter(rest, rest.end()));
    return rest;
}

// The number of a lost building or animal is free again, a yard no longer lists a lost animal, a tree that has lost its
// job has all its fruit, and a player without energy is offered some. The wait for the next video runs on.
bool IsConsequence(std::string_view value) {
    return std::ranges::any_of(std::array{"/fid/", "/max =", "/un/", "/lv =", "en_offers/iu =", "ads/last ="},
                               [&](const char* part) { return value.find(part) != std::string_view::npos; });
}

SDK::ProfileDictionary SoundProfile() {
    if (SDK::Player::GetLastLoadedProfile().empty()) throw Failure("No profile was loaded at the start: restart first");
    return SDK::Player::GetLastLoadedProfile();
}

}  // namespace

void ProfileSpoiler::DamageRecords() const {
    const auto reload = [&](const SDK::ProfileDictionary& profile) {
        Load(profile);
        SDK::Player::Current()->Save(true);
        std::multiset<std::string> values;
        for (const auto& [key, text] : SDK::Player::GetLastLoadedProfile()) {
            if (!text.starts_with('{')) continue;
            Value section = Json::ReadLeniently(text);
            Collect(section, key, values);
        }
        return values;
    };
    int told = 0;
    Subscriptions listening;
    listening.Add(SDK::JSONHelper::OnDamage, nullptr, [&told] { ++told; });
    reload(SoundProfile());
    const SDK::ProfileDictionary sound = SoundProfile();
    const std::multiset<std::string> expected = reload(sound);
    std::vector<std::pair<std::string, std::multiset<std::string>>> losses;  // by the path of the damaged records
    std::vector<std::pair<std::string, std::multiset<std::string>>> untold;  // what is lost without a report
    for (const auto& [key, text] : sound) {
        if (!text.starts_with('{')) continue;
        std::set<std::string> paths;
        Value section = Json::ReadLeniently(text);
        Visit(section, key, [&](const Value& value, const std::string& path) {
            if (IsContainer(value)) paths.insert(path);
            return true;
        });
        for (const std::string& path : paths) {
            for (const int first : {0, 1}) {
                Value damaged = Json::ReadLeniently(text);
                const std::multiset<std::string> lost = Damage(damaged, key, path, first);
                if (lost.empty()) continue;
                SDK::ProfileDictionary profile = sound;
                profile[key] = Json::Write(damaged);
                told = 0;
                const std::multiset<std::string> values = reload(profile);
                losses.emplace_back(path, Without(Without(expected, lost), values));
                if (told == 0) untold.emplace_back(path, Without(lost, values));
            }
        }
    }
    // Some values change in every load, such as the places of animals that walk about.
    const std::multiset<std::string> changing = Without(expected, reload(sound));
    std::string report;
    for (const auto& [path, missing] : losses) {
        for (const std::string& value : Without(missing, changing)) {
            if (!IsConsequence(value)) report += fmt::format("\n  {} after damage in {}", value, path);
        }
    }
    for (const auto& [path, missing] : untold) {
        for (const std::string& value : Without(missing, changing)) {
            report += fmt::format("\n  {} without a report of the damage in {}", value, path);
        }
    }
    if (losses.empty()) throw Failure("The profile has no records");
    if (!report.empty()) throw Failure("Damage costs more than it should:" + report);
}

void ProfileSpoiler::Run(int rounds) {
    const SDK::ProfileDictionary sound = SoundProfile();
    for (int round = 0; round < rounds; ++round) {
        for (const auto& [key, text] : sound) {
            SDK::ProfileDictionary profile = sound;
            // A large section would never get past its first bad value if a large share of it were spoiled.
            const float share = std::min(0.5f, random.Between(60, 400) / static_cast<float>(text.size() + 1));
            profile[key] = text.starts_with('{') ? Json::Write(Spoiled(Json::ReadLeniently(text), share, random))
                                                 : std::string(random.Pick(Hostile));
            fmt::print("Spoiling {}\n", key);
            std::fflush(stdout);
            Load(profile);
        }
    }
    Load(sound);
    if (!SDK::Player::Current()->Loaded()) throw Failure("The sound profile no longer loads");
}

void ProfileSpoiler::Load(const SDK::ProfileDictionary& profile) const {
    constexpr double Limit = 30, Step = 0.1;
    const RoutineRef<> loading = SDK::PlayerSceneManager::Load(profile);
    for (double waited = 0; loading.IsRunning(); waited += Step) {
        if (waited > Limit) throw Failure("The load doesn't end");
        pass(Step);
    }
    pass(1.1);  // Much of the game's work runs once a second.
}

}  // namespace Try
