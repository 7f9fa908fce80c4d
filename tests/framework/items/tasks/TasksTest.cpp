/*
 * Checks the store that holds the player's quests, from handing them out through saving, repair
 * and exchange to their end. Quests enter through AddQuest, either from a generator or from saved
 * JSON, and leave by being completed, cancelled or rejected. QuestHelper trades the requested
 * items for the rewards and reports through callbacks. TaskGroupTest adds a group that ties three
 * sub tasks to a main task in the same store, so that changes in one reach the others.
 */
#include "items/tasks/Tasks.h"

#include "items/tasks/TaskGroup.h"
#include "items/tasks/TestTasks.h"
#include "player/conditions/QuestProgress.h"

namespace Tolvar::SDK {
namespace {

class TaskStoreTest : public testing::Test {
protected:
    // A price of 60 makes a random quest ask for 3 breads and pay 60 coins. The generator "story"
    // has premade quests with conditions, and "empty" has nothing to offer.
    TestTasks test{R"({"all/": {
        "settings": {"TaskPrice": 60, "ItemDropProbability": -1, "CurrencyRewards": [{"Type": "items#coin"}]},
        "story": {"id": 0, "RequestList": {"SourceList": [{"Items": ["items#bread"]}]}, "PremadeQuests": [
            {"ID": 2, "Tasks": ["items#cake 2"], "Rewards": ["items#wood 40"]},
            {"ID": 3, "PreviousQuests": [2], "RequiredQuests": [7], "IsSkipable": false, "Tasks": ["items#axe"]},
            {"ID": 4, "Level": 5, "Tasks": ["items#wood"]}]},
        "random": {"id": 1, "RequestList": {"SourceList": [{"Items": ["items#bread"]}]}},
        "empty": {"id": 2}}})"};
    // Must be declared after test, which creates the store it refers to.
    Tasks& store = test.Store();

    Shared<QuestInfo> Add(const char* generator) { return store.AddQuest(test.Generator(generator)); }
    Shared<QuestInfo> Restore(const char* json) { return store.AddQuest(Json::Read(json).To<Shared<JsonObject>>()); }
};

TEST_F(TaskStoreTest, HandsOutPremadeTasksOnceAndInOrder) {
    auto progress = QuestProgress::State::NotStarted;
    // The lambda refers to the local variable, so assigning to progress later changes the answer.
    QuestProgress::OnStateRequested.Add(&store, [&] { return progress; });
    // Cancelling gives a premade quest back, so the next call hands out the same one again.
    EXPECT_TRUE(store.QuestCancel(Add("story")));
    const Shared<QuestInfo> first = Add("story");
    EXPECT_EQ(first->ComplexID(), 65538);
    // Quest 2 is taken, 3 waits for 2 and 7, and 4 needs level 5. The generator falls back on its
    // request list, whose quests have the ID -1.
    EXPECT_EQ(Add("story")->ID, -1);

    EXPECT_TRUE(store.QuestReject(first));
    test.Reload();
    EXPECT_THAT(store.ActiveQuests(), testing::IsEmpty());
    // Unlike a cancelled quest, a rejected one counts as handed out, and this survives the reload.
    EXPECT_EQ(Add("story")->ID, -1);
    progress = QuestProgress::State::Playing;
    const Shared<QuestInfo> second = Add("story");
    EXPECT_EQ(second->ID, 3);
    // Quest 3 has IsSkipable set to false, so it cannot be rejected.
    EXPECT_FALSE(store.QuestReject(second));
    test.SetLevel(5);
    EXPECT_EQ(Add("story")->ID, 4);

    test.Load({});
    EXPECT_EQ(Add("story")->ID, 2);
}

TEST_F(TaskStoreTest, ReportsRequestedItemsAndCompletions) {
    int completions = 0;
    Tasks::OnGlobalQuestComplete.Add(&store, [&] { ++completions; });
    test.Step();
    const Shared<QuestInfo> quest = Add("random");
    Add("random");
    store.AddQuest(quest);
    // Two quests ask for 3 breads each. Adding the same quest again does not count it twice, which
    // would give 9.
    EXPECT_EQ(test.Items().GetItemRequested(test.ID("bread")), 6);

    // Silent completes the quest without raising the event; CallQuestComplete raises it
    // afterwards.
    store.QuestComplete(quest, Tasks::Notify::Silent);
    EXPECT_EQ(completions, 0);
    store.CallQuestComplete(quest);
    EXPECT_EQ(completions, 1);
    EXPECT_EQ(test.Items().GetItemRequested(test.ID("bread")), 3);
}

