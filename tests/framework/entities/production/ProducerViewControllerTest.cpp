/*
 * Follows a bakery from unbuilt over idle and working to done, and compares what is shown in each
 * state. The state lambda reads the animator's "on" flag and the Zzz bubble anew at each call and
 * joins them into one text.
 */
#include "entities/production/ProducerViewController.h"

#include "engine/animation/StateAnimator.h"
#include "engine/assets/Template.h"
#include "entities/production/TestProduction.h"
#include "world/bubbles/Bubbles.h"

namespace Tolvar::SDK {
namespace {

TEST(ProducerViewController, ShowsWhetherItWorksOrSleeps) {
    TestProduction town;
    town.Write("machine.json", R"({"type": "StateMachine", "parameters": [{"name": "on"}]})");
    town.Write("sleep.json", R"({"object": {"components": [{"type": "Bubble"}]}})");
    town.Write("bubbles.json",
               R"({"object": {"components": [{"type": "Bubbles", "bubblesByEnum": {"Zzz": "sleep"}}]}})");
    town.Write("sails.json", R"({"object": {"components": [
        {"type": "StateAnimator", "key": "sails", "machine": "machine"},
        {"type": "ProducerViewController", "animators": ["#sails"]}]}})");
    Assets::Get<Template>("bubbles")->Spawn();

    EntityProducer& bakery = town.Build("bakery");
    // Set before Init, so the view starts out with an unbuilt bakery.
    bakery.SetComplete(false);
    SceneObject& view = Assets::Get<Template>("sails")->Spawn();
    view.Find<ProducerViewController>()->Init(bakery, bakery.EntityData());
    town.Step(2);
    const Ref<Bubble> sleep = Bubbles::GetBubbleNode(bakery)->GroupFind(BubbleType::Zzz)->GetBubble<Bubble>();
    const auto state = [&] {
        return std::string(view.Find<StateAnimator>()->GetBool("on") ? "works" : "rests") +
               (sleep->IsHidden() ? "" : ", sleeps");
    };

    EXPECT_EQ(state(), "rests") << "it isn't built yet";
    // No frame runs between this call and the check, so the bubble has to react to the call
    // itself.
    bakery.SetComplete(true);
    EXPECT_EQ(state(), "rests, sleeps");
    bakery.StartJob(bakery.Jobs()->RecipeList[0], true);
    EXPECT_EQ(state(), "works");
    // The first recipe takes 60 seconds. Its bread then waits to be collected, which counts
    // neither as working nor as sleeping.
    town.Wait(60);
    EXPECT_EQ(state(), "rests") << "something waits to be collected";
}

}  // namespace
}  // namespace Tolvar::SDK
