/*
 * Compares the achievements listed in the player's template with the records of the database, and
 * looks up the texts of each record in every available language.
 */
#include "core/localisation/Language.h"
#include "game/content/TestShippedContent.h"
#include "progression/achievements/AchievementManager.h"

namespace Tolvar::SDK {
namespace {

TEST(AchievementsContent, EveryRecordIsInPlayAndHasItsTexts) {
    TestShippedContent game;
    const auto& listed = *Assets::Get<Template>("player/player")->Root().FindBelow<AchievementManager>(Search::All);
    std::vector<int> ids;
    for (const Ref<AchievementData>& record : AchievementDatabase::Instance()->Entries()) ids.push_back(record->ID());
    // This fails in both directions: for a record that the manager doesn't list, and for a listed
    // id that has no record or appears twice.
    EXPECT_THAT(listed.AchievementIds(), testing::UnorderedElementsAreArray(ids));

    for (const LanguageCode language : Language::AvailableLanguageCodes()) {
        Language::SwitchLanguage(language);
        for (const Ref<AchievementData>& record : AchievementDatabase::Instance()->Entries()) {
            EXPECT_TRUE(Language::Has(record->Title()) && Language::Has(record->Description())) << record->Name();
        }
    }
}

}  // namespace
}  // namespace Tolvar::SDK
