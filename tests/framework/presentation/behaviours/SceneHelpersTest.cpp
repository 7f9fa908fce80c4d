/*
 * Tests scene helpers that act on objects other than their own or across scene loads: camera
 * settings, visibility by scene name and materials chosen by mode. Each test builds its objects
 * from JSON, where "#" and a key refer to another object or component. The camera and scene tests
 * need steps before the result can be read, while a change of mode shows at once.
 */
#include "core/runtime/Delay.h"
#include "engine/canvas/Image.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/SpriteView.h"
#include "presentation/BuiltObjects.h"
#include "presentation/modes/ModeSwitcher.h"

namespace Tolvar::SDK {
namespace {

using SceneHelpers = BuiltObjects;

TEST_F(SceneHelpers, CamerasTakeTheirSizeFromAnotherAndTheirSortAxisByTag) {
    SceneObject& rig = Build(R"({"components": [
        {"type": "CameraResizer", "refCamera": "#main", "sourceCamera": "#second"},
        {"type": "TransparencySortModeFeature", "sortMode": "CustomAxis", "sortAxis": [1, 0, 0]}], "children": [
        {"tag": "MainCamera", "components": [{"type": "Camera", "key": "main"}]},
        {"components": [{"type": "Camera", "key": "second"}]}]})");
    Camera& main = *rig.Children()[0]->Find<Camera>();
    Camera& second = *rig.Children()[1]->Find<Camera>();
    // Taken before the step, to show below that the sort axis reaches only the camera tagged
    // MainCamera.
    const Vec3 usualAxis = second.SortAxis();
    main.SetSize(17);
    Step();
    // The size goes from refCamera to sourceCamera, that is from main to second.
    EXPECT_EQ(second.Size(), 17);
    EXPECT_EQ(main.SortAxis(), (Vec3{1, 0, 0}));
    EXPECT_EQ(second.SortAxis(), usualAxis);
}

TEST_F(SceneHelpers, AnObjectOfOneSceneHidesInOthersAndComesBack) {
    // The scheduler and the sign both have to last through the loads below, which replace the
    // scene.
    SceneObject::Create("scheduler").Add<Delay>().GetObject().SurviveSceneLoads();
    SceneObject& sign = Build(R"({"components": [{"type": "SceneVisible", "sceneName": "farm"}]})");
    sign.SurviveSceneLoads();
    // The island comes first, so that the farm has to bring back a sign that is already inactive
    // and not merely leave it shown.
    for (const auto& [scene, isShown] : {std::pair{"island", false}, std::pair{"farm", true}}) {
        content.Write(fmt::format("scenes/{}.json", scene), R"({"object": {}})");
        Scenes::Load(scene);
        Step(3);
        EXPECT_EQ(sign.IsActive(), isShown) << scene;
    }
}

TEST_F(SceneHelpers, AModeGivesItsMaterialToSpritesAndImagesBelowAnObject) {
    content.Write("grey.json", R"({"type": "Material"})");
    // Mode 0 is empty and mode 1 holds the switch. Its Parent is the face, so the card's own
    // sprite, one level above, must keep its material.
    SceneObject& card = Build(R"({"components": [{"type": "SpriteView"}, {"type": "ModeSwitcher", "ModeObjects": [
            {}, {"Data": [{"type": "SwitchMaterials", "Parent": "#face", "Material": "grey"}]}]}],
        "children": [{"name": "face", "key": "face", "components": [{"type": "SpriteView"}],
                      "children": [{"components": [{"type": "Rect"}, {"type": "Image"}]}]}]})");
    const Ref<Material> grey = Assets::Get<Material>("grey");
    card.Find<ModeSwitcher>()->SetMode(1);
    // The face itself counts as well as what is below it, and both kinds of drawable are reached:
    // a SpriteView here and an Image in its child.
    EXPECT_EQ(card.Child("face")->Find<SpriteView>()->GetMaterial(), grey);
    EXPECT_EQ(card.FindBelow<Image>()->GetMaterial(), grey);
    EXPECT_NE(card.Find<SpriteView>()->GetMaterial(), grey);
}

}  // namespace
}  // namespace Tolvar::SDK
