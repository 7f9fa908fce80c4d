/*
 * Checks how drawing orders follow from depth, from child groups and from an animated number, and
 * that one event sets the sprite of several views. The fixture builds a main camera, against which
 * the depths are measured. Sorting is done in a frame, so a test has to step the engine between
 * moving something and reading its order.
 */
#include "engine/drawing/Camera.h"
#include "engine/drawing/SortGroup.h"
#include "engine/drawing/SpriteView.h"
#include "engine/types/DesignerEvent.h"
#include "engine/types/Fields.h"
#include "presentation/BuiltObjects.h"
#include "presentation/sorting/AnimatableSortingOrder.h"
#include "presentation/sorting/SortingGroupSorter.h"
#include "presentation/sorting/SpriteSorter.h"

namespace Tolvar::SDK {
namespace {

class SortedObjects : public BuiltObjects {
protected:
    // Looks along z: what is nearer has the smaller z.
    SortedObjects() { Build(R"({"tag": "MainCamera", "components": [{"type": "Camera"}]})"); }
};

TEST_F(SortedObjects, DrawNearerSpritesLater) {
    SceneObject& tree = Build(R"({"components": [{"type": "SpriteSorter"}]})");
    struct Case {
        float depth;
        int order;
    };
    // The order is the depth times -1000, rounded with halves going to the even number: -0.0025
    // gives 2.5 and so 2, while -0.0035 gives 3.5 and so 4.
    const Case cases[] = {{0, 0}, {-0.0025f, 2}, {-0.0035f, 4}, {0.0025f, -2}, {1, -1000}};
    std::vector<SpriteView*> leaves;
    for (const Case& c : cases) {
        SceneObject& leaf = SceneObject::Create("leaf", &tree);
        leaf.SetLocalPosition({0, 0, c.depth});
        leaves.push_back(&leaf.Add<SpriteView>());
    }
    Step();
    for (size_t i = 0; i < leaves.size(); ++i) EXPECT_EQ(leaves[i]->SortingOrder(), cases[i].order);
}

// The parent carries a SortGroup of its own while at least one group is below it, and loses it in
// the step after the last one has gone.
TEST_F(SortedObjects, AreAGroupAsLongAsGroupsAreBelow) {
    SceneObject& yard = Build(R"({"components": [{"type": "SortingGroupSorter"}], "children": [
        {"name": "far", "position": [0, 0, 1], "components": [{"type": "SortGroup"}]},
        {"name": "near", "position": [0, 0, -1], "components": [{"type": "SortGroup"}]}]})");
    Step(3);
    EXPECT_TRUE(yard.Find<SortGroup>());
    EXPECT_EQ(yard.Child("far")->Find<SortGroup>()->SortingOrder(), -1000);
    EXPECT_EQ(yard.Child("near")->Find<SortGroup>()->SortingOrder(), 1000);
    yard.Child("far")->DestroyNow();
    Step();
    EXPECT_TRUE(yard.Find<SortGroup>());
    yard.Child("near")->DestroyNow();
    Step();
    EXPECT_FALSE(yard.Find<SortGroup>());
    // Gets its group before it joins the yard, so the sorter has to notice the new child and not
    // just an added component.
    SceneObject& newcomer = SceneObject::Create("newcomer");
    newcomer.Add<SortGroup>();
    newcomer.SetParent(&yard);
    Step();
    EXPECT_TRUE(yard.Find<SortGroup>());
}

TEST_F(SortedObjects, TakeTheirOrderFromAClip) {
    SceneObject& arm =
        Build(R"({"components": [{"type": "SpriteView", "order": 7}, {"type": "AnimatableSortingOrder"}]})");
    Step();
    // Until a number is written, the sprite keeps the order it was built with.
    EXPECT_EQ(arm.Find<SpriteView>()->SortingOrder(), 7);
    // Fractions are cut off towards zero: -3.9 gives -3, where rounding down would give -4.
    for (const auto& [number, order] : {std::pair(3.9f, 3), std::pair(-3.9f, -3)}) {
        FieldContext context;
        ReadFields(*arm.Find<AnimatableSortingOrder>(), {{"sortingLayer", number}}, context);
        Step();
        EXPECT_EQ(arm.Find<SpriteView>()->SortingOrder(), order);
    }
}

TEST_F(SortedObjects, GetOnePictureTogether) {
    content.Write("leaf.json", R"({"type": "Sprite"})");
    SceneObject& tree = Build(R"({"components": [{"type": "SpriteSetter", "sprites": ["#a", "#b"]}],
        "children": [{"key": "a", "components": [{"type": "SpriteView"}]}, {"key": "b", "components": [{"type": "SpriteView"}]}]})");
    const Ref<Sprite> leaf = Assets::Get<Sprite>("leaf");
    // The event names the scene object, and "Set" is found on the component there.
    DesignerEvent{{&tree, "Set", leaf}}.Raise();
    for (const SceneObject* child : tree.Children()) EXPECT_EQ(child->Find<SpriteView>()->GetSprite(), leaf);
}

}  // namespace
}  // namespace Tolvar::SDK
