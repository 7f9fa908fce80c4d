#pragma once

#include "engine/assets/ContentFolders.h"
#include "engine/text/Split.h"
#include "entities/production/TestProduction.h"
#include "progression/achievements/AchievementManager.h"
#include "progression/Types.h"

namespace Tolvar::SDK {

/// A town with producers and achievements. The manager's events are written to a journal.
class TestAchievements : public testing::Test, public TestProduction {
protected:
    TestAchievements() : TestProduction(RegisterProgressionTypes) {
        const std::string shipped(SplitAt(ContentFolders::Shipped(), ':').first);
        Write("observer.json", Files::ReadText(shipped + "/achievements/observer.json"));
        for (const auto& [event, name] : {std::pair{&AchievementManager::OnStepsChanged, "steps"},
                                          {&AchievementManager::OnRewardReady, "ready"},
                                          {&AchievementManager::OnRewardReceived, "received"},
                                          {&AchievementManager::OnUnlocked, "unlocked"},
                                          {&AchievementManager::OnCompleted, "completed"}}) {
            event->Add(&Manager(), [this, name] { journal += (journal.empty() ? "" : " ") + std::string(name); });
        }
    }

    /// Creates the achievements 0, 1 and so on, each from the fields of its record, and loads a new profile.
    void Define(const std::vector<std::string>& records, const std::string& settings = R"("appearLevel": 1)") {
        std::vector<std::string> named, ids;
        for (const std::string& fields : records) {
            ids.push_back(std::to_string(ids.size()));
            named.push_back(fmt::format(R"("a{0}": {{"id": {0}, {1}}})", ids.back(), fields));
        }
        AddDatabase("achievements",
                    fmt::format(R"({{"type": "AchievementDatabase", "records": {{{}}}}})", fmt::join(named, ", ")));
        Fill(Manager(), fmt::format(R"({{"achievementIds": [{}], {}}})", fmt::join(ids, ", "), settings));
        Load({});
    }
    /// Returns the fields of a record whose observer has these components in its success list.
    std::string Observing(const std::string& success, const std::string& levels = R"([{"goal": 1000}])",
                          const std::string& moreFields = R"("name": "holder")") {
        const std::string id = "holder" + std::to_string(holders++);
        Write(id + ".json",
              fmt::format(R"({{"object": {{"template": "observer", {}, "children": [{{"components": [{}]}}]}}}})",
                          moreFields, success));
        return fmt::format(R"("holder": "{}", "levels": {})", id, levels);
    }

    static AchievementManager& Manager() { return *AchievementManager::Current(); }
    static Achievement& Number(int id) { return *Manager().GetAchievement(id); }
    /// Formats the saved state as "STEPS LEVEL REWARDED".
    static std::string StateOf(int id) {
        const Shared<JsonObject> saved = Number(id).Serialize();
        return fmt::format("{} {} {}", saved->Get("stp").To<int>(), saved->Get("lvl").To<int>(),
                           saved->Get("rew").To<int>());
    }
    std::string TakeJournal() { return std::exchange(journal, {}); }

    /// Three levels with a count that runs on, and a reward for each.
    static constexpr const char* Medals = R"("levels": [{"goal": 10, "reward": ["items#coin 1"]},
        {"goal": 50, "initSteps": 10, "reward": ["items#coin 10"]},
        {"goal": 100, "initSteps": 50, "reward": ["items#coin 100", "items#wood 5"]}])";

private:
    std::string journal;
    int holders = 0;
};

}  // namespace Tolvar::SDK
