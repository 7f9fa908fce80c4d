/*
 * Checks the buttons that offer a reward for watching a video. Test ads stand in for the real
 * ones: a test sets how many are left and whether one is loaded, calls RunVideo() on a button and
 * then decides with Finish() how the video ended. The results are read from the mode of the button
 * and from the counts in the inventory.
 */
#include "core/facades/TestAds.h"
#include "gui/TestWidgets.h"
#include "gui/videos/ButtonsBox.h"
#include "gui/videos/SmartVideoButton.h"

namespace Tolvar::SDK {
namespace {

class PricedPanel final : public Component, public IPriceProvider {
public:
    static void Describe(TypeBuilder<PricedPanel>& type) { type.Name("PricedPanel").Base<Component>(); }
    // Only counts the calls, so that a test can see that the panel heard of the reward.
    void OnRewarded() override { ++rewarded; }

    int rewarded = 0;
};

class VideoButtons : public WidgetTest {
protected:
    // The JSON names PricedPanel by its type, so it has to be registered before an object is built
    // from it.
    VideoButtons() { Type::Register<PricedPanel>(); }

    // The extra fields are pasted in front of "rewards", so a text that is not empty has to end
    // with a comma.
    UIVideoButton& Offer(const std::string& fields = "") {
        return Build<UIVideoButton>(R"({"components": [{"type": "UIVideoButton", "actionId": "gift", )" + fields +
                                    R"("rewards": ["items#wood 2", "items#bread 3"]}]})");
    }

    TestAds& ads = TestAds::Install();
};

TEST_F(VideoButtons, TheModeFollowsTheAds) {
    ads.left = 1;
    ads.SetLoaded(false);
    UIVideoButton& button = Offer();
    EXPECT_EQ(button.Mode(), UIVideoButton::Modes::Loading);
    ads.SetLoaded(true);
    EXPECT_EQ(button.Mode(), UIVideoButton::Modes::Ready);
    button.RunVideo();
    // A video closed early grants nothing and does not use up the one that is left: the button can
    // run it again. The finished one does, and the mode turns to HasNotVideo.
    ads.Finish(TestAds::ClosedEarly);
    EXPECT_EQ(Count("wood"), 0);
    button.RunVideo();
    ads.Finish();
    EXPECT_EQ(button.Mode(), UIVideoButton::Modes::HasNotVideo);
}

TEST_F(VideoButtons, AWatchedVideoGrantsTheFilteredRewardsEvenAfterTheButtonIsGone) {
    // As a black list the filter removes wood from the rewards and leaves the 3 bread.
    UIVideoButton& button = Offer(R"("filterList": ["items#wood"], "useAsBlackList": true,)");
    button.RunVideo();
    // The button is destroyed while its video is running, so the reward cannot depend on the
    // component still being there at the end.
    button.GetObject().DestroyNow();
    Step();
    ads.Finish();
    EXPECT_EQ(Count("wood"), 0);
    EXPECT_EQ(Count("bread"), 3);
}

TEST_F(VideoButtons, ASmartButtonOffersTheBestItemOfAPrice) {
    auto& button = Build<SmartVideoButton>(R"({"key": "panel", "components": [{"type": "PricedPanel"},
        {"type": "SmartVideoButton", "actionId": "item", "providerObject": "#panel", "specialSettings": [
            {"reward": "items#bread 2 + L", "highPriority": true, "useUniqueTag": true, "uniqueTag": "bread"},
            {"reward": "items#cake 5"}]}]})");
    PricedPanel& panel = *button.Find<PricedPanel>();
    const auto offerFor = [&](const ItemList& price) {
        // Raises the price as the panel would, and the button chooses its reward before the call
        // returns.
        panel.OnPriceUpdate.Raise(panel, price);
        return Names(button.Rewards()) + " " + button.ActionId();
    };
    EXPECT_EQ(offerFor({Some("wood", 9), Some("cake", 9)}), "wood x1 item");
    // Bread has a high priority, yet it does not displace cake, which has a setting of its own. It
    // does displace wood, which has none and would be offered as a single piece. Only the bread
    // offer changes the action id, through its unique tag.
    EXPECT_EQ(offerFor({Some("cake", 9), Some("bread", 9)}), "cake x5 item");
    EXPECT_EQ(offerFor({Some("wood", 9), Some("bread", 9)}),
              fmt::format("bread x{} bread", 2 + Player::Current()->Level()));
    button.RunVideo();
    ads.Finish();
    EXPECT_EQ(panel.rewarded, 1);
    // An empty price leaves nothing to offer, and the button reports that it has no video.
    offerFor({});
    EXPECT_EQ(button.Mode(), UIVideoButton::Modes::HasNotVideo);
}

TEST_F(VideoButtons, ABoxShowsItsButtonsInTurn) {
    SceneObject& box =
        Build(R"({"components": [{"type": "ButtonsBox", "buttons": ["#a", "#b"], "timer": 5, "delayHidden": 5}],
        "children": [{"name": "a", "components": [{"type": "VideoRotatingButton", "key": "a", "actionId": "x"}]},
                     {"name": "b", "components": [{"type": "VideoRotatingButton", "key": "b", "actionId": "x"}]}]})");
    std::string shown;
    for (int i = 0; i < 7; ++i) {
        const Ref<VideoRotatingButton> button = box.FindBelow<VideoRotatingButton>();
        shown += button ? button->Name() : "-";
        // Each round outruns both settings of 5. A button is then seen in two looks, followed by
        // one look without any, and after "b" the turn returns to "a".
        PassTime(6);
        Step(4);
    }
    EXPECT_EQ(shown, "aa-bb-a");
}

}  // namespace
}  // namespace Tolvar::SDK
