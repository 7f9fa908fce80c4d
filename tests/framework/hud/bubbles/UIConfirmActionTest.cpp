/*
 * Checks how the player is asked to confirm a placement, either in bubbles over the object or in a
 * window, and how a button puts a building into storage. The fixture writes an interface scene
 * with the confirming window, loads it and then the map, and drops an object early so that the
 * question comes up. Tests answer through the bubbles' buttons or the window's bound operations
 * and look at the drag afterwards. The storage test stands apart, with a town and a captured
 * dialog of its own.
 */
#include "hud/bubbles/UIConfirmAction.h"

#include <gmock/gmock.h>

#include "engine/canvas/Label.h"
#include "entities/map/TestMapObjects.h"
#include "gui/windows/GUIController.h"
#include "gui/windows/GUIManager.h"
#include "hud/Types.h"
#include "world/bubbles/BubbleButton.h"
#include "world/bubbles/Bubbles.h"
#include "world/map/TestMap.h"

namespace Tolvar::SDK {
namespace {

class UIConfirmActionTest : public MapTest {
protected:
    /// The window's settings, each with a comma before it.
    void Load(const std::string& settings) {
        // The types come first, because the scene names them in its JSON, and the templates must
        // be written before `Scenes::Load` reads the scene.
        RegisterHudTypes();
        content.Write("button.json", R"({"object": {"components": [{"type": "BubbleIcon"}]}})");
        content.Write("scenes/interface.json", R"({"object": {"children": [
            {"components": [{"type": "Tolvar.SDK.Bubbles", "bubblesByEnum": {"Button": "button"}}]},
            {"components": [{"type": "GUIManager"}, {"type": "Canvas", "camera": "#eye"}, {"type": "Rect"}], "children": [
                {"components": [{"type": "Camera", "key": "eye", "overlay": true, "layerMask": 0}]},
                {"name": "window", "active": false, "components": [
                    {"type": "Rect"}, {"type": "Label", "key": "question"},
                    {"type": "UIConfirmAction", "question": "#question",
                     "confirmBubble": "button", "cancelBubble": "button",
                     "customButtons": [{"type": "Tolvar.SDK.GUI.FlipButton"}])" +
                                                   settings + R"(}]}]}]}})");
        Scenes::Load("interface");
        // The map comes after the interface, so the confirming window already exists when an
        // object is dragged.
        MapTest::Load(R"(, "alwaysShowDragConfirm": false)");
    }

    /// Lets go of it before it is sure that the player meant to carry it.
    Thing& DropByAccident() {
        Thing& house = Put({0.5f, 0, 0.5f});
        Grid().StartDrag(house);
        Step(2);
        return house;
    }
    std::vector<Ref<BubbleButton>> Buttons(const Thing& thing) {
        // Names the base to say which `GetObject` is meant.
        return thing.Component::GetObject().FindAllBelow<BubbleButton>();
    }
};

TEST_F(UIConfirmActionTest, AsksInBubbles) {
    Load("");
    const Thing& house = DropByAccident();
    EXPECT_EQ(Map::DraggedObject(), &house);
    // Confirm and cancel make two; the flip button from `customButtons` adds a third only if the
    // object can be flipped.
    ASSERT_EQ(Buttons(house).size(), house.IsFlipable() ? 3u : 2u);
    EXPECT_FALSE(GUIManager::IsWindowOpened<UIConfirmAction>());
    Buttons(house).front()->OnTap();
    Step(2);
    EXPECT_EQ(Map::DraggedObject(), nullptr);
    EXPECT_EQ(Buttons(house).size(), 0u);
}

TEST_F(UIConfirmActionTest, OffersNoCancelWhileALessonForbidsIt) {
    Load("");
    // Blocking the UI takes the cancel button away, so one fewer remains than in the test above.
    GameCamera::Block(&Grid(), Restrictions::UI);
    const Thing& house = DropByAccident();
    EXPECT_EQ(Buttons(house).size(), house.IsFlipable() ? 2u : 1u);
}

TEST_F(UIConfirmActionTest, AsksInTheWindow) {
    Load(R"(, "useConfirmationBubbles": false)");
    const Thing& house = DropByAccident();
    const Ref<UIConfirmAction> window = GUIManager::GetOpened<UIConfirmAction>();
    ASSERT_TRUE(window);
    // Calls the operation by the name it is bound under, as no button is built in this scene.
    BoundOperation::Find(window.Get(), "Cancel").Call();
    EXPECT_EQ(Map::DraggedObject(), nullptr);
    EXPECT_FALSE(window->IsOpened());
    EXPECT_EQ(house.lifted, 0);

    // A question from another caller.
    std::string answer;
    // The confirming action is set and the cancelling one left empty, so cancelling must close the
    // window without calling anything.
    GUIManager::OpenWindow<UIConfirmAction>()->Init(Action(window.Get(), [&] { answer = "yes"; }), {}, "sure");
    EXPECT_EQ(window->Find<Label>()->Text(), "#!#sure#!#");
    BoundOperation::Find(window.Get(), "Cancel").Call();
    EXPECT_FALSE(window->IsOpened());
    EXPECT_EQ(answer, "");
}

TEST(InStorageButton, TakesWhatBelongsToItAlong) {
    // Both buildings can be stored through the settings of their category, but just the house has
    // a shop pack, which the button requires.
    TestMapObjects town(R"({"buildings/": {
        "settings": {"category": "buildings", "componentSettings": {"MAP": {"storeable": true}}},
        "house": {"id": 1, "view": "views/house", "components": {"MAP": {}, "SHOP": {"packs": [{"level": 1}]}}},
        "shed": {"id": 2, "view": "views/house", "components": {"MAP": {}}}}})");
    GUIController::Elements dialog;
    // Keeps the elements of the dialog so that the test can press its button later.
    GUIController::CallDialog.Add(&town.Registry(),
                                  [&](const GUIController::DialogRequest& shown) { dialog = shown.elements; });
    const Ref<EntityBase> house = town.Put("house", {1, 0, 0.5f}).Entity(), shed = town.Put("shed", {5, 0, 5}).Entity();
    // As a child of the house, the shed has to go into storage with it, although the button isn't
    // offered for the shed itself.
    shed->SetParent(house);
    MapObject& object = *house->GetData<ComponentMapObjectData>()->GetMapObject();
    const InStorageButton button;
    EXPECT_TRUE(button.IsActive(object));
    EXPECT_FALSE(button.IsActive(*shed->GetData<ComponentMapObjectData>()->GetMapObject())) << "it isn't sold";

    button.Press(object);
    ASSERT_EQ(dialog.size(), 3u);
    // Pressing merely asks; nothing is stored until the dialog is answered.
    EXPECT_TRUE(town.Registry().GetEntitiesInStorage().empty());
    // The second element is the button that agrees. The cast to a reference throws if another kind
    // of element stands there.
    dynamic_cast<const GUIController::ButtonDefault&>(*dialog[1]).Action();
    // The order matters to `ElementsAre`: the child is stored before its parent.
    EXPECT_THAT(town.Registry().GetEntitiesInStorage(),
                testing::ElementsAre(town.Record("shed"), town.Record("house")));
    EXPECT_TRUE(town.Registry().GetEntities().empty());
}

}  // namespace
}  // namespace Tolvar::SDK
