/*
 * Checks how MobPrefabPool components show copies of templates and share them through a common
 * store. Init shows a copy and gives up the one shown before; Deinit gives it up with no
 * successor. In the last test a key travels from a request event through CustomMobUI to the pool,
 * whose CurrentPrefab is read back.
 */
#include "engine/drawing/Material.h"
#include "engine/drawing/SpriteView.h"
#include "entities/TestEntities.h"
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
    // With Height 2 the figure comes out at half size, and the negative x mirrors it.
    EXPECT_EQ(copy->LocalScale(), (Vec3{-0.5f, 0.5f, 0.5f}));
    EXPECT_FALSE(copy->Find<Unit>()->IsEnabled());
    first.Init(tree);
    EXPECT_FALSE(copy->IsActive());
    // The very copy that the first pool gave up for the tree turns up here, so released copies are
    // not kept per pool.
    EXPECT_EQ(second.Init(cow), copy);

    // The cow is released and then its last holder destroyed; a pool asked afterwards must still
    // deliver one that is active in the scene.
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
    // No step lies between SetEnabled and this line, so the default has to be there at once.
    const Ref<SpriteView> view = display.CurrentPrefab()->Find<SpriteView>();
    const Ref<Material> original = view->GetMaterial();
    const Owned<Material> grey = MakeOwned<Material>();
    display.ReColor(grey.Get());
    EXPECT_EQ(view->GetMaterial(), grey.Get());
    // A released copy may be shown again by another pool, so it must not carry the grey along.
    display.Deinit();
    EXPECT_EQ(view->GetMaterial(), original);
}

class FigureRequester final : public Component, public IUseUIMob {
public:
    static void Describe(TypeBuilder<FigureRequester>& type) { type.Name("FigureRequester").Base<Component>(); }
    Event<const std::string&>& OnUIMobRequest() override { return request; }

private:
    Event<const std::string&> request;
};

TEST(CustomMobUI, ShowsTheRequestedCharacterUntilItsWindowCloses) {
    TestEntities town(TestEntities::Records, RegisterUnitTypes);
    // window.json names this type, so it has to be registered before the template is loaded.
    Type::Register<FigureRequester>();
    town.Write("window.json", R"({"object": {"components": [
        {"type": "CharacterPrefabs", "Prefabs": [
            {"Entity": "entities#tree", "Prefab": "views/tree", "StaticPrefab": "views/house"}]},
        {"type": "FigureRequester", "key": "window"}, {"type": "MobPrefabPool", "key": "pool"},
        {"type": "CustomMobUI", "_targetUI": "#window", "mobPrefabPool": "#pool", "index": [
            {"key": "living", "displayCharacter": {"Entity": "entities#tree"}},
            {"key": "still", "displayCharacter": {"Entity": "entities#tree", "IsStaticPrefab": true}}]}]}})");
    SceneObject& window = Assets::Get<Template>("window")->Spawn();
    const auto shownAfter = [&](const std::string& key) {
        window.Find<FigureRequester>()->OnUIMobRequest().Raise(key);
        const Ref<SceneObject> figure = window.Find<MobPrefabPool>()->CurrentPrefab();
        return figure ? figure->Name() : "";
    };
    EXPECT_EQ(shownAfter("living"), "tree");
    EXPECT_EQ(shownAfter("still"), "house");
    // A key missing from the index changes nothing: the house stays.
    EXPECT_EQ(shownAfter("unknown"), "house");

    window.SetActive(false);
    window.SetActive(true);
    EXPECT_EQ(shownAfter("unknown"), "") << "the last figure must not return";
    EXPECT_EQ(shownAfter("living"), "tree");
}

}  // namespace
}  // namespace Tolvar::SDK
