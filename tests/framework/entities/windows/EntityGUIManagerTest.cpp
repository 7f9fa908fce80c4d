/*
 * Checks which window a tap on a building opens, given links by class, by record and by category.
 * Each case builds an interface with two windows, fills EntityGUIManager with the case's links,
 * taps a house and looks at which window is open.
 */
#include "entities/windows/EntityGUIManager.h"

#include "engine/canvas/Canvas.h"
#include "entities/map/TestMapObjects.h"
#include "entities/windows/EntityWindowBase.h"

namespace Tolvar::SDK {
namespace {

class UIHouse final : public EntityWindowBase {
public:
    static void Describe(TypeBuilder<UIHouse>& type) { type.Name("UIHouse").Base<EntityWindowBase>(); }
};
// A plain window that knows nothing of entities, to show that a link may name such a window too.
class UIBuildings final : public WindowBase {
public:
    static void Describe(TypeBuilder<UIBuildings>& type) { type.Name("UIBuildings").Base<WindowBase>(); }
};

TEST(EntityGUIManager, OpensTheWindowOfTheFirstLinkThatFits) {
    struct Case {
        const char *name, *links;
        bool opensHouse, opensBuildings;
    };
    // Class links are tried first, then records, then categories, whatever their order in the
    // JSON. In "a class before both" the house is no EntityTemporary, so the second class link
    // fits and wins over the record. In the last case the class link fits but has no window, and
    // that ends the search: the category is not tried.
    for (const Case& c : {
             Case{"none", "{}", false, false},
             Case{"a record before its category",
                  R"({"categoryLinks": [{"category": "buildings", "window": "UIBuildings"}],
                      "entityLinks": [{"entity": "entities#house", "window": "UIHouse"}]})",
                  true, false},
             Case{"another record",
                  R"({"categoryLinks": [{"category": "buildings", "window": "UIBuildings"}],
                      "entityLinks": [{"entity": "entities#cow", "window": "UIHouse"}]})",
                  false, true},
             Case{"a class before both",
                  R"({"entityLinks": [{"entity": "entities#house", "window": "UIHouse"}],
                      "behaviourLinks": [{"behaviour": "EntityTemporary", "window": "UIHouse"},
                                         {"behaviour": "EntityBase", "window": "UIBuildings"}]})",
                  false, true},
             Case{"a class without a window",
                  R"({"behaviourLinks": [{"behaviour": "EntityBase"}],
                      "categoryLinks": [{"category": "buildings", "window": "UIBuildings"}]})",
                  false, false},
         }) {
        SCOPED_TRACE(c.name);
        TestMapObjects town;
        // The links and the scene use these types, so they are registered before either is set up.
        Type::Register<UIHouse>();
        Type::Register<UIBuildings>();
        SceneObject& root = SceneObject::Create("interface");
        // Kept inactive while it is built, so that GUIManager wakes up with the canvas and both
        // windows in place.
        root.SetActive(false);
        SceneObject& canvas = SceneObject::Create("canvas", &root);
        canvas.Add<Canvas>();
        SceneObject::Create("house", &canvas).Add<UIHouse>();
        SceneObject::Create("buildings", &canvas).Add<UIBuildings>();
        root.Add<GUIManager>();
        root.SetActive(true);
        TestItems::Fill(root.Add<EntityGUIManager>(), c.links);
        town.Step(20);

        ComponentMapObjectData& house = town.Put("house", {});
        house.GetMapObject()->OnTap();
        EXPECT_EQ(GUIManager::IsWindowOpened<UIHouse>(), c.opensHouse);
        EXPECT_EQ(GUIManager::IsWindowOpened<UIBuildings>(), c.opensBuildings);
        // Only UIHouse is an entity window, so only it can tell for whom it was opened.
        if (c.opensHouse) EXPECT_EQ(GUIManager::GetWindow<UIHouse>()->CurrentEntity(), house.Entity());
    }
}

}  // namespace
}  // namespace Tolvar::SDK
