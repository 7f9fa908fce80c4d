/*
 * Follows an object's width while TweenScaleMulti and TweenScaleSquash lead it through stages,
 * which are multiples of a base scale. The first runs once, the second repeats until it is
 * stopped. Sampling each quarter of a second shows every stage of a one-second tween and the
 * values halfway between.
 */
#include "presentation/tweeners/TweenScale.h"

#include "engine/TestEngine.h"

namespace Tolvar::SDK {
namespace {

const std::vector<Vec3> Stages = {{0, 0, 0}, {2, 1, 1}, {1, 1, 1}};

/// Returns the object's width after each quarter of a second.
std::string Widths(TestEngine& engine, const SceneObject& object, int frames) {
    std::string widths;
    for (int i = 0; i < frames; ++i) {
        engine.Step(1, 0.25);
        widths += fmt::format("{} ", object.LocalScale().x);
    }
    return widths;
}

TEST(TweenScale, LeadsThroughItsStages) {
    struct Case {
        const char* name;
        float width, base;
        const char* widths;
    };
    // With base 2, the stages 0, 2 and 1 are widths of 0, 4 and 2, half a second apart, hence "2 4
    // 3 2". A mirrored object stays mirrored, and a negative base does not turn it back.
    for (const Case& c : {Case{"plain", 1, 2, "2 4 3 2 2 "}, Case{"mirrored", -1, 2, "-2 -4 -3 -2 -2 "},
                          Case{"mirrored with its own scale as the base", -2, -2, "-2 -4 -3 -2 -2 "}}) {
        SCOPED_TRACE(c.name);
        TestEngine engine;
        SceneObject& object = SceneObject::Create("house");
        object.SetLocalScale({c.width, 1, 1});
        int ends = 0;
        TweenScaleMulti::Begin(object, 1, {c.base, 1, 1}, Stages)->OnFinished.Add(&object, [&] { ++ends; });
        EXPECT_EQ(object.LocalScale().y, 0);
        EXPECT_EQ(Widths(engine, object, 5), c.widths);
        EXPECT_EQ(ends, 1);
    }
}

TEST(TweenScale, JumpsToTheEndWithoutDuration) {
    TestEngine engine;
    SceneObject& object = SceneObject::Create("house");
    const Ref<TweenScaleMulti> tween = TweenScaleMulti::Begin(object, 0, {1, 1, 1}, {{5, 5, 5}, {3, 3, 3}});
    EXPECT_EQ(object.LocalScale(), (Vec3{3, 3, 3}));
    engine.Step();
    EXPECT_FALSE(tween->IsEnabled());
    // Without stages there is no tween, and the result is null.
    EXPECT_FALSE(TweenScaleMulti::Begin(object, 1, {1, 1, 1}, {}));
}

TEST(TweenScale, BreathesUntilTheRoundInWhichItIsStopped) {
    TestEngine engine;
    SceneObject& object = SceneObject::Create("hen");
    TweenScaleSquash::Begin(object, 1, {1, 1, 1}, Stages);
    EXPECT_EQ(Widths(engine, object, 6), "1 2 1.5 0 1 2 ");
    // Stopped at its widest, it finishes the round and rests at 1 instead of starting again from
    // 0.
    TweenScaleSquash::Stop(object);
    EXPECT_EQ(Widths(engine, object, 4), "1.5 1 1 1 ");
}

}  // namespace
}  // namespace Tolvar::SDK
