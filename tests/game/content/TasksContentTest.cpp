/*
 * Generates requests, prizes and train crates from the shipped content and judges them by rules of
 * sense instead of fixed values, since they are random. One test weighs the train's pay against
 * its goods, the other runs the generators at levels 1 to 30 with known seeds. Both set the level
 * first, then let time pass and step once before they generate.
 */
#include <set>

#include "engine/chance/Random.h"
#include "entities/base/EntityData.h"
#include "entities/production/ComponentJobQueue.h"
#include "game/content/TestShippedContent.h"
#include "items/tasks/Tasks.h"

namespace Tolvar::SDK {
namespace {

// Collects the recipes of all entity records up to and including this level; an item with several
// recipes appears once.
std::set<int> ItemsMadeAtLevel(int level) {
    std::set<int> ids;
    for (const Ref<EntityData>& record : EntityDatabase::Instance()->Entries()) {
        for (const Shared<ItemCraftData>& recipe : record->GetData<ComponentJobQueueData>()->RecipeList) {
            if (recipe->Level <= level) ids.insert(recipe->Item.ID());
        }
    }
    return ids;
}

// Returns what is wrong with a request, or an empty string.
std::string FaultOf(const QuestInfo& quest, const std::set<int>& made) {
    constexpr double SmallestStorage = 40;
    double count = 0, sellingPrice = 0, coins = 0;
    for (const Shared<Item>& item : quest.TaskItems()) {
        if (!made.contains(item->ID())) return "an item can't be made yet";
        count += item->Count();
        sellingPrice += item->Count() * item->Data()->BasicPrice;
    }
    for (const Shared<Item>& reward : quest.RewardItems()) {
        if (reward->Data() == Item::Coin()) coins += reward->Count();
    }
    if (count < 1 || count > SmallestStorage) return "it is empty or doesn't fit the barn";
    // Pay equal to the selling price is a fault too: goods worth 100 need more than 100 coins.
    // Rewards other than coins don't count here.
    return coins > sellingPrice ? "" : "selling pays more";
}

// Experience is left out, so a reward's worth is that of its coins and goods.
double WorthOf(const ItemList& items) {
    double worth = 0;
    for (const Shared<Item>& item : items) {
        if (item->Data() != Item::Experience()) worth += item->Count() * item->Data()->BasicPrice;
    }
    return worth;
}

TEST(TasksContent, TheTrainPaysSomewhatMoreThanItsGoodsAreWorth) {
    TestShippedContent test;
    const Ref<TaskData> crates = TaskDatabase::Instance()->Get("train-crates");
    for (const int level : {10, 13, 16}) {
        test.Get().SetLevel(level);
        test.PassTime(4);  // lets the cached parses expire
        test.Step();
        double goods = 0, pay = 0;
        for (int i = 0; i < 200; ++i) {
            for (const Shared<QuestInfo>& crate : crates->GenerateMulti()) {
                goods += WorthOf(crate->TaskItems());
                pay += WorthOf(crate->RewardItems());
            }
        }
        // The sums of 200 batches are compared, so one lucky crate hardly matters: pay of 1200 for
        // goods of 1000 gives 1.2 and passes, 1000 for 1000 doesn't.
        EXPECT_THAT(pay / goods, testing::AllOf(testing::Gt(1.05), testing::Lt(1.5))) << "level " << level;
    }
}

TEST(TasksContent, RequestsAreSensibleAndPrizesNeverEmptyAtEveryLevel) {
    TestShippedContent test;
    const TaskDatabase& database = *TaskDatabase::Instance();
    const auto& requests = database.GetByCategory(Database::GetCategoryHash("requests"));
    const auto& prizes = database.GetByCategory(Database::GetCategoryHash("prizes"));
    // Without generators the loops below would pass without checking anything of theirs.
    ASSERT_FALSE(requests.empty() || prizes.empty());
    for (int level = 1; level <= 30; ++level) {
        test.Get().SetLevel(level);
        test.PassTime(4);  // lets the cached parses expire
        test.Step();
        const std::set<int> made = ItemsMadeAtLevel(level);
        for (uint64_t seed = 0; seed < 40; ++seed) {
            // Seeded anew for each run so that a failure can be repeated. Levels stay below 100,
            // so no two runs share a seed: seed 3 at level 7 gives 307.
            Random::Shared() = Random(seed * 100 + level);
            for (const Ref<TaskData>& generator : requests) {
                const Shared<QuestInfo> quest = generator->Generate();
                ASSERT_EQ(FaultOf(*quest, made), "")
                    << generator->Name() << ", level " << level << ": " << quest->ToString();
            }
            for (const Ref<TaskData>& generator : prizes) {
                ASSERT_FALSE(generator->Generate()->Rewards.empty()) << generator->Name() << ", level " << level;
            }
            // An argument that a formula isn't given is logged as an error.
            for (const Ref<TaskData>& generator : database.Entries()) generator->Generate();
        }
    }
}

}  // namespace
}  // namespace Tolvar::SDK
