/*
 * Checks the report of what a level brings: entities that become available, recipes that open and
 * limits that rise. The first test reads the lists of a report, and the second follows the "new"
 * mark of an entity, which CreateReport sets and which ends when its category is removed or the
 * town is reloaded.
 */
#include "entities/shop/NewsReport.h"

#include "core/database/Database.h"
#include "entities/TestEntities.h"

namespace Tolvar::SDK {
namespace {

constexpr const char* NewsRecords = R"({
    "homes/": {"settings": {"category": "homes"},
        "house": {"id": 1, "components": {"SHOP": {"packs": [{"level": 1, "maxCount": 1}, {"level": 5, "maxCount": 3}]}}}},
    "bakery": {"id": 2, "components": {
        "SHOP": {"packs": [{"level": 5, "maxCount": 1}]},
        "JOB": {"recipeList": [{"item": "items#bread", "level": 6}, {"item": "items#wood", "level": 5}, {"item": "items#cake", "level": 5}]}}},
    "tree": {"id": 3}
})";

TEST(NewsReport, TellsWhatALevelBrings) {
    struct Case {
        int level;
        const char* news;
    };
    // At level 5 the limit of the house goes from 1 to 3, hence "house+2", while bread waits for
    // level 6. The tree has no packs and is not news at any of these levels.
    for (const Case& c : {Case{1, "house "}, Case{2, ""}, Case{5, "bakery wood cake house+2 "}, Case{6, "bread "}}) {
        SCOPED_TRACE(c.level);
        const TestEntities town(NewsRecords);
        const NewsReport& report = NewsReport::CreateReport(c.level);
        std::string news;
        for (const Ref<EntityData>& data : report.NewEntities) news += data->Name() + " ";
        for (const Ref<ItemData>& item : report.NewReceipes) news += item->Name() + " ";
        for (const auto& [data, count] : report.IncreasedCapacity) news += fmt::format("{}+{} ", data->Name(), count);
        EXPECT_EQ(news, c.news);
    }
}

TEST(NewsReport, MarksWhatIsNewUntilItIsSeen) {
    TestEntities town(NewsRecords);
    NewsReport::CreateReport(5);
    // The house is not a new entity at level 5, but its raised limit is enough to mark it.
    EXPECT_TRUE(NewsReport::IsNewEntity(*town.Record("house")));
    NewsReport::CurrentReport().RemoveFromNews(Database::GetCategoryHash("homes"));
    EXPECT_FALSE(NewsReport::IsNewEntity(*town.Record("house")));
    // The bakery has no "homes" category, so its mark outlives the removal.
    EXPECT_TRUE(NewsReport::IsNewEntity(*town.Record("bakery")));
    town.Reload();
    EXPECT_FALSE(NewsReport::IsNewEntity(*town.Record("bakery")));
}

}  // namespace
}  // namespace Tolvar::SDK
