/*
 * Runs quest 1 through its life and compares what the quest conditions say at four points: before
 * it begins, in its first act, in its second act and after it. A test builds a condition, fills it
 * from JSON and starts it, and only then lets Trace drive the quest and record the answers as a
 * string. Trace moves the quest forward for good, so each case makes its own TwoQuests.
 */
#include "progression/quests/QuestConditions.h"

#include "core/runtime/Messages.h"
#include "engine/graphs/Graph.h"
#include "progression/quests/ConditionVisible.h"
#include "progression/TestQuests.h"

namespace Tolvar::SDK {
namespace {

/// Quest 1 is on offer and has two acts. Quest 2 follows it.
class TwoQuests : public TestQuests {
public:
    TwoQuests() {
        // Each act holds one waiting stage and the quest has no reward, so completing "second"
        // ends it without a claim.
        WriteActs("acts", {{Waiting("first")}, {Waiting("second")}});
        Install(R"("a": {"id": 1, "holder": "acts", "UsePending": true},)" +
                Simple("b", 2, R"("RequiredQuests": ["#a"])"));
    }

    /// Returns what `isTrue` says before quest 1, in each of its acts, and after it, as in "-+++".
    std::string Trace(const std::function<bool()>& isTrue) {
        std::string trace;
        const auto note = [&] { trace += isTrue() ? '+' : '-'; };
        note();
        // Quest 1 uses UsePending and doesn't begin by itself, which is why the first note still
        // sees it unstarted. This call accepts the offer.
        Manager().QuestPendingBegin();
        note();
        Named(*Running("a"), "first").Complete();
        note();
        // Passing the last act completes quest 1, and that meets the requirement of quest 2, so
        // both changes show in the last note.
        Named(*Running("a"), "second").Complete();
        note();
        return trace;
    }
};

struct QuestConditionCase {
    const char *type, *fields, *trace;
};

TEST(QuestConditions, ObservableConditionsFollowTheQuest) {
    for (const QuestConditionCase& c : {
             QuestConditionCase{"ConditionQuestBegin", R"({"QuestId": 1})", "-+++"},
             QuestConditionCase{"ConditionQuestPlaying", R"({"QuestId": 1})", "-++-"},
             QuestConditionCase{"ConditionQuestComplete", R"({"QuestId": 1})", "---+"},
             QuestConditionCase{"ConditionQuestStage", R"({"QuestID": 1})", "--++"},
             QuestConditionCase{"ConditionQuestBegin", R"({"QuestId": 99})", "----"},
         }) {
        SCOPED_TRACE(c.type);
        TwoQuests test;
        const Shared<Counted> made = Type::Find(c.type)->MakeCounted();
        test.Fill(*made, c.fields);
        auto& condition = dynamic_cast<ICondition&>(*made);
        condition.Init();
        EXPECT_EQ(test.Trace([&] { return condition.IsTrue(); }), c.trace);
    }
}

TEST(QuestConditions, UnlockConditionsAnnounceTheUnlockOnce) {
    for (const QuestConditionCase& c : {
             QuestConditionCase{"UnlockConditionQuests", R"({"QuestsStarted": [1]})", "-+++"},
             QuestConditionCase{"UnlockConditionQuests", R"({"QuestsComplete": [1], "QuestsStarted": [2]})", "---+"},
             QuestConditionCase{"UnlockConditionQuests", R"({"QuestsStarted": [1], "requiredLevel": 2})", "----"},
             QuestConditionCase{"UnlockConditionQuestStage", R"({"questID": 1})", "--++"},
         }) {
        SCOPED_TRACE(c.fields);
        TwoQuests test;
        const Shared<Counted> made = Type::Find(c.type)->MakeCounted();
        test.Fill(*made, c.fields);
        auto& condition = dynamic_cast<IUnlockCondition&>(*made);
        int unlocks = 0, messages = 0;
        condition.OnUnlocked().Add(&test.Get(), [&] { ++unlocks; });
        Messages::OnMessageShowRequested.Add(&test.Get(), [&] { ++messages; });
        EXPECT_FALSE(condition.Init({}));
        EXPECT_FALSE(condition.IsUnlocked(true));
        EXPECT_EQ(messages, 1);
        // Comparing with exactly 1 also catches a repeated announcement: a second unlock would
        // turn a later "+" back into "-".
        EXPECT_EQ(test.Trace([&] { return unlocks == 1; }), c.trace);
    }
}

TEST(QuestConditions, StagesWaitForTheQuest) {
    for (const QuestConditionCase& c : {
             QuestConditionCase{"TutorialConditionQuestStarted", R"("Quest": "quests#a")", "-+++"},
             QuestConditionCase{"TutorialConditionQuestComplete", R"("Quest": "quests#a")", "---+"},
             QuestConditionCase{"TutorialConditionQuestComplete", R"("Quest": "quests#a", "stageIndex": 1)", "--++"},
             QuestConditionCase{"TutorialConditionQuestComplete",
                                R"("Quest": "quests#a", "ExecuteAfterComplete": false)", "----"},
         }) {
        SCOPED_TRACE(c.fields);
        TwoQuests test;
        Tutorial& lesson = test.Lesson({test.Stage(c.type, "wait", c.fields)});
        lesson.Begin();
        // The lesson has a single stage, so it stops playing as soon as that stage lets go.
        EXPECT_EQ(test.Trace([&] { return !lesson.IsPlaying(); }), c.trace);
    }
}

TEST(ConditionVisible, FollowsTheConditionAlsoAfterALoad) {
    for (const bool showIf : {true, false}) {
        TwoQuests test;
        SceneObject& object = SceneObject::Create("button");
        // The object stays inactive until the fields are filled, so that the component is enabled
        // with its condition already in place.
        object.SetActive(false);
        test.Fill(object.Add<ConditionVisible>(),
                  fmt::format(R"({{"showIf": {}, "Conditions": {{"QuestsComplete": [1]}}}})", showIf));
        object.SetActive(true);
        // With showIf true the object is hidden for three notes and must still appear at the
        // fourth, so the component has to follow the quest while its own object is inactive.
        EXPECT_EQ(test.Trace([&] { return object.IsActive(); }), showIf ? "---+" : "+++-");
        // An empty profile takes the completion of quest 1 back, so the object returns to its
        // first state: hidden if showIf is true, shown if it is false.
        test.Load({});
        EXPECT_EQ(object.IsActive(), !showIf);
    }
}

TEST(QuestConditions, TheGraphConditionFollowsTheQuest) {
    for (const auto& [fields, trace] : {std::pair{R"({"QuestID": 1, "CheckType": "IsComplete"})", "---+"},
                                        {R"({"QuestID": 1, "CheckType": "IsPlaying"})", "-++-"},
                                        {R"({"QuestID": 1, "CheckType": "IsPlayingOrComplete"})", "-+++"},
                                        {R"({"QuestID": 99, "CheckType": "IsPlayingOrComplete"})", "----"},
                                        {R"({"QuestID": 1, "CheckType": "IsIgnoredInCommonCount"})", "----"}}) {
        SCOPED_TRACE(fields);
        TwoQuests test;
        const Owned<FlowGraph> graph = MakeOwned<FlowGraph>();
        const Shared<CheckQuestData> condition = MakeShared<CheckQuestData>();
        test.Fill(*condition, fields);
        condition->Enable(*graph);
        EXPECT_EQ(test.Trace([&] { return condition->Check(); }), trace);
    }
}

}  // namespace
}  // namespace Tolvar::SDK
