/*
 * Checks the quest box in front of its controllers for rewarded videos and for the offer wall. The
 * box shows a title, a reward and a mode, while the controller decides when it is ready and what a
 * tap does. TestAds stands for the ad service: a test sets what is loaded and how a video ends,
 * then reads the tags that were shown.
 */
#include "core/facades/TestAds.h"
#include "engine/canvas/widgets/Button.h"
#include "offers/TestOffers.h"
#include "offers/videos/OfferWall.h"
#include "offers/videos/VideoOffer.h"

namespace Tolvar::SDK {

namespace {

using BoxMode = UIQuestBox::Modes;

// The text is inserted into an open component object after "questBox", so it has to start with the
// "type" field and must not bring braces of its own.
std::string QuestBoxWith(const std::string& controller) {
    return R"({"name": "box", "components": [{"type": "Button", "key": "button"},
        {"type": "ModeSwitcher", "key": "modes", "ModeObjects": [{}, {}, {}, {}]},
        {"type": "UIQuestBox", "key": "box", "questButton": "#button", "title": "#title", "description": "#description",
         "reward": "#reward", "mode": "#modes"}, {"questBox": "#box", )" +
           controller + R"(}], "children": [)" + TestOffers::Labels({"title", "description"}) +
           R"({"template": "card", "name": "reward", "key": "reward"}, {"components": [{"type": "Button", "key": "faq"}]}]})";
}

TEST(VideoOffer, PaysByLevelOnlyForAWatchedVideo) {
    for (const char* type : {R"("VideoOfferViewController")", R"("VideoOfferViewWithHint", "faqButton": "#faq")"}) {
        SCOPED_TRACE(type);
        TestOffers test(
            QuestBoxWith(fmt::format(R"("type": {}, "reward": "items#gem 10 + 2 * L", "ActionID": "bank")", type)));
        auto& box = test.Part<UIQuestBox>("box");
        EXPECT_EQ(box.Mode(), BoxMode::NotReady);
        TestAds& ads = TestAds::Install();
        // One video is left, so the first one watched to its end must finish the box.
        ads.left = 1;
        test.Get().SetLevel(7);
        ads.SetLoaded(true);
        EXPECT_EQ(box.Mode(), BoxMode::Ready);
        // 10 + 2 * 7 at level 7.
        EXPECT_EQ(test.Text("box/reward"), "24");

        for (const TestAds::Outcome outcome : {TestAds::ClosedEarly, TestAds::Watched}) {
            // In the second round this also proves that the video closed early paid nothing.
            EXPECT_EQ(test.Count("gem"), 0);
            test.Part<Button>("box").Click();
            ads.Finish(outcome);
        }
        EXPECT_EQ(test.Count("gem"), 24);
        EXPECT_EQ(box.Mode(), BoxMode::Finish);
        // A tap in the finished mode must not start a third video, so only the two tags are
        // recorded.
        box.TapButton();
        EXPECT_THAT(ads.shownTags, testing::ElementsAre("bank", "bank"));
    }
}

TEST(OfferWall, IsNeverReady) {
    TestOffers test(QuestBoxWith(R"("type": "OfferWallViewController")"));
    const TestAds& ads = TestAds::Install();
    auto& box = test.Part<UIQuestBox>("box");
    // The mode is forced to Ready from outside, then the box is tapped and switched off and on.
    // None of this may leave it ready or start a video.
    box.SetMode(BoxMode::Ready);
    box.TapButton();
    box.GetObject().SetActive(false);
    box.GetObject().SetActive(true);
    EXPECT_EQ(box.Mode(), BoxMode::NotReady);
    EXPECT_EQ(test.Text("box/title"), Language::Get("offerwall_quest_title"));
    EXPECT_FALSE(ads.IsShowing());
}

}  // namespace

}  // namespace Tolvar::SDK
