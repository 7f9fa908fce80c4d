/*
 * Tests how three kinds of view show what grows on a field. Each test spawns a view bound to the
 * same field, drives the field's job queue, and reads the bools and numbers that the view set on
 * an animator. The plain view keeps one animator, the second changes its state machine for each
 * plant, and the third loads an object for each plant. Jobs go straight into the queue, so no
 * components are needed.
 */
#include "entities/production/EntityFarmView.h"

#include "engine/animation/StateAnimator.h"
#include "engine/assets/Template.h"
#include "entities/production/TestProduction.h"

namespace Tolvar::SDK {
namespace {

class EntityFarmViewTest : public testing::Test {
protected:
    EntityFarmViewTest() {
        const auto machine = [this](const char* id) {
            // The machines have a single state and no transitions: the parameters are there to be
            // read back, and nothing else changes them.
            town.Write(std::string(id) + ".json", R"({"type": "StateMachine", "parameters": [
                {"name": "empty"}, {"name": "grow"}, {"name": "ready"}, {"name": "get"}, {"name": "dead"},
                {"name": "stage", "kind": "Int"}, {"name": "drop", "kind": "Int"}],
                "layers": [{"states": [{"name": "still"}]}]})");
        };
        machine("wood");
        machine("bread");
        town.Write("views/woods.json",
                   R"({"object": {"name": "woods", "components": [{"type": "StateAnimator", "machine": "wood"}]}})");
    }
    /// A view of this class shows the field.
    StateAnimator& Show(const std::string& type, const std::string& fields) {
        // Each call writes its template under a new id, so a view never comes from one that was
        // loaded earlier with other fields.
        static int number = 0;
        const std::string id = fmt::format("views/plot{}", ++number);
        town.Write(id + ".json", fmt::format(R"({{"object": {{"components": [{{"type": "{}", {}}}], "children": [
            {{"key": "plant", "components": [{{"type": "StateAnimator", "machine": "wood"}}]}}]}}}})",
                                             type, fields));
        SceneObject& plot = Assets::Get<Template>(id)->Spawn();
        plot.Find<IEntityView>()->Init(field, field.EntityData());
        // The animator sits on the child, which the fields of the view name as "#plant".
        return *plot.FindBelow<StateAnimator>();
    }
    static std::string StateOf(const StateAnimator& plant) {
        std::string state;
        for (const char* name : {"empty", "grow", "ready", "get", "dead"}) {
            // Names are joined, so two states set at once would show up as "growready" and fail
            // the comparison.
            if (plant.GetBool(name)) state += name;
        }
        return fmt::format("{} {} {}", state, plant.GetInt("stage"), plant.GetInt("drop"));
    }

    TestProduction town;
    EntityFarm& field = town.Build<EntityFarm>("field");
};

TEST_F(EntityFarmViewTest, FollowsTheField) {
    const StateAnimator& plant = Show("EntityFarmView", R"("anim": "#plant")");
    EXPECT_EQ(StateOf(plant), "empty 0 0");
    field.Jobs()->AddJob(town.Kind("wood"));
    EXPECT_EQ(StateOf(plant), "grow 0 0");
    // The wood takes 10 seconds, and the stage is read after 3, 4, 8 and 9 of them: 0, 1, 1 and 2.
    for (const auto& [seconds, stage] : {std::pair{3, 0}, {1, 1}, {4, 1}, {1, 2}}) {
        town.Wait(seconds);
        EXPECT_EQ(StateOf(plant), fmt::format("grow {} 0", stage)) << field.Jobs()->Timer();
    }
    town.Wait(1);
    EXPECT_EQ(StateOf(plant), "ready 2 2");
    // A view that is made when the plant is ready knows the state and the drop, but its stage
    // starts at 0.
    EXPECT_EQ(StateOf(Show("EntityFarmView", R"("anim": "#plant")")), "ready 0 2");
    field.TryCollect();
    EXPECT_EQ(StateOf(plant), "get 2 0");
    town.Step();
    // "get" lasts until the next frame. The stage keeps its last value, so it means nothing while
    // the field is empty.
    EXPECT_EQ(StateOf(plant), "empty 2 0");

    field.StateChange(EntityState::BROKEN);
    EXPECT_EQ(StateOf(Show("EntityFarmView", R"("anim": "#plant")")), "dead 0 0");
}

TEST_F(EntityFarmViewTest, HasAnAnimationForEachPlant) {
    const StateAnimator& plant = Show("EntityFarmViewAnim", R"("anim": "#plant", "animators": [
        {"item": "items#bread", "controller": "bread", "scale": 2, "position": [0, 1, 0]}])");
    field.Jobs()->AddJob(town.Kind("bread"));
    EXPECT_EQ(plant.Machine()->Name(), "bread");
    // The scale applies to x and y, and z stays 1.
    EXPECT_EQ(plant.GetObject().LocalScale(), Vec3(2, 2, 1));
    town.Wait(10);
    EXPECT_EQ(StateOf(plant), "ready 0 1");
    field.TryCollect();
    field.Jobs()->AddJob(town.Kind("wood"));
    EXPECT_THAT(town.TakeLog(), testing::HasSubstr("No controller found for item wood"));
}

TEST_F(EntityFarmViewTest, LoadsAnObjectForEachPlant) {
    const SceneObject& place = Show("EntityFarmViewPrefab", R"("prefabParent": "#plant", "prefabLinks": [
        {"prefab": "views/woods", "items": ["items#wood"]}, {"prefab": "views/none", "items": ["items#bread"]}])")
                                   .GetObject();
    // Looks the plant up anew on each call, since the view makes and removes the object as the
    // crop changes.
    const auto plant = [&place] {
        const Ref<SceneObject> made = place.Child("woods");
        return made ? made->Find<StateAnimator>() : nullptr;
    };
    field.Jobs()->AddJob(town.Kind("wood"));
    field.Jobs()->OnProduceUpdate.Raise(*field.Jobs(), *field.Jobs()->GetCurrentJob());  // A tick during the load.
    // The object is loaded over several frames, and the state it missed must be set once it is
    // there.
    town.Step(10);
    ASSERT_TRUE(plant());
    EXPECT_EQ(StateOf(*plant()), "grow 0 0");
    field.Jobs()->DoCurrentJob();
    EXPECT_EQ(StateOf(*plant()), "ready 0 2");
    field.TryCollect();
    field.Jobs()->AddJob(town.Kind("bread"));
    town.Step(10);
    // The old plant goes even though the object for the new one can't be loaded.
    EXPECT_FALSE(plant());
    EXPECT_THAT(town.TakeLog(), testing::HasSubstr("Filed to load prefab at path: views/none"));
}

}  // namespace
}  // namespace Tolvar::SDK
