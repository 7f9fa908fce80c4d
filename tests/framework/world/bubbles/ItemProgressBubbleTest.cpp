/*
 * Spawns a progress bubble for 5 pieces of an item and changes what the player owns. The text has
 * to follow the inventory by itself, and its colour turns from bad to good as 3 of 5 becomes 5 of
 * 5. A change made while the bubble is hidden must be there after Show.
 */
#include "world/bubbles/ItemProgressBubble.h"

#include "engine/assets/Template.h"
#include "engine/canvas/WorldLabel.h"
#include "gui/fonts/FontColorSettings.h"
#include "items/TestInventory.h"
#include "world/Types.h"

namespace Tolvar::SDK {
namespace {

TEST(ItemProgressBubble, FollowsWhatThePlayerHas) {
    TestInventory player;
    RegisterWorldTypes();
    player.Write("bubble.json", R"({"object": {"components": [
        {"type": "ItemProgressBubble", "CountText": "#text", "ItemImage": "#icon"},
        {"type": "WorldLabel", "key": "text"}, {"type": "SpriteView", "key": "icon"}]}})");
    auto& bubble = *Assets::Get<Template>("bubble")->Spawn().Find<ItemProgressBubble>();
    player.Items().AddItem(5, 3);
    bubble.Init({Item::Get(5), 5}, {});
    EXPECT_EQ(bubble.CountText()->Text(), "3/5");
    EXPECT_EQ(bubble.CountText()->GetColor(), FontColorSettings::BadColor());
    player.Items().AddItem(5, 2);
    EXPECT_EQ(bubble.CountText()->Text(), "5/5");
    EXPECT_EQ(bubble.CountText()->GetColor(), FontColorSettings::GoodColor());

    bubble.Hide();
    player.Items().AddItem(5, 2);
    bubble.Show();
    // What the player has is not capped at what is needed: 5 + 2 gives 7/5.
    EXPECT_EQ(bubble.CountText()->Text(), "7/5");
}

}  // namespace
}  // namespace Tolvar::SDK
