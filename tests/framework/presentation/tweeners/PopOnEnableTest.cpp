/*
 * Tests two effects that change an object's transform and must leave it as it should be, even if
 * they are switched off halfway: PopOnEnable for the scale, AnimJumping for position and scale.
 */
#include "presentation/tweeners/PopOnEnable.h"

#include "engine/TestEngine.h"
#include "presentation/behaviours/Billboard.h"
#include "presentation/tweeners/AnimJumping.h"

namespace Tolvar::SDK {
namespace {

TEST(PopOnEnable, GrowsToItsOwnSize) {
    struct Case {
        const char* name;
        bool isPicture;
        Vec3 first, last;
    };
    // The thing itself ends at 1 although its scale was set to 3. The picture below it starts at a
    // fifth of its own scale in x and y (0.2 * 3 = 0.6), keeps its z and returns to 3.
    for (const Case& c : {Case{"a thing", false, {0.2f, 0.2f, 0.2f}, {1, 1, 1}},
                          Case{"a picture that faces the camera", true, {0.6f, 0.6f, 3}, {3, 3, 3}}}) {
        SCOPED_TRACE(c.name);
        TestEngine engine;
        SceneObject& thing = SceneObject::Create("thing");
        SceneObject& picture = SceneObject::Create("picture", &thing);
        SceneObject& popped = c.isPicture ? picture : thing;
        popped.SetLocalScale({3, 3, 3});
        // The Billboard has to be there before PopOnEnable is added, as the first scale is set at
        // once.
        if (c.isPicture) picture.Add<Billboard>();
        thing.Add<PopOnEnable>();
        EXPECT_EQ(popped.LocalScale(), c.first);
        engine.Step(5);
        // Switched off while it pops: it still knows how large it is.
        thing.SetActive(false);
        thing.SetActive(true);
        EXPECT_EQ(popped.LocalScale(), c.first);
        engine.Step(30);
        EXPECT_EQ(popped.LocalScale(), c.last);
    }
}

TEST(AnimJumping, LandsWhereItJumpedOff) {
    TestEngine engine;
    SceneObject& present = SceneObject::Create("present");
    present.SetLocalPosition({5, 0, 0});
    present.Add<AnimJumping>();
    const auto leap = [&] {
        // Waits up to 192 frames, three seconds, for a jump, and stops in mid-air.
        for (int i = 0; i < 64 * 3; ++i) {
            engine.Step();
            if (present.LocalPosition().y > 0.7f) return true;
        }
        return false;
    };
    ASSERT_TRUE(leap());
    present.SetActive(false);
    EXPECT_EQ(present.LocalPosition(), (Vec3{5, 0, 0}));
    present.SetActive(true);
    ASSERT_TRUE(leap());
    engine.Step(72);
    EXPECT_EQ(present.LocalPosition(), (Vec3{5, 0, 0}));
    EXPECT_EQ(present.LocalScale(), (Vec3{1, 1, 1}));
}

}  // namespace
}  // namespace Tolvar::SDK
