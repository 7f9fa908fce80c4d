/*
 * Makes 50 entities, adds the loading component and expects every one to have its view object
 * after a single step, so the work can't be spread over frames.
 */
#include "game/boot/InstantViewObjectsLoading.h"

#include "entities/TestEntities.h"

namespace Tolvar::SDK {
namespace {

TEST(InstantViewObjectsLoading, ShowsAllEntitiesInTheNextFrame) {
    TestEntities test;
    std::vector<Ref<EntityBase>> houses;
    for (int i = 0; i < 50; ++i) houses.emplace_back(&TestEntities::Make("house"));
    SceneObject::Create("loading").Add<InstantViewObjectsLoading>();
    test.Step();
    for (const Ref<EntityBase>& house : houses) EXPECT_TRUE(house->ViewObject());
}

}  // namespace
}  // namespace Tolvar::SDK
