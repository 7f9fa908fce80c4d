#include "core/localisation/Language.h"
#include "core/localisation/LocalizationTable.h"
#include "entities/base/EntityData.h"
#include "entities/population/ComponentPopulations.h"
#include "entities/shop/ComponentShop.h"
#include "game/content/TestShippedContent.h"
#include "land/areas/AreaRules.h"
#include "progression/achievements/AchievementConditionKinds.h"
#include "progression/achievements/AchievementData.h"

namespace Tolvar::SDK {
namespace {

TEST(EntitiesContent, EveryKindHasAnIconAViewAndANameInEachLanguage) {
    const TestShippedContent content;
    ASSERT_GT(EntityDatabase::Instance()->Entries().size(), 0u);
    for (const auto& [code, language] : Language::AvailableLanguages()) {
        SCOPED_TRACE(language.name);
        Language::SwitchLanguage(code);
        for (const Ref<EntityData>& record : EntityDatabase::Instance()->Entries()) {
            SCOPED_TRACE(record->Name());
            EXPECT_TRUE(record->IconGUI());
            EXPECT_TRUE(record->ViewTemplate());
            EXPECT_TRUE(Language::Has(record->Title()));
        }
    }
}

TEST(EntitiesContent, TheTownCanHoldAllThePeopleThatAnythingAsksFor) {
    const TestShippedContent content;
    int homes = 0, limit = 0, asked = 0;
    for (const Ref<EntityData>& record : EntityDatabase::Instance()->Entries()) {
        const Ref<ComponentShopData> shop = record->GetData<ComponentShopData>();
        const bool isSold = shop && !shop->ShopPacks().empty();
        if (isSold) asked = std::max(asked, shop->ShopPacks().back().PopulationRequired);
        const Ref<ComponentPopulationsData> people = ComponentPopulations::TryGetData(*record);
        if (!people) continue;
        const int count = isSold ? shop->ShopPacks().back().maxSelfCount : 1;
        homes += count * people->AddPopulation;
        for (int i = 0; i < count; ++i) limit += people->GetPopulationLimitInfo(i);
    }
    const SceneObject& town = Assets::Get<Template>("scenes/town")->Root();
    for (const auto& row : town.FindBelow<AreaInfoByOrder>(Search::All)->OrderedInfo())
        asked = std::max(asked, row->Population);
    for (const Ref<AchievementData>& record : AchievementDatabase::Instance()->Entries()) {
        if (record->Holder() && record->Holder()->Root().FindBelow<AchievementConditionPopulation>(Search::All))
            asked = std::max(asked, record->Levels().back().Goal);
    }
    EXPECT_GE(asked, 50);
    EXPECT_GE(limit, asked);
    EXPECT_GE(homes, limit) << "the counter would never be full";
}

}  // namespace
}  // namespace Tolvar::SDK
