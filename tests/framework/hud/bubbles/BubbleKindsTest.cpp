/*
 * Checks three kinds of bubbles: one with a price tag, one that depends on an owned item or a
 * ready video, and a timed icon from the older interface. The fixture registers the types and
 * writes the icon template first, because the scene it builds next refers to both.
 */
#include "core/facades/TestAds.h"
#include "gui/TestWidgets.h"
#include "hud/bubbles/BubbleKinds.h"
#include "hud/Types.h"
#include "world/bubbles/BubbleNode.h"
#include "world/bubbles/Bubbles.h"
#include "world/bubbles/BubblesObsolete.h"

namespace Tolvar::SDK {
namespace {

class BubbleKinds : public WidgetTest {
protected:
    BubbleKinds() {
        RegisterHudTypes();
        Write("icon.json", R"({"object": {"components": [{"type": "BubbleIcon"}]}})");
        Build(R"({"components": [{"type": "Tolvar.SDK.Bubbles", "bubblesByEnum": {"Drop": "icon"}},
            {"type": "BubblesObsolete", "BubbleIconPrefab": "icon"}]})");
    }

    static size_t BubblesOn(const SceneObject& object) { return object.FindAllBelow<Bubble>().size(); }
};

TEST_F(BubbleKinds, APriceIsShownOnlyIfThereIsOne) {
    // The tag starts inactive and the mode switcher turns it on: the first mode has no data, the
    // second switches on "#tag". A price therefore has to select the second mode, and a null price
    // the first.
    auto& bubble =
        Build<BubblePrice>(R"({"components": [{"type": "BubblePrice"}, {"type": "BindModeSwitcher", "path": "Mode"},
        {"type": "ModeSwitcher", "ModeObjects": [{}, {"Data": [{"type": "SwitchObjects", "Objects": ["#tag"]}]}]}],
        "children": [{"name": "tag", "key": "tag", "active": false,
                      "components": [{"type": "Label"}, {"type": "BindNumber", "path": "Item/Count"}]}]})");
    bubble.Set({}, Some("coin", 25));
    EXPECT_TRUE(Part("tag").IsActiveAndEnabled());
    EXPECT_EQ(Part("tag").Text(), "25");
    bubble.Set({}, nullptr);
    EXPECT_FALSE(Part("tag").IsActiveAndEnabled());
}

TEST_F(BubbleKinds, ANeededItemShowsABubbleWhileItIsOwnedOrAVideoIsReady) {
    TestAds& ads = TestAds::Install();
    ads.SetLoaded(false);
    const SceneObject& well = Build(R"({"components": [{"type": "BubbleNode", "key": "node"},
        {"type": "ItemOrAdsBubble", "bubbleNode": "#node", "needItem": "items#wood", "useAds": true}]})");
    std::string counts;
    const auto look = [&] {
        Step(16);
        counts += std::to_string(BubblesOn(well));
    };
    look();
    Add("wood", 2);
    look();
    Items().RemoveItem(ID("wood"), 2);
    look();
    ads.SetLoaded(true);
    look();
    // One digit for each look: nothing owned, two wood owned, the wood removed, a video ready.
    EXPECT_EQ(counts, "0101");
}

TEST_F(BubbleKinds, ATimedIconReplacesTheOldOneAndGoesAway) {
    SceneObject& house = SceneObject::Create("house");
    BubblesObsolete::ShowIcon(house, {});
    // The first icon was given no duration, so the later count of zero also shows that it was
    // replaced and not merely covered.
    BubblesObsolete::ShowIcon(house, {}, {}, 2.0f);
    // With frames of 1/64 s this is 1 s, within the 2 s of the icon; the next 96 frames bring it
    // to 2.5 s, past its end.
    Step(64);
    EXPECT_EQ(BubblesOn(house), 1);
    Step(96);
    EXPECT_EQ(BubblesOn(house), 0);
}

}  // namespace
}  // namespace Tolvar::SDK
