#include "engine/drawing/Material.h"
#include "engine/drawing/SpriteView.h"
#include "units/appearance/MobPrefabPool.h"
#include "units/TestYard.h"

namespace Tolvar::SDK {
namespace {

TEST(MobPrefabPoolTest, SharesReleasedCopiesAndSkipsDeadOnes) {
    TestYard yard;
    yard.Write("cow.json", R"({"object": {"name": "cow", "components": [
        {"type": "TownUnit"}, {"type": "UnitAppearance2D"}, {"type": "UnitAppearanceConfig", "Height": 2}]}})");
    yard.Write("tree.json", R"({"object": {"name": "tree"}})");
    const Ref<Template> cow = Assets::Get<Template>("cow"), tree = Assets::Get<Template>("tree");
    auto& first = SceneObject::Create("first").Add<MobPrefabPool>();
    auto& second = SceneObject::Create("second").Add<MobPrefabPool>();

    const Ref<SceneObject> copy = first.Init(cow);
    EXPECT_EQ(copy->LocalScale(), (Vec3{-0.5f, 0.5f, 0.5f}));
    EXPECT_FALSE(copy->Find<Unit>()->IsEnabled());
    first.Init(tree);
    EXPECT_FALSE(copy->IsActive());
    EXPECT_EQ(second.Init(cow), copy);

    second.Deinit();
    second.GetObject().DestroyNow();
    EXPECT_TRUE(first.Init(cow)->IsActiveInScene());
}

TEST(MobPrefabPoolTest, ShowsItsDefaultOnlyWhileEnabledAndReleasesItInItsOwnColours) {
    TestYard yard;
    yard.Write("tree.json", R"({"object": {"name": "tree", "components": [{"type": "SpriteView"}]}})");
    yard.Write("display.json", R"({"object": {"components": [{"type": "MobPrefabPool", "prefabDefault": "tree"}]}})");
    MobPrefabPool& display = *Assets::Get<Template>("display")->Spawn().Find<MobPrefabPool>();
    display.SetEnabled(false);
    yard.StepSeconds(0.5);
    EXPECT_FALSE(display.CurrentPrefab());

    display.SetEnabled(true);
    const Ref<SpriteView> view = display.CurrentPrefab()->Find<SpriteView>();
    const Ref<Material> original = view->GetMaterial();
    const Owned<Material> grey = MakeOwned<Material>();
    display.ReColor(grey.Get());
    EXPECT_EQ(view->GetMaterial(), grey.Get());
    display.Deinit();
    EXPECT_EQ(view->GetMaterial(), original);
}

}  // namespace
}  // namespace Tolvar::SDK
