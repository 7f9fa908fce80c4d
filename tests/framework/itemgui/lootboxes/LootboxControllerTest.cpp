/*
 * Opens lootboxes without any window, so rewards go straight into the inventory and the callbacks
 * run at once. The tests cover premade rewards, the bonus and its effect, refusal and imitation.
 * The last one drives CCLootboxForTasksCompletion, which counts completed tasks on an entity,
 * opens a box when a count is full and saves its counters.
 */
#include "itemgui/lootboxes/CCLootboxForTasksCompletion.h"
#include "itemgui/lootboxes/TestLootboxes.h"
#include "items/tasks/ITaskUser.h"
#include "items/tasks/QuestInfo.h"
#include "player/effects/PlayerEffects.h"

namespace Tolvar::SDK {
namespace {

// An entity that can announce completed requests. It is registered by name so that a record can
// choose it as its behaviour.
class LootboxOrderBoard final : public EntityBase, public IOnRequestCompleteController {
public:
    static void Describe(TypeBuilder<LootboxOrderBoard>& type) { type.Name("LootboxOrderBoard").Base<EntityBase>(); }
};

TEST(LootboxController, GivesPremadeRewardsInTurnAndCollectsAtOnceWithoutAWindow) {
    TestLootboxes town;
    // There is no box 7, so opening it fails without giving anything.
    EXPECT_FALSE(LootboxBuilder(7).TryOpen());
    // The two openings use up the premade rewards in order, first 5 coins and then 2 gems.
    EXPECT_TRUE(LootboxBuilder(0).TryOpen());
    EXPECT_TRUE(LootboxBuilder(0).TryOpen());
    EXPECT_EQ(town.Count("coin"), 5);
    EXPECT_EQ(town.Count("gem"), 2);
    EXPECT_EQ(town.Count("bread"), 0) << "the bonus needs its effect";

    EXPECT_TRUE(town.OpenCoins(1, 10, 'a'));
    EXPECT_EQ(town.Count("coin"), 15);
    EXPECT_EQ(town.collected, "a");
}

TEST(LootboxController, AddsTheBonusWhileItsEffectIsActive) {
    TestLootboxes town;
    town.AddDatabase("effects", R"({"type": "EffectDatabase", "records": {"luck": {"id": 0, "value": "P"}}})");
    TestItems::Fill(*LootboxData::Instance(), R"({"bonusReward": "effects#luck"})");
    PlayerEffects::Current()->AddTimedEffect(*EffectDatabase::GetEntryByName("luck"), 1, 100);
    EXPECT_TRUE(LootboxBuilder(0).TryOpen());
    EXPECT_EQ(town.Count("coin"), 5);
    EXPECT_EQ(town.Count("bread"), 1);
}

TEST(LootboxController, AnnouncesOnlyBoxesThatFitAndImitatesWithTheBonusAlone) {
    TestLootboxes town;
    int announced = 0;
    LootboxController::OnOpen.Add(&town.Items(), [&] { ++announced; });
    // The preset 31 wood doesn't fit, and Reject refuses the whole box instead of giving a part. A
    // refused box must not be announced.
    EXPECT_FALSE(
        LootboxController::TryOpen(1, {.addMethod = ProcessMethod::Reject, .presetReward = {town.Some("wood", 31)}}));
    EXPECT_EQ(announced, 0);
    // An imitated opening is announced and gives the bonus bread, but leaves out the main reward
    // of 5 coins.
    EXPECT_TRUE(LootboxBuilder(0).SetImitate(true).TryOpen());
    EXPECT_EQ(announced, 1);
    EXPECT_EQ(town.Count("wood") + town.Count("coin"), 0);
    EXPECT_EQ(town.Count("bread"), 1);
}

TEST(CCLootboxForTasksCompletion, CountsByGeneratorAndRestoresItsCounters) {
    TestLootboxes town("{}", R"({"house": {"id": 1, "behaviour": {"type": "LootboxOrderBoard", "customComponents": [
        {"type": "CCLootboxForTasksCompletion", "settings": [
            {"taskId": 4, "lootboxId": 0, "tasksToOpen": 2}, {"lootboxId": 99, "tasksToOpen": 3}]}]}}})",
                       [] {
                           // This function replaces the default registration, so it has to repeat
                           // it. The board must be known before the record that names it is read.
                           RegisterItemGuiTypes();
                           Type::Register<LootboxOrderBoard>();
                       });
    auto& board = dynamic_cast<LootboxOrderBoard&>(town.Make("house"));
    auto& counting = dynamic_cast<CCLootboxForTasksCompletion&>(*board.Components().front());
    const auto complete = [&](int generator, int times) {
        const auto task = MakeShared<QuestInfo>();
        task->OwnerID = generator;
        for (int i = 0; i < times; ++i) board.OnRequestComplete.Raise(board, *task);
    };
    // The second completion fills the count of 2 and opens box 0 for 5 coins. The third starts
    // over at 1, so the gems of a second box don't come.
    complete(4, 3);
    complete(8, 300);  // Its lootbox doesn't exist, so the count only grows.
    EXPECT_EQ(town.Count("coin"), 5);
    EXPECT_EQ(town.Count("gem"), 0);

    const Shared<JsonObject> saved = counting.Serialize();
    counting.DeInit();
    counting.Deserialize(saved);
    EXPECT_EQ(counting.Counters()[0].TasksCurrent, 1);
    // The count stops at 255 instead of wrapping around after 300 completions.
    EXPECT_EQ(counting.Counters()[1].TasksCurrent, 255);
    town.AllowErrors("The save is damaged");
    // Entries that aren't objects, lack a task id or name an unknown one are passed over. The
    // entry for task 4 has no count, which resets that counter to 0, while the other keeps its
    // 255.
    counting.Deserialize(Shared(Json::Read(R"({"cd": [7, {"tc": 9}, {"tid": 5, "tc": 9}, {"tid": 4}]})").Map()));
    EXPECT_EQ(counting.Counters()[0].TasksCurrent, 0);
    EXPECT_EQ(counting.Counters()[1].TasksCurrent, 255);
}

}  // namespace

}  // namespace Tolvar::SDK
