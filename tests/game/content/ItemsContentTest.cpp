/*
 * Checks the shipped item database for what a content edit can easily break: icons and texts in
 * each language, the run of item levels, the pace of the first levels, and prices. Each test gets
 * its own fixture, whose TestShippedContent member is built before the test body asks a database
 * for anything. The two price tests also spawn the "pricing" template before they call
 * GamePricing.
 */
#include "core/localisation/Language.h"
#include "core/localisation/LocalizationTable.h"
#include "engine/assets/Template.h"
#include "entities/base/EntityData.h"
#include "entities/production/ComponentJobQueue.h"
#include "game/content/TestShippedContent.h"
#include "items/experience/PlayerExperience.h"
#include "items/payment/GamePricing.h"
#include "items/records/ItemDatabase.h"

namespace Tolvar::SDK {
namespace {

class ItemsContent : public testing::Test {
protected:
    TestShippedContent test;
};

TEST_F(ItemsContent, EveryItemHasAnIconAndANameInEachLanguage) {
    ASSERT_GT(Language::AvailableLanguages().size(), 1u);
    for (const auto& [code, language] : Language::AvailableLanguages()) {
        SCOPED_TRACE(language.name);
        Language::SwitchLanguage(code);
        for (const Ref<ItemData>& item : ItemDatabase::Instance()->Entries()) {
            SCOPED_TRACE(item->Name());
            EXPECT_TRUE(item->Icon());
            EXPECT_TRUE(Language::Has(item->Name()));
            // Has looks at the name alone. The description is built in full and searched for
            // "#!#", the mark of a text that wasn't found.
            const std::string info = ExItemDescription::GetDecription(*item, ItemDescription::Type::info).text;
            EXPECT_THAT(info, testing::Not(testing::HasSubstr("#!#"))) << "the description has no text";
        }
    }
}

// Each level offers something new to make, as long as there is anything.
TEST_F(ItemsContent, TheFirstLevelsBringNewItems) {
    // The set sorts the levels and drops repeats, so the comparison is with the exact run: a gap
    // at 7 fails, and so does a lone item at level 16. Level 0 isn't part of the run.
    std::set<int> levels;
    for (const Ref<ItemData>& item : ItemDatabase::Instance()->Entries()) levels.insert(item->Level());
    levels.erase(0);
    EXPECT_THAT(levels, testing::ElementsAre(1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15));
}

// Six fields of wheat, harvested as soon as they are ripe: all else makes it quicker.
TEST_F(ItemsContent, TheFirstLevelsComeQuickly) {
    const Ref<EntityData> field = EntityDatabase::Instance()->Get("field");
    // The pace is measured with whatever recipe stands first in the field's list. Another crop put
    // ahead of wheat would change the result, and an empty list makes at() throw.
    const Shared<ItemCraftData> wheat = field->GetData<ComponentJobQueueData>()->RecipeList.at(0);
    const auto secondsTo = [&](int level) {
        // Counts whole rounds of six and multiplies them by the time of one. If 24 points are
        // needed and a wheat gives 1, that's 4 rounds; at 10 seconds each, 40 seconds.
        return std::ceil(PlayerExperience::ExpBetweenLevels(1, level) / (6 * wheat->Item.data->ExpOnUse)) * wheat->Time;
    };
    EXPECT_LE(secondsTo(2), 60);
    EXPECT_LE(secondsTo(5), 600);
}

TEST_F(ItemsContent, AMissingItemHasAPrice) {
    Assets::Get<Template>("pricing")->Spawn();
    for (const Ref<ItemData>& item : ItemDatabase::Instance()->Entries()) {
        if (!item->Settings().IsCurrency) EXPECT_GE(GamePricing::ItemPrice(Item(item, 1)), 1) << item->Name();
    }
}

TEST_F(ItemsContent, APriceInGemsRisesGentlyWithTheTime) {
    constexpr int Minute = 60, Day = 86400;
    Assets::Get<Template>("pricing")->Spawn();
    EXPECT_EQ(GamePricing::SpeedUpPrice(1), 1);
    // Compares each full minute with the next, the last pair being a day less a minute and a day.
    // The price may stay or rise by at most 1 per step. ASSERT ends the test at the first bad
    // step, as one mistake in the curve could otherwise fail over a thousand times.
    for (int seconds = Minute; seconds < Day; seconds += Minute) {
        const double rise = GamePricing::SpeedUpPrice(seconds + Minute) - GamePricing::SpeedUpPrice(seconds);
        ASSERT_THAT(rise, testing::AllOf(testing::Ge(0), testing::Le(1))) << "after " << seconds << " seconds";
    }
    // A price that never changes would pass the loop, since a rise of 0 is allowed there. This
    // rules it out.
    EXPECT_GT(GamePricing::SpeedUpPrice(Day), GamePricing::SpeedUpPrice(Day / 2));
}

}  // namespace
}  // namespace Tolvar::SDK
