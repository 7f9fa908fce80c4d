/*
 * Checks two kinds of entity with a special end: one that does not outlast a save, and one that
 * cannot be clicked and goes on request.
 */
#include "entities/base/EntityTemporary.h"
#include "entities/base/EntityZoneHider.h"
#include "entities/map/ComponentMapObject.h"
#include "entities/TestEntities.h"

namespace Tolvar::SDK {
namespace {

TEST(EntityTemporary, IsNeverSaved) {
    TestEntities town(R"({"digger": {"id": 1, "behaviour": {"type": "EntityTemporary"}}, "house": {"id": 2}})");
    town.Make("digger");
    // The house is the control: it comes back, so the reload itself works.
    town.Make("house");
    town.Reload();
    EXPECT_FALSE(town.Registry().GetEntity("digger"));
    EXPECT_TRUE(town.Registry().GetEntity("house"));
}

TEST(EntityZoneHider, IsPassedByUntilItRemovesItself) {
    TestEntities town(R"({"fog": {"id": 1, "behaviour": {"type": "EntityZoneHider"}}})");
    const Ref fog = dynamic_cast<EntityZoneHider*>(&town.Make("fog"));
    EXPECT_FALSE(fog->GetData<ComponentMapObjectData>()->IsClickable());
    // Only true removes the fog, and it does so within the call, without a frame.
    fog->Suicide(false);
    EXPECT_TRUE(fog);
    fog->Suicide(true);
    EXPECT_FALSE(fog);
}

}  // namespace
}  // namespace Tolvar::SDK