TEST_F(TaskStoreTest, AddQuestsStopsWhenTheGeneratorRunsOut) {
    EXPECT_THAT(store.AddQuests(test.Generator("empty"), 3), testing::IsEmpty());
    const Tasks::QuestList added = store.AddQuests(test.Generator("story"), 3);
    ASSERT_EQ(added.size(), 3u);
    EXPECT_EQ(added[0]->ID, 2);
    // Quest 3 is still locked, so after the one premade quest the list fills the remaining places.
    EXPECT_EQ(added[1]->ID, -1);
}

TEST_F(TaskStoreTest, SavesAndRestoresTasks) {
    const Shared<QuestInfo> random = Add("random"), premade = Add("story");
    random->questGiver = 2;
    random->time = Deadline::In(5);
    premade->time = Deadline::In(0);
    // A random quest cannot be looked up again, so its items are saved in full. The deadline is
    // saved as a moment on the clock, not as the 5 seconds left.
    EXPECT_EQ(Json::Write(random->Serialize()), R"({"ow":1,"g":2,"st":"Active","tm":1000005,"task":[{"n":8,"c":"3"}],)"
                                                R"("rew":[{"n":0,"c":"60","v":"Normal"}]})");
    // A premade quest needs just its ID and its generator, as the database knows the rest. A
    // deadline of 0 seconds is left out.
    EXPECT_EQ(Json::Write(premade->Serialize()), R"({"id":2,"ow":0,"st":"Active"})");
    test.Reload();
    for (const Shared<QuestInfo>& quest : {random, premade}) {
        EXPECT_EQ(store.AddQuest(quest->Serialize())->ToString(), quest->ToString());
    }
    EXPECT_TRUE(Restore(R"({"st": 3})")->IsComplete());
    // The completed quest is returned but does not join the active ones.
    EXPECT_EQ(store.ActiveQuests().size(), 2u);
}

TEST_F(TaskStoreTest, RepairsSavedTasksThatNameUnknownThings) {
    // Generator 1 can ask for bread alone, so bread takes the place of what cannot be restored,
    // one piece at a time.
    EXPECT_EQ(Names(Restore(R"({"ow": 1, "task": [{"n": 99, "c": 7}, 5, {"n": 5, "c": 2}]})")->TaskItems()),
              "bread x1, bread x1");
    EXPECT_THAT(test.TakeLog(), testing::StartsWith("The save is damaged"));
    EXPECT_FALSE(Restore(R"({"id": 9, "ow": 0})"));
    EXPECT_EQ(test.TakeLog(), "Premade quest not found");
    // No generator 50 exists to offer a replacement, so the quest comes back invalid. A missing
    // premade quest, as above, gives null instead.
    EXPECT_FALSE(Restore(R"({"ow": 50, "task": [{"n": 99, "c": 1}]})")->IsValid());
    EXPECT_THAT(test.TakeLog(), testing::StartsWith("Unknown item with ID 99 in task at pos 0"));
}

TEST_F(TaskStoreTest, TasksThatCannotBeRepairedAreHarmless) {
    // Errors with this text are expected here and must not fail the test.
    test.AllowErrors("with ID");
    const Shared<QuestInfo> unknownPrice = Restore(R"({"ow": 50, "task": [{"n": 99, "c": 1}]})");
    EXPECT_FALSE(unknownPrice->Ready());
    EXPECT_THAT(unknownPrice->GetLabel(), testing::StartsWith("Quest [-1] [ tasks: "));
    std::string results;
    const QuestHelper::Exchange exchange{.onSuccess = Action<>(&store, [&] { results += "paid "; }),
                                         .onReject = Action<>(&store, [&] { results += "rejected "; })};
    // An unknown item cannot be paid, so the exchange is rejected and does not crash.
    QuestHelper::TryExchangeItems(*unknownPrice, exchange);

    const auto unknownReward =
        fmt::format(R"({{"rew": [{{"n": 99, "c": 1}}, {{"n": 9, "c": 1}}, {{"n": {}, "c": 4}}]}})", test.ID("coin"));
    // This quest asks for nothing and is paid at once. The unknown reward does not keep the coins
    // from arriving.
    QuestHelper::TryExchangeItems(*Restore(unknownReward.c_str()), exchange);
    EXPECT_EQ(results, "rejected paid ");
    EXPECT_EQ(test.Count("coin"), 4);
}

