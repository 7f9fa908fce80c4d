/*
 * Builds a machine with one state of length 2 from JSON and checks how long a wait for its end
 * keeps running while the core is stepped by fixed times.
 */
#include "core/extensions/ExAnimator.h"

#include "core/TestCore.h"
#include "engine/animation/StateAnimator.h"
#include "engine/assets/Assets.h"
#include "engine/types/Fields.h"
#include "engine/values/Json.h"

namespace Tolvar::SDK {
namespace {

TEST(ExAnimator, WaitsForTheEndOfTheState) {
    TestCore core;
    StateMachine& machine = Assets::Add("box", MakeOwned<StateMachine>());
    FieldContext context;
    ReadFields(machine, *Json::Read(R"({ "layers": [ { "states": [ { "name": "Opening", "length": 2 } ] } ] })").Map(),
               context);
    machine.OnFilled();
    StateAnimator& animator = SceneObject::Create("box").Add<StateAnimator>();
    animator.SetMachine(&machine);
    const RoutineRef<> wait = Delay::Coroutine(ExAnimator::WaitForAnimationEnd(&animator));
    // 7 * 0.25 = 1.75 is still short of 2; the three steps after it reach 2.5.
    core.Step(7, 0.25);
    EXPECT_TRUE(wait.IsRunning());
    core.Step(3, 0.25);
    EXPECT_FALSE(wait.IsRunning());

    const RoutineRef<> late = Delay::Coroutine(ExAnimator::WaitForAnimationEnd(&animator));
    // 0.5 is far less than the state's length, so the late wait can't have sat through a whole
    // state.
    core.Step(2, 0.25);
    EXPECT_FALSE(late.IsRunning()) << "it has ended before";
}

}  // namespace
}  // namespace Tolvar::SDK
