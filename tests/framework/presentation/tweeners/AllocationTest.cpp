/*
 * Checks that running tweeners, including a handler that moves its object, allocate no memory per
 * frame. It is compiled only if TOWN_SANITIZED is defined.
 */
#include "engine/Allocations.h"
#include "engine/TestEngine.h"
#include "presentation/tweeners/FloatLinearTweener.h"
#include "presentation/tweeners/TweenScale.h"

#ifdef TOWN_SANITIZED

namespace Tolvar::SDK {
namespace {

TEST(Tweeners, AllocateNothingWhileTheyRun) {
    TestEngine engine;
    for (int i = 0; i < 25; ++i) {
        SceneObject& object = SceneObject::Create("thing");
        TweenScaleSquash::Begin(object, 1, {1, 1, 1}, {{1, 1, 1}, {2, 2, 2}});
        auto& highlight = object.Add<FloatLinearTweener>();
        highlight.Set(0, 0, 100, 1, 1, Action<float>(&object, [&object](float x) { object.SetPosition({x, 0, 0}); }));
        highlight.PlayForward();
    }
    // The first frames are left out of the count, so allocations made while starting up do not
    // matter.
    engine.Step(5);
    EXPECT_EQ(CountAllocations([&] { engine.Step(5); }), 0);
}

}  // namespace
}  // namespace Tolvar::SDK

#endif
