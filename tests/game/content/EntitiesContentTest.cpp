/*
 * Checks the entity records against the rest of the shipped content: icons, views and names,
 * notifications, population figures, and the obstacles that walkers avoid. Each test loads the
 * content through TestShippedContent and goes through the entries of EntityDatabase. Several tests
 * first demand a minimum number of results, because a loop over nothing would pass.
 */
#include <set>

#include <map>

#include "core/localisation/Language.h"
#include "core/localisation/LocalizationTable.h"
#include "entities/base/EntityData.h"
#include "entities/map/ComponentMapObject.h"
#include "entities/population/ComponentPopulations.h"
#include "entities/production/ComponentJobQueue.h"
#include "entities/shop/ComponentShop.h"
#include "entities/views/EntityObstacleGenerator.h"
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
        // Language::Has takes no language, so the switch has to come before the lookups.
        Language::SwitchLanguage(code);
        for (const Ref<EntityData>& record : EntityDatabase::Instance()->Entries()) {
            SCOPED_TRACE(record->Name());
            EXPECT_TRUE(record->IconGUI());
            EXPECT_TRUE(record->ViewTemplate());
            EXPECT_TRUE(Language::Has(record->Title()));
        }
    }
}

// Only a folder with producers ever sends its notification.
TEST(EntitiesContent, EveryNotificationIsSentBySomeProducer) {
    const TestShippedContent content;
    std::map<std::string, bool> isSent;
    for (const Ref<EntityData>& record : EntityDatabase::Instance()->Entries()) {
        const std::string& text = record->Settings().Notification;
        // A new entry starts as false, and |= keeps it true once any record with this text has a
        // recipe. Several records may share a text, and one producer among them is enough.
        if (!text.empty()) isSent[text] |= !record->GetData<ComponentJobQueueData>()->RecipeList.empty();
    }
    EXPECT_GE(isSent.size(), 4u);
    for (const auto& [text, sent] : isSent) EXPECT_TRUE(sent) << text;
}

TEST(EntitiesContent, TheTownCanHoldAllThePeopleThatAnythingAsksFor) {
    const TestShippedContent content;
    int homes = 0, limit = 0, asked = 0;
    for (const Ref<EntityData>& record : EntityDatabase::Instance()->Entries()) {
        const Ref<ComponentShopData> shop = record->GetData<ComponentShopData>();
        const bool isSold = shop && !shop->ShopPacks().empty();
        // The last pack stands for the whole list, which works only while the packs are listed in
        // rising order.
        if (isSold) asked = std::max(asked, shop->ShopPacks().back().PopulationRequired);
        const Ref<ComponentPopulationsData> people = ComponentPopulations::TryGetData(*record);
        if (!people) continue;
        // An entity that isn't sold counts as a single copy.
        const int count = isSold ? shop->ShopPacks().back().maxSelfCount : 1;
        homes += count * people->AddPopulation;
        // The limit is looked up for each copy by its index: three copies add the values for 0, 1
        // and 2.
        for (int i = 0; i < count; ++i) limit += people->GetPopulationLimitInfo(i);
    }
    const SceneObject& town = Assets::Get<Template>("scenes/town")->Root();
    for (const auto& row : town.FindBelow<AreaInfoByOrder>(Search::All)->OrderedInfo())
        asked = std::max(asked, row->Population);
    for (const Ref<AchievementData>& record : AchievementDatabase::Instance()->Entries()) {
        // Only achievements whose holder contains a population condition count, as the goals of
        // others aren't numbers of people.
        if (record->Holder() && record->Holder()->Root().FindBelow<AchievementConditionPopulation>(Search::All))
            asked = std::max(asked, record->Levels().back().Goal);
    }
    EXPECT_GE(asked, 50);
    // Together with the next check this demands asked <= limit <= homes. If 60 people are asked
    // for, the limit must reach 60, and the homes must fill that limit.
    EXPECT_GE(limit, asked);
    EXPECT_GE(homes, limit) << "the counter would never be full";
}

TEST(EntitiesContent, WalkersGoAroundEveryBuilding) {
    const TestShippedContent content;
    using Generators = std::vector<Shared<MapObstacles::IObstacleGenerator>>;
    // Reads a field by its name through the type's reflection. The result is an untyped pointer,
    // so the cast at each call must name exactly the type that the field is declared with.
    const auto fieldOf = []<class T>(T& owner, const char* name) {
        return Type::Of<T>().FindField(name)->In(static_cast<Tracked*>(&owner));
    };
    std::set<int32_t> obstacles;
    const Ref<MapObstacles> navigation = Assets::Get<Template>("map/navigation")->Root().Find<MapObstacles>();
    for (const auto& generator : *static_cast<const Generators*>(fieldOf(*navigation, "generators"))) {
        auto* const ofEntities = dynamic_cast<EntityObstacleGenerator*>(generator.Get());
        if (ofEntities == nullptr) continue;
        const auto* categories =
            static_cast<const std::vector<StringHashed>*>(fieldOf(*ofEntities, "entityCategories"));
        for (const StringHashed& category : *categories) obstacles.insert(category.Hash());
    }
    for (const Ref<EntityData>& record : EntityDatabase::Instance()->Entries()) {
        const Vec3 size = ComponentMapObject::GetSize(*record).value_or(Vec3());
        // A size of 2 by 2 with a height of 0.5 is checked, while 1 by 5 is not. A record without
        // a size gets zeros and is skipped.
        if (size.x < 2 || size.z < 2 || size.y < 0.5f) continue;
        EXPECT_TRUE(obstacles.contains(record->Category())) << record->Name();
    }
}

}  // namespace
}  // namespace Tolvar::SDK
