#include "try/ProfileSpoiler.h"

#include <cstdio>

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

}  // namespace

void ProfileSpoiler::Run(int rounds) {
    const SDK::ProfileDictionary sound = SDK::Player::GetLastLoadedProfile();
    if (sound.empty()) throw Failure("No profile was loaded at the start: restart first");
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
