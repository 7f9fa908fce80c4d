/*
 * Loads a scene in which a PrefabSpawner on a pole makes lanterns, and follows them through
 * enabling, disabling, delay and another parent. Each test gives the spawner its own fields by way
 * of Festival and then drives it by switching or moving the pole. Without a delay the lantern is
 * there as soon as the scene is loaded, so those tests look for it without a step.
 */
#include "presentation/effects/PrefabSpawner.h"

#include "engine/assets/TestContent.h"

namespace Tolvar::SDK {
namespace {

/// A pole with a spawner two units above the ground, and a sky beside it.
struct Festival : TestContent {
    explicit Festival(std::string_view fields) {
        // The type and the lantern have to be known before the scene is loaded, since the spawner
        // acts during the load.
        Type::Register<PrefabSpawner>();
        Write("lantern.json", R"({ "object": { "name": "lantern", "rotation": [0, 0, 90], "scale": [3, 3, 3] } })");
        // The fields follow a comma in the JSON, so at least one has to be given. Doubled braces
        // stand for single ones, and the lone pair takes the fields.
        Write("scenes/town.json", fmt::format(R"({{ "object": {{ "children": [
            {{ "name": "pole", "position": [1, 0, 0], "components": [
                {{ "type": "PrefabSpawner", "Prefab": "lantern", "Position": [0, 2, 0], {} }} ] }},
            {{ "name": "sky", "key": "sky" }} ] }} }})",
                                              fields));
        Scenes::Load("town");
        pole = Scenes::FindObject("pole");
    }
    static std::vector<Ref<SceneObject>> Lanterns(const char* parent) {
        std::vector<Ref<SceneObject>> lanterns;
        // The children are copied into references, so the list can be kept while the tree changes.
        for (SceneObject* child : Scenes::FindObject(parent)->Children()) lanterns.emplace_back(child);
        return lanterns;
    }

    Ref<SceneObject> pole;
};

TEST(PrefabSpawner, PlacesOneCopy) {
    Festival festival(R"("KeepPrefabRotation": true)");
    festival.pole->SetActive(false);
    festival.pole->SetActive(true);
    // The lantern stayed when the pole was switched off, so switching it on must not add a second.
    ASSERT_EQ(Festival::Lanterns("pole").size(), 1u);
    const Ref<SceneObject> lantern = Festival::Lanterns("pole")[0];
    EXPECT_TRUE(lantern->IsActiveInScene());
    EXPECT_EQ(lantern->Position(), (Vec3{1, 2, 0}));
    // The pattern's 90 degrees about z turn the right axis upwards. Its scale of 3 is not kept:
    // the copy has 1.
    EXPECT_EQ(lantern->RightAxis(), Up);
    EXPECT_EQ(lantern->LocalScale(), (Vec3{1, 1, 1}));
}

TEST(PrefabSpawner, UsesAgainWhatItGaveBack) {
    Festival festival(R"("DespawnOnDisable": true, "KeepPrefabRotation": false)");
    const Ref<SceneObject> lantern = Festival::Lanterns("pole")[0];
    // Without the pattern's rotation the axis points right as usual.
    EXPECT_EQ(lantern->RightAxis(), Right);
    festival.pole->SetActive(false);
    EXPECT_FALSE(lantern->IsActive());
    // The lantern is not merely hidden but taken from the pole; the same object, not a new copy,
    // returns when the pole is enabled.
    EXPECT_THAT(Festival::Lanterns("pole"), testing::IsEmpty());
    festival.pole->SetActive(true);
    EXPECT_THAT(Festival::Lanterns("pole"), testing::ElementsAre(lantern));
}

TEST(PrefabSpawner, WaitsUnlessItGoesOffMeanwhile) {
    Festival festival(R"("SpawnDelay": 1)");
    festival.engine.Step(1, 0.9);
    // Switching off ends the wait. After the return 0.9 seconds are too few, though the pole has
    // been active for 1.8 in all; only another 0.9 complete the delay of 1.
    festival.pole->SetActive(false);
    festival.engine.Step(1, 0.9);
    festival.pole->SetActive(true);
    festival.engine.Step(1, 0.9);
    EXPECT_THAT(Festival::Lanterns("pole"), testing::IsEmpty());
    festival.engine.Step(1, 0.9);
    EXPECT_EQ(Festival::Lanterns("pole").size(), 1u);
}

TEST(PrefabSpawner, IsFollowedFromElsewhere) {
    Festival festival(R"("ReparentTo": "#sky", "AttachToOriginalPosition": true)");
    const Ref<SceneObject> lantern = Festival::Lanterns("sky")[0];
    // Moves the pole, lets a step pass and tells whether the lantern is two units above it, as
    // Position in the scene says.
    const auto follows = [&](Vec3 place) {
        festival.pole->SetPosition(place);
        festival.engine.Step();
        return lantern->Position() == place + Up * 2;
    };
    EXPECT_TRUE(follows({5, 0, 0}));
    festival.pole->SetActive(false);
    // The lantern stays where it was while the spawner is off, and catches up once it is on again.
    EXPECT_FALSE(follows({6, 0, 0}));
    festival.pole->SetActive(true);
    EXPECT_TRUE(follows({7, 0, 0}));
    // The spawner is still active and has lost what it moves; the step must pass without a
    // message.
    lantern->DestroyNow();
    festival.engine.Step();
    EXPECT_EQ(festival.engine.TakeLog(), "");
}

}  // namespace
}  // namespace Tolvar::SDK
