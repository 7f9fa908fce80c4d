/*
 * Lets a pooled prop run out its time and return to its Pool, then takes it again and sends it
 * back by hand.
 */
#include "presentation/effects/SpawnableProp.h"

#include "engine/scene/Scene.h"
#include "engine/TestEngine.h"

namespace Tolvar::SDK {
namespace {

class Bubble final : public SpawnableProp {
protected:
    // Sets the time that ExpireRoutine waits before the prop goes back.
    Routine<> DurationRoutine() override { co_await Seconds(2); }
};

TEST(SpawnableProp, SendsItselfBack) {
    TestEngine engine;
    const Owned<SceneObject> original = SceneObject::CreateTemplate("bubble");
    original->Add<Bubble>();
    Pool& pool = Pool::FindOrMake("bubbles");
    pool.Register(*original);

    const Ref<Bubble> bubble = pool.Take("bubble")->Find<Bubble>();
    int heard = 0;
    bubble->onDespawn.Add(bubble.Get(), [&] { ++heard; });
    bubble->Start(bubble->ExpireRoutine());
    // 1.9 seconds are just short of the 2, and the next 0.2 go past them.
    engine.Step(1, 1.9);
    EXPECT_TRUE(bubble->IsActiveAndEnabled());
    engine.Step(1, 0.2);
    EXPECT_FALSE(bubble->IsActiveAndEnabled());

    EXPECT_EQ(pool.Take("bubble")->Find<Bubble>(), bubble);
    bubble->Despawn();
    // The listener was added once and is heard once, though the bubble has gone back twice.
    EXPECT_EQ(heard, 1);
}

}  // namespace
}  // namespace Tolvar::SDK
