#pragma once

#include "items/inventory/PlayerItems.h"
#include "progression/quests/QuestLogic.h"
#include "progression/quests/QuestManager.h"
#include "progression/TestStages.h"

namespace Tolvar::SDK {

/// A town whose quests are written as content. They are all in one group, unless `groups` says otherwise.
class TestQuests : public TestStages {
public:
    using TestStages::TestStages;

    /// Installs the quest records and reloads the profile, which starts them.
    void Install(const std::string& records, const std::string& groups = R"({"category": "story", "MaxActive": 3})") {
        AddDatabase("quests",
                    R"({"type": "QuestDatabase", "records": {"story/": {"settings": {"category": "story"}, )" +
                        records + "}}}");
        Fill(Manager(), R"({"isEnabled": true, "QuestGroups": [)" + groups + "]}");
        Reload();
    }
    /// Writes a template whose acts hold the given stages, for a record's "holder". `fields` are those of every act.
    void WriteActs(const std::string& id, const std::vector<std::vector<std::string>>& acts,
                   const std::string& fields = "") const {
        std::vector<std::string> children;
        for (const std::vector<std::string>& stages : acts) {
            children.push_back(
                fmt::format(R"({{"name": "act", "components": [{{"type": "QuestActions"{}{}}}], "children": [{}]}})",
                            fields.empty() ? "" : ", ", fields, fmt::join(stages, ", ")));
        }
        Write(id + ".json",
              fmt::format(R"({{"object": {{"components": [{{"type": "QuestActionsOrder"}}], "children": [{}]}}}})",
                          fmt::join(children, ", ")));
    }
    /// Returns a record that pays 10 coins for one objective, by default for collecting 2 wood.
    static std::string Simple(const std::string& name, int id, const std::string& fields = "",
                              const std::string& objective = R"("type": "QuestLogicCollect", "Item": "items#wood 2")") {
        return fmt::format(R"("{}": {{"id": {}, "Reward": ["items#coin 10"], "objectives": [{{{}}}]{}{}}})", name, id,
                           objective, fields.empty() ? "" : ", ", fields);
    }

    static QuestManager& Manager() { return *QuestManager::Current(); }
    static Ref<QuestData> Quest(std::string_view name) { return QuestDatabase::Instance()->Get(name); }
    static Ref<QuestActionsOrder> Running(std::string_view name) { return Manager().GetActive(Quest(name)); }
    /// Returns the names of the running quests, separated by spaces.
    static std::string RunningNames() {
        std::string names;
        for (const Shared<QuestList>& group : Manager().AllQuests) {
            for (const auto& order : group->GetCurrents()) names += (names.empty() ? "" : " ") + order->Name();
        }
        return names;
    }
    /// Returns the progress of the current act's first objective, such as "1/2".
    static std::string Progress(std::string_view name) {
        const QuestActions::Objective objective = Running(name)->Active()->GetObjectives().at(0);
        return fmt::format("{}/{}", objective.Progress(), objective.MaxProgress);
    }
    /// Claims the reward and waits for the act to end.
    bool Claim(std::string_view name) {
        const bool isClaimed = Manager().GetReward(Running(name));
        Step(10);
        return isClaimed;
    }

    /// Adds items, or removes them if `count` is negative.
    static void Give(std::string_view item, double count) {
        PlayerItems& items = *PlayerItems::Current();
        const int id = TestItems::Record(item)->ID();
        EXPECT_TRUE(count < 0 ? items.RemoveItem(id, -count)
                              : items.AddItem(id, count, nullptr, ProcessMethod::NoCheck));
    }
    static double Held(std::string_view item) { return PlayerItems::Current()->ItemCount(item); }
};

}  // namespace Tolvar::SDK
