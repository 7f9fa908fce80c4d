/*
 * Runs ObjectParticle in the engine's default steps, 64 to a second, and reads the outcome from
 * the object's position and the sprite's colour. In the first test the whole object is gone at the
 * end, in the second only the component.
 */
#include "presentation/behaviours/ObjectParticle.h"

#include "engine/drawing/SpriteView.h"
#include "engine/TestEngine.h"

namespace Tolvar::SDK {
namespace {

TEST(ObjectParticle, FliesFadesAndIsGone) {
    TestEngine engine;
    const Ref<SceneObject> balloon = &SceneObject::Create("balloon");
    SpriteView& sprite = balloon->Add<SpriteView>();
    ObjectParticle& particle = balloon->Add<ObjectParticle>();
    particle.Life = 2;
    particle.Speed = {0, 2, 0};
    // 96 steps are 1.5 seconds, which at a speed of 2 gives a height of 3.
    engine.Step(64 * 3 / 2);
    EXPECT_FLOAT_EQ(balloon->Position().y, 3);
    EXPECT_EQ(sprite.GetColor().a, 1);
    // Now 1.875 of the 2 seconds are over. The 0.125 left are a quarter of the last half second,
    // which fits an even fade from 1.5 seconds on.
    engine.Step(24);
    EXPECT_NEAR(sprite.GetColor().a, 0.25f, 0.05f);
    engine.Step(12);
    EXPECT_FALSE(balloon);
}

TEST(ObjectParticle, BouncesUntilItLies) {
    TestEngine engine;
    SceneObject& lid = SceneObject::Create("lid");
    lid.SetPosition({0, 1, 0});
    const Ref<ObjectParticle> particle = &lid.Add<ObjectParticle>();
    particle->UseBounce = true;
    particle->Gravity = {0, -9.81f, 0};
    float highestAgain = 0;
    bool hasBounced = false;
    // Ten seconds are the limit; the loop ends sooner when the particle has removed itself. The
    // lid has to outlast it, as its position is still read.
    for (int i = 0; i < 64 * 10 && particle; ++i) {
        engine.Step();
        hasBounced |= lid.Position().y < 0;
        if (hasBounced) highestAgain = std::max(highestAgain, lid.Position().y);
    }
    EXPECT_FALSE(particle);
    // Height goes with the square of speed, so a quarter of the first height means that a bounce
    // leaves about half the speed.
    EXPECT_NEAR(highestAgain, 0.25f, 0.1f);
    EXPECT_NEAR(lid.Position().y, 0, 0.01f);
}

}  // namespace
}  // namespace Tolvar::SDK
