/*
 * Checks that asking for the entities that use items up opens a dialog listing them. The request
 * goes through the preset, whose type is set to buildings, to the dialog, which fills a copy of
 * its inactive list template with one card for each entity. The test reads the cards back from the
 * interface and compares the dialog's picture.
 */
#include "itemgui/dialogs/UIDialogLists.h"

#include "engine/assets/Template.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/drawing/Sprite.h"
#include "entities/TestEntities.h"
#include "gui/windows/GUIManager.h"
#include "itemgui/Types.h"
#include "itemgui/widgets/ItemPrefab.h"

namespace Tolvar::SDK {
namespace {

TEST(UIDialogEntities, ShowsWhoUsesItemsUp) {
    // The types are registered by the fixture, before the JSON below names them.
    TestEntities game(TestEntities::Records, [] { RegisterItemGuiTypes(); });
    game.Write("card.json", R"({"object": {"components": [{"type": "Label", "key": "name"},
                                                          {"type": "ItemPrefab", "Text": "#name"}]}})");
    game.Write("interface.json", R"({"object": {
        "components": [{"type": "Rect"}, {"type": "Canvas"}, {"type": "GUIManager"}],
        "children": [
            {"components": [{"type": "ConsumingEntitiesPreset", "Type": "buildings"}]},
            {"components": [{"type": "UIDialog", "titleText": "#title", "picture": "#picture",
                             "elementPanel": "#elements", "links": {"EntitiesList": "#list"}}],
             "children": [{"components": [{"type": "Label", "key": "title"}]}, {"key": "elements"},
                          {"components": [{"type": "Image", "key": "picture"}]},
                          {"active": false, "children": [
                              {"components": [{"type": "UIDialogEntities", "key": "list", "Message": "#message", "Items": "#cards"}],
                               "children": [{"components": [{"type": "Label", "key": "message"}]},
                                            {"components": [{"type": "GUIList", "key": "cards", "prefab": "card"}]}]}]}]}
        ]}})");
    SceneObject& interface = Assets::Get<Template>("interface")->Spawn();
    game.Step(10);
    game.Make("tree");
    game.Make("mill");
    game.Make("house");
    // The icon must exist as an asset before the mill's record refers to it by name.
    game.Write("mill-icon.json", R"({"type": "Sprite"})");
    TestItems::Fill(*TestEntities::Record("mill"), R"({"icon": "mill-icon"})");

    GUIController::ShowConsumingEntities({});
    std::string cards;
    // The search covers the whole interface, and its only cards are those the list has made.
    for (const Ref<ItemPrefab>& card : interface.FindAllBelow<ItemPrefab>()) cards += card->Entry()->Name() + " ";
    // The tree is left out, and the others keep the order in which they were made.
    EXPECT_EQ(cards, "mill house ");
    // The picture shows the icon of the mill, the first entity listed.
    EXPECT_EQ(interface.FindBelow<Image>()->GetSprite(), Assets::Get<Sprite>("mill-icon"));
}

}  // namespace
}  // namespace Tolvar::SDK
