/*
 * Runs quest objectives in a small town whose producers really start, finish and hand over jobs. A
 * test installs quest "a" with one objective, changes items or runs jobs, and compares the
 * progress text or the claimable state. Saving and loading in the middle shows which part of an
 * objective is kept: its count, its goal or both. The player starts below level 2, which some
 * objectives wait for.
 */
#include "entities/production/ComponentJobQueue.h"
#include "entities/production/EntityProducer.h"
#include "progression/TestQuests.h"

namespace Tolvar::SDK {
namespace {

/// A town with two houses and a bakery.
class ObjectiveTown : public TestQuests {
public:
    ObjectiveTown() : TestQuests(Producers) {
        for (const char* record : {"house", "house", "bakery"}) Make(record).SetComplete(true);
    }
    /// Also starts a quest "a" with the given objective.
    explicit ObjectiveTown(const std::string& objective) : ObjectiveTown() { Install(Simple("a", 1, "", objective)); }

    // Looks the producer up anew at each call, so it stays valid after a reload has replaced the
    // entities. The cast throws if the record has no producer.
    static EntityProducer& First(std::string_view name) {
        return dynamic_cast<EntityProducer&>(*Registry().GetEntity(*TestEntities::Record(name)));
    }
    // Adds the job to the queue directly, so the bakery can start without any wood in the barn.
    static void StartJob(std::string_view name) { First(name).Jobs()->AddJob(*First(name).Jobs()->RecipeList.front()); }
    // Passes through start, finish and collection, so objectives that count any of these moments
    // see it.
    static void Produce(std::string_view name) {
        StartJob(name);
        First(name).Jobs()->DoCurrentJob();
        EXPECT_TRUE(First(name).TryCollect());
    }
    static bool IsClaimable() { return Manager().WouldPay(Running("a")); }

private:
    // The constructor doesn't build the palace, which lets tests name a producer that isn't in the
    // town.
    static constexpr const char* Producers = R"({"buildings/": {
        "settings": {"category": "buildings", "behaviour": "EntityBusiness"},
        "house": {"id": 1, "view": "views/house", "components": {"JOB": {
            "queueSlotsBasic": 4, "queueSlotsMax": 4, "recipeList": [{"item": "items#coin 30", "time": 10}]}}},
        "bakery": {"id": 2, "view": "views/house", "components": {"JOB": {
            "queueSlotsBasic": 4, "queueSlotsMax": 4,
            "recipeList": [{"item": "items#candy", "components": ["items#wood 2"], "time": 10}]}}},
        "palace": {"id": 3, "view": "views/house"}}})";
};

