/*
 * Checks the order in which a camera draws what it sees. `Stage` places named things at a given
 * depth, and `Order` asks the camera for its visible ones and joins their names, the first drawn
 * coming first. No test steps the engine, so a change in the scene must show the next time the
 * camera is asked.
 */
#include "engine/drawing/DrawList.h"

#include "engine/drawing/Camera.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/MeshView.h"
#include "engine/drawing/SortGroup.h"
#include "engine/drawing/SpriteView.h"
#include "engine/particles/Particles.h"
#include "engine/TestEngine.h"

namespace Engine {
namespace {

/// A camera that looks north onto things at z, the nearer ones in front.
struct Stage {
    TestEngine engine;
    Camera& camera = SceneObject::Create("camera").Add<Camera>();

    // Things at a smaller z are nearer to this camera and therefore come later in the list.
    Stage() { camera.GetObject().SetPosition({0, 0, -100}); }

    template<class T = SpriteView>
    T& Place(std::string name, float z, SceneObject* parent = nullptr) {
        SceneObject& object = SceneObject::Create(std::move(name), parent);
        object.SetLocalPosition({0, 0, z});
        return object.Add<T>();
    }
    std::string Order() const {
        std::string names;
        for (const Drawable* drawable : camera.Visible()) names += (names.empty() ? "" : " ") + drawable->Name();
        return names;
    }
};

TEST(DrawList, HasOneOrderForAllKinds) {
    Stage stage;
    const Owned<Material> late = MakeOwned<Material>();
    late->SetQueue(1);

    stage.Place("smoke", 1).SetSortingLayer(SortingLayer::Fog);
    stage.Place<Particles>("sparks", 2);
    stage.Place("house", 3);
    stage.Place("tree", 5);
    stage.Place("glow", 9).SetMaterial(late);
    stage.Place("lifted", 7).SetSortingOrder(1);
    stage.Place("lowered", 0).SetSortingOrder(-1);
    stage.Place<MeshView>("road", -4).SetSortingLayer(SortingLayer::Ground);
    stage.Place<MeshView>("wall", 4);

    // Two people, one before the other: no part of the one comes between the parts of the other.
    SceneObject& far = stage.Place<SortGroup>("far", 3.5f).GetObject();
    // Inside a group, order and layer count only among its parts. The hat comes after the nearer
    // coat, but both stay behind the house, because the group stands at 3.5 and the house at 3.
    stage.Place("hat", 0, &far).SetSortingOrder(2);
    stage.Place("coat", -2, &far);
    SceneObject& near = stage.Place<SortGroup>("near", 2.5f).GetObject();
    stage.Place("body", 2, &near).SetSortingLayer(SortingLayer::Ground);

    // The layer decides first, then the sorting order, the material's queue and last the depth. So
    // "glow" at 9 follows "sparks" at 2 because of its queue, yet stays before "lifted", whose
    // sorting order is higher.
    EXPECT_EQ(stage.Order(), "road lowered tree wall coat hat house body sparks glow lifted smoke");
}

TEST(DrawList, EquallyNearOnesFollowTheTree) {
    Stage stage;
    SceneObject& first = stage.Place("a", 1.1f).GetObject();
    stage.Place("b", 0, &first);
    SceneObject& last = stage.Place("c", 1.1f).GetObject();
    EXPECT_EQ(stage.Order(), "a b c");
    // Siblings at equal depth are drawn in their order in the tree, and "b" stays right behind its
    // parent "a".
    last.SetSiblingIndex(0);
    EXPECT_EQ(stage.Order(), "c a b");
    // Rounding moves the two apart by less than anybody sees.
    last.SetPosition({0, 0, 0.1f + 0.7f + 0.3f});
    first.SetPosition({0, 0, 1.1f});
    EXPECT_EQ(stage.Order(), "c a b");
}

TEST(DrawList, FollowsEveryChange) {
    Stage stage;
    SpriteView& a = stage.Place("a", 5);
    SpriteView& b = stage.Place("b", 4);
    SceneObject& group = stage.Place<SortGroup>("group", 6).GetObject();
    struct Case {
        const char* name;
        std::function<void()> change;
        const char* order;
    };
    // Each case starts from what the one before it left, so they cannot be reordered or run alone.
    for (const Case& c : {
             Case{"at first", [] {}, "a b"},
             Case{"moved", [&] { a.GetObject().SetPosition({0, 0, 3}); }, "b a"},
             Case{"off", [&] { b.SetEnabled(false); }, "a"},
             Case{"on", [&] { b.SetEnabled(true); }, "b a"},
             Case{"moved into a group far behind", [&] { a.GetObject().SetParent(&group); }, "a b"},
             Case{"the group off", [&] { group.Find<SortGroup>()->SetEnabled(false); }, "b a"},
             Case{"the group on", [&] { group.Find<SortGroup>()->SetEnabled(true); }, "a b"},
             Case{"the group gone", [&] { group.Find<SortGroup>()->DestroyNow(); }, "b a"},
             Case{"on a layer not seen",
                  [&] {
                      a.GetObject().SetLayer(3);
                      // This mask shows every layer but the third; the next case shows the third
                      // alone, which hides "b" instead.
                      stage.camera.SetLayerMask(~(1u << 3));
                  },
                  "b"},
             Case{"seen again", [&] { stage.camera.SetLayerMask(1u << 3); }, "a"},
             Case{"beside the picture", [&] { a.GetObject().SetPosition({30, 0, 0}); }, ""},
             Case{"a wider picture", [&] { stage.camera.SetSize(40); }, "a"},
             Case{"behind the camera", [&] { a.GetObject().SetPosition({0, 0, -101}); }, ""},
         }) {
        SCOPED_TRACE(c.name);
        c.change();
        EXPECT_EQ(stage.Order(), c.order);
    }
}

TEST(DrawList, SortsAlongTheCamerasAxis) {
    Stage stage;
    // What lies further along the sort axis is drawn first. By depth that is "low", at 2 against
    // 1; by height it is "high", at 2 against 0.
    stage.Place("high", 1).GetObject().SetPosition({0, 2, 1});
    stage.Place("low", 2);
    EXPECT_EQ(stage.Order(), "low high");
    stage.camera.SetSortAxis(Up);
    EXPECT_EQ(stage.Order(), "high low");
}

}  // namespace
}  // namespace Engine
