/*
 * Takes copies of a pattern from a SimplePool, puts them below a wall and gives them back,
 * including returns that make no sense. The pattern is a child of the pool's own object and is
 * switched off on loading, while the copies are active.
 */
#include "presentation/effects/SimplePool.h"

#include "engine/assets/TestContent.h"

namespace Tolvar::SDK {
namespace {

TEST(SimplePool, HandsOutCopiesOfItsPattern) {
    TestContent content;
    Type::Register<SimplePool>();
    content.Write("scenes/room.json", R"({ "object": { "children": [
        { "name": "parts", "components": [ { "type": "SimplePool", "_prefab": "#pattern" } ],
          "children": [ { "name": "part", "key": "pattern", "components": [ { "type": "Sign", "text": "oak" } ] } ] },
        { "name": "wall" } ] } })");
    Scenes::Load("room");
    SceneObject& wall = *Scenes::FindObject("wall");
    SimplePool& pool = *Scenes::FindObject("parts")->Find<SimplePool>();
    EXPECT_FALSE(Scenes::FindObject("parts/part")->IsActive());

    const Ref<Sign> first = pool.Spawn<Sign>(wall), second = pool.Spawn<Sign>(wall);
    EXPECT_EQ(first->text, "oak");
    EXPECT_TRUE(second->IsActiveAndEnabled());
    EXPECT_EQ(wall.Children().size(), 2u);
    pool.DeSpawn(*first);
    // A second return and an object that is not from the pool must change nothing: the wall keeps
    // one child and, as checked at the end, stays active.
    pool.DeSpawn(*first);
    pool.DeSpawn(wall);
    EXPECT_EQ(wall.Children().size(), 1u);
    EXPECT_EQ(pool.Spawn<Sign>(wall), first);
    // A copy destroyed elsewhere is still one the pool handed out, so DeSpawnAll has to cope with
    // its loss.
    second->GetObject().DestroyNow();
    pool.DeSpawnAll();
    EXPECT_EQ(wall.Children().size(), 0u);
    EXPECT_TRUE(wall.IsActive());
}

}  // namespace
}  // namespace Tolvar::SDK