TEST_F(TaskStoreTest, ExchangesItemsOnlyIfTheRewardsFit) {
    const Shared<QuestInfo> quest = Add("story");
    test.Add("cake", 2);
    ASSERT_TRUE(quest->Ready());
    std::string results;
    const auto exchange = [&](ProcessMethod method) {
        QuestHelper::TryExchangeItems(*quest, {.onSuccess = Action<>(&store, [&] { results += "paid "; }),
                                               .onReject = Action<>(&store, [&] { results += "rejected "; }),
                                               .method = method});
    };
    // The 40 wood do not fit. The check comes before the payment, so the cakes are still there;
    // NoCheck trades in spite of it.
    exchange(ProcessMethod::Reject);
    EXPECT_EQ(test.Count("cake"), 2);
    exchange(ProcessMethod::NoCheck);
    EXPECT_EQ(results, "rejected paid ");
    EXPECT_EQ(test.Count("cake"), 0);
    EXPECT_EQ(test.Count("wood"), 40);
}

class TaskGroupTest : public TaskStoreTest {
protected:
    // A user without a generator or tasks of its own, so the sub tasks come from the generator
    // named in the group's JSON.
    struct Board final : Counted, ITaskUserEx {
        Ref<TaskData> GetTaskGenerator() const override { return nullptr; }
        std::vector<Shared<QuestInfo>> GetTasks() const override { return {}; }
    };

    TaskGroupTest() {
        test.Fill(*group, R"({"taskGenerator": "tasks#random"})");
        // Init creates the sub tasks and so must follow Fill, which names their generator. The
        // main task exists by then, as members are initialised before this body runs.
        group->Init(Ref<Board>(board), main);
    }

    Shared<Board> board = MakeShared<Board>();
    Shared<TaskGroup> group = MakeShared<TaskGroup>();
    Shared<QuestInfo> main = Add("random");
};

TEST_F(TaskGroupTest, TheMainTaskIsPendingAfterTheLastSubTask) {
    ASSERT_EQ(group->GetTasks().size(), 3u);
    for (const Shared<QuestInfo>& task : group->GetTasks()) {
        EXPECT_EQ(main->State(), QuestState::Active);
        store.QuestComplete(task);
    }
    // The last sub task makes the main task Pending, not complete; it still has to be completed
    // itself.
    EXPECT_EQ(main->State(), QuestState::Pending);
}

TEST_F(TaskGroupTest, CompletingTheMainTaskCompletesTheSubTasks) {
    store.QuestComplete(main);
    EXPECT_THAT(store.ActiveQuests(), testing::IsEmpty());
    EXPECT_TRUE(main->IsComplete());
}

TEST_F(TaskGroupTest, ADroppedMainTaskClosesTheSubTasksAtTheirNextChange) {
    int drops = 0;
    group->OnDropRequest.Add(&store, [&] { ++drops; });
    store.QuestCancel(main);
    // Cancelling the main task does not touch the sub tasks yet. The group notices at the next
    // change of one, then closes the rest, lets go of the main task and asks once to be dropped.
    EXPECT_EQ(store.ActiveQuests().size(), 3u);
    store.QuestComplete(group->GetTasks()[0]);
    EXPECT_THAT(store.ActiveQuests(), testing::IsEmpty());
    EXPECT_FALSE(group->MainTask());
    EXPECT_EQ(drops, 1);
}

TEST_F(TaskGroupTest, ForwardsTheUsersEventsUntilItIsStopped) {
    int rewards = 0;
    group->OnTakeReward.Add(&store, [&] { ++rewards; });
    board->OnTakeReward.Raise(*board, *main);
    board->OnTakeReward.Raise(*board, *group->GetTasks()[0]);
    group->DeInit();
    board->OnTakeReward.Raise(*board, *main);
    EXPECT_EQ(rewards, 1);
    // DeInit removes the sub tasks from the store but leaves the main task active.
    EXPECT_THAT(store.ActiveQuests(), testing::ElementsAre(main));
}

}  // namespace
}  // namespace Tolvar::SDK
