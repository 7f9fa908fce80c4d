/*
 * Checks how a record fills its gaps from the settings of the folders around it, with the nearest
 * folder winning. One set of records is loaded, and a table holds the values that each of them
 * should end up with.
 */
#include "entities/base/EntityData.h"

#include "entities/base/EntityTemporary.h"
#include "entities/components/TestHeating.h"
#include "entities/shop/ComponentShop.h"
#include "entities/TestEntities.h"

namespace Tolvar::SDK {
namespace {

// Settings are merged field by field. The tent gets its price of 3 from "tents/", its fuel from
// the outermost settings, and its 5 degrees from itself. The hut replaces the folder's behaviour
// with its own. Where no degrees are given they are 20, and a record without shop packs has level
// -1.
TEST(EntityData, TakesFromItsFoldersWhatItDoesNotSay) {
    const TestEntities town(R"({
        "settings": {"componentSettings": {"HEAT": {"fuel": "wood", "price": 2}}},
        "stone": {"id": 1, "components": {"SHOP": {"packs": [{"level": 7}, {"level": 3}]}}},
        "tents/": {
            "settings": {"behaviour": "EntityTemporary", "componentSettings": {"HEAT": {"price": 3}}},
            "tent": {"id": 2, "components": {"HEAT": {"degrees": 5}}},
            "hut": {"id": 3, "behaviour": {"type": "EntityBase", "isTemporary": true}}
        }
    })",
                            RegisterHeating);
    struct Case {
        const char *name, *behaviour;
        int degrees;
        const char* fuel;
        int price, level;
    };
    for (const Case& c :
         {Case{"stone", "EntityBase", 20, "wood", 2, 3}, Case{"tent", "EntityTemporary", 5, "wood", 3, -1},
          Case{"hut", "EntityBase", 20, "wood", 3, -1}}) {
        SCOPED_TRACE(c.name);
        const EntityData& record = *town.Record(c.name);
        EXPECT_EQ(record.GetBehaviour().ShortName(), c.behaviour);
        EXPECT_EQ(record.Level(), c.level);
        const auto heating = record.GetData<ComponentHeatingData>();
        EXPECT_EQ(heating->degrees, c.degrees);
        EXPECT_EQ(heating->Settings().fuel, c.fuel);
        EXPECT_EQ(heating->Settings().price, c.price);
        // A record has data for each registered kind of component, also for those it does not
        // mention.
        EXPECT_EQ(record.DataList().size(), ComponentsManager::GetComponents().size());
    }
    // Derived behaviours count as well, so the tent is among the three.
    EXPECT_EQ(EntityDatabase::Instance()->GetByBehaviour<EntityBase>().size(), 3u);
    EXPECT_EQ(EntityDatabase::Instance()->GetByBehaviour<EntityTemporary>().size(), 1u);
}

}  // namespace
}  // namespace Tolvar::SDK
