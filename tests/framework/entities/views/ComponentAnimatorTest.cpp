/*
 * Checks two links between an entity and its look: a switch on the entity's data that is applied
 * to animators, and a controller that turns the entity's state into a mode of the ModeSwitcher.
 */
#include "entities/TestEntities.h"
#include "entities/views/ComponentAnimator.h"
#include "entities/views/EntityStateViewController.h"
#include "presentation/modes/ModeSwitcher.h"

namespace Tolvar::SDK {
namespace {

TEST(ComponentAnimator, AppliesItsSwitchToViewsShownLater) {
    TestEntities town;
    // The animators go into the template before any view is made from it, so the view of the house
    // gets both.
    SceneObject& look = town.Record("house")->ViewTemplate()->Root();
    look.Add<StateAnimator>();
    look.Child("walls")->Add<StateAnimator>();
    EntityBase& house = town.Make("house");
    ComponentAnimatorData& data = *house.GetData<ComponentAnimatorData>();
    data.SetEnable(false);
    EXPECT_FALSE(data.animator());
    town.Step(3);
    const auto animators = data.View()->FindAllBelow<StateAnimator>();
    // The switch was set while there was no view, and by default it reaches just the first
    // animator, the one on the root.
    EXPECT_FALSE(animators.at(0)->IsEnabled());
    EXPECT_TRUE(animators.at(1)->IsEnabled());
    data.SetUseMultipleAnimators(true);
    data.SetEnable(false);
    EXPECT_FALSE(animators.at(1)->IsEnabled());
}

TEST(EntityStateViewController, SelectsTheModeNamedAfterTheState) {
    TestEntities town;
    town.Write("look.json", R"({"object": {"components": [
        {"type": "ModeSwitcher", "key": "modes", "ModeObjects": [{"ModeName": "IDLE"}, {"ModeName": "PRODUCE"}]},
        {"type": "EntityStateViewController", "_modeSwitcher": "#modes"}]}})");
    SceneObject& look = Assets::Get<Template>("look")->Spawn();
    EntityBase& house = town.Make("house");
    // The state is set before Init, so Init itself has to read it; the later change tests the
    // reaction to an event.
    house.StateChange(EntityState::PRODUCE);
    look.Find<EntityStateViewController>()->Init(house, *town.Record("house"));
    EXPECT_EQ(look.Find<ModeSwitcher>()->Mode(), 1);
    house.StateChange(EntityState::BROKEN);
    // No mode is named BROKEN, so the mode is 0.
    EXPECT_EQ(look.Find<ModeSwitcher>()->Mode(), 0);
}

}  // namespace
}  // namespace Tolvar::SDK