TEST(QuestLogicCollect, CountsByItsKind) {
    struct Case {
        const char *kind, *progress;
    };
    // Wood goes +4, -2 and +3. Collect adds the gains to 7, Store shows the 5 that are held, and
    // Spend counts the 2 taken away. The bread must not count, and the reload must not lose the
    // first part.
    for (const Case& c : {Case{"Collect", "7/10"}, Case{"Store", "5/10"}, Case{"Spend", "2/10"}}) {
        SCOPED_TRACE(c.kind);
        ObjectiveTown test(
            fmt::format(R"("type": "QuestLogicCollect", "QuestKind": "{}", "Item": "items#wood 10")", c.kind));
        test.Give("wood", 4);
        test.Give("wood", -2);
        test.Give("bread", 9);
        test.Reload();
        test.Give("wood", 3);
        EXPECT_EQ(test.Progress("a"), c.progress);
        EXPECT_FALSE(test.IsClaimable());
    }
}

TEST(QuestLogicCollect, CountsOnFromWhatIsHeldIfItWasSavedAsTheKindStore) {
    ObjectiveTown test(R"("type": "QuestLogicCollect", "Item": "items#wood 4")");
    test.Give("wood", 3);
    ProfileDictionary profile = test.Save();
    // The saved stage has an empty state without a count of its own, so the 3 wood in the barn
    // become the starting count.
    profile["qm"] = R"({"qst": {"s": [{"_i": 1, "s": 0, "da": [{"d": [{}], "h": 102}]}]}})";
    test.Load(profile);
    // The kind is now Collect: the loss doesn't lower the count, which would be 1/4 if it still
    // followed the barn.
    test.Give("wood", -2);
    EXPECT_EQ(test.Progress("a"), "3/4");
}

TEST(QuestLogicDoJob, CountsCollectionsAtItsKindAndPaysABonus) {
    // The palace is missing and the houses remain. Equal MinAdd and MaxAdd leave no room for
    // chance in the goal, and the entry for level 5 doesn't apply yet.
    ObjectiveTown test(R"("type": "QuestLogicDoJob", "EntityList": ["entities#palace", "entities#house"],
        "RewardPerAction": ["items#gem 0.5"], "Objectives": [{"MinAdd": 2, "MaxAdd": 2, "Koef": 0.5}, {"Level": 5, "MinAdd": 9}])");
    test.Produce("house");
    // The bakery isn't in the list, so its product leaves the count at 1.
    test.Produce("bakery");
    test.Reload();
    EXPECT_EQ(test.Progress("a"), "1/3");
    test.Produce("house");
    test.Produce("house");
    test.Claim("a");
    // Three actions at 0.5 gems make 1.5, which is paid as 2.
    EXPECT_EQ(test.Held("gem"), 2);
}

TEST(QuestLogicDoJob, ANewProfileDoesNotInheritProgress) {
    // BeginJob counts at the start of a job, so nothing has to be finished or collected. Both
    // buildings belong to the category.
    ObjectiveTown test(R"("type": "QuestLogicDoJob", "QuestKind": "ByCategory", "Category": "buildings",
        "Job": "BeginJob", "Objectives": [{"MinAdd": 3, "MaxAdd": 3}])");
    test.StartJob("house");
    test.StartJob("bakery");
    EXPECT_EQ(test.Progress("a"), "2/3");
    // The objective is used again for the new profile, and its old count of 2 must not stay in
    // memory.
    test.Load({});
    EXPECT_EQ(test.Progress("a"), "0/3");
}

TEST(QuestLogicDoJob, WithoutAnAvailableKindTheQuestIsAbandoned) {
    ObjectiveTown test(R"("type": "QuestLogicDoJob", "EntityList": ["entities#palace"], "Objectives": [{}])");
    // No listed producer exists, so the quest is closed instead of blocking the player, and no
    // coins are paid.
    EXPECT_TRUE(test.Manager().IsComplete(test.Quest("a")));
    EXPECT_EQ(test.Held("coin"), 0);
}

TEST(QuestLogicUseRecipe, CountsStartsAndIsReadyWithTheIngredients) {
    ObjectiveTown test(R"("type": "QuestLogicUseRecipe", "Item": "items#candy", "Count": 2)");
    // Belongs to the stage as it is before the reload, so it isn't used after that point.
    const QuestLogic& logic = *test.Running("a")->Active()->logic.front();
    EXPECT_FALSE(logic.IsProgressReady());
    // The recipe takes 2 wood, which is enough for one start though two are still to be done.
    test.Give("wood", 2);
    EXPECT_TRUE(logic.IsProgressReady());
    test.StartJob("bakery");
    // The house makes coins and not candy, so this start doesn't count.
    test.StartJob("house");
    test.Reload();
    EXPECT_EQ(test.Progress("a"), "1/2");
    test.StartJob("bakery");
    EXPECT_TRUE(test.IsClaimable());
}

TEST(QuestLogicCollectMoney, KeepsItsGoalWhenTheProducersAreGone) {
    ObjectiveTown test(R"("type": "QuestLogicCollectMoney", "ItemType": "items#coin", "Objectives": [{"Koef": 2}])");
    test.Give("coin", 70);
    // Spending doesn't reduce the 70 that were collected.
    test.Give("coin", -50);
    ProfileDictionary profile = test.Save();
    // Without the town's entities the goal can't be worked out again, so the 200 must come from
    // the quest's own save. 70 + 130 then meets it.
    profile.erase("en_town");
    test.Load(profile);
    EXPECT_EQ(test.Progress("a"), "70/200");
    test.Give("coin", 130);
    EXPECT_TRUE(test.IsClaimable());
}

TEST(QuestLogicGetDrop, WaitsForItsLevelAndTakesTheItemsAtTheEnd) {
    // Cake needs level 9, which leaves wood as the item to bring.
    ObjectiveTown test(R"("type": "QuestLogicGetDrop", "Objectives": [{"Level": 2}],
        "PossibleItems": [{"Item": "items#wood"}, {"Item": "items#cake", "MinLevel": 9}])");
    test.Give("wood", 4);
    EXPECT_FALSE(test.IsClaimable());
    test.Get().SetLevel(2);
    test.Reload();
    // Of the 4 wood held, 3 are needed and shown. The claim takes those 3 and leaves 1.
    EXPECT_EQ(test.Progress("a"), "3/3");
    test.Claim("a");
    EXPECT_EQ(test.Held("wood"), 1);
}

TEST(QuestLogicGetRandomDrop, DropsUntilTheGoalIsMet) {
    ObjectiveTown test(R"("type": "QuestLogicGetRandomDrop", "ItemToGet": "items#cake 2", "DropChance": 1)");
    // A chance of 1 drops a cake for each product, so the third one shows that dropping stops at
    // the goal of 2.
    for (int i = 0; i < 3; ++i) test.Produce("house");
    EXPECT_EQ(test.Held("cake"), 2);
    // With the cakes gone before the claim, one more drop afterwards would show as 1.
    test.Give("cake", -2);
    test.Reload();
    test.Claim("a");
    test.Produce("house");
    EXPECT_EQ(test.Held("cake"), 0);
}

TEST(QuestLogicDoJob, QuestsThatShareATemplateCountSeparately) {
    ObjectiveTown test;
    // Both quests use the holder "rent", so a count kept in the template would be shared by them.
    test.WriteActs("rent", {{test.Stage("QuestLogicDoJob", "job", R"("EntityList": ["entities#house"],
        "Objectives": [{"MinAdd": 5, "MaxAdd": 5}])")}});
    test.Install(R"("first": {"id": 2, "holder": "rent"}, "second": {"id": 3, "holder": "rent", "Level": 2})");
    test.Produce("house");
    test.Get().SetLevel(2);
    // The second quest starts with this event, after the first product. It therefore has 1 where
    // the first quest has 2.
    Player::OnLevelUpAnimationCall(test.Get(), 2);
    test.Produce("house");
    EXPECT_EQ(test.Progress("first"), "2/5");
    EXPECT_EQ(test.Progress("second"), "1/5");
}

}  // namespace
}  // namespace Tolvar::SDK
