/*
 * Checks how the quest window pays, doubles or withholds a reward. The fixture builds the window
 * from JSON templates, and StartQuest then installs a quest whose reward stage has the collect
 * mode under test. A test opens the window itself or lets a stage open it, then presses the
 * button, runs the video or closes the window, and compares the items held. The window has to
 * exist before the quest reaches its reward stage, because AutoOpen claims by itself when there is
 * no window.
 */
#include "progression/quests/QuestsInterface.h"

#include "core/facades/AdsTolvar.h"
#include "engine/canvas/widgets/Button.h"
#include "gui/videos/UIVideoButton.h"
#include "progression/TestQuests.h"
#include "world/camera/GameCamera.h"

namespace Tolvar::SDK {
namespace {

/// A quest window, and a quest "a" that pays 10 coins and 20 bread.
class QuestsInterfaceTest : public testing::Test, public TestQuests {
protected:
    QuestsInterfaceTest() {
        Write("card.json", R"({"object": {"components": [
            {"type": "Rect"}, {"type": "Label", "key": "text"}, {"type": "ItemPrefab", "Text": "#text"}]}})");
        Write("line.json", R"({"object": {"components": [{"type": "Rect"}, {"type": "Image", "key": "icon"},
            {"type": "QuestLine", "itemImage": "#icon", "itemDescription": "#show", "itemProgress": "#done",
             "infoButton": "#show", "okImage": "#done"}],
            "children": [{"key": "show", "components": [{"type": "Rect"}, {"type": "Label"}, {"type": "Button"}]},
                         {"key": "done", "components": [{"type": "Rect"}, {"type": "Label"}]}]}})");
        Write("interface.json", R"({"object": {
            "components": [{"type": "Rect"}, {"type": "Canvas"}, {"type": "GUIManager"}],
            "children": [{"active": false, "components": [{"type": "Rect"}, {"type": "Label", "key": "text"},
                {"type": "QuestsInterface", "titleText": "#text", "descText": "#text", "rewardsItem": "#rewards",
                 "questItem": "#lines", "takeRewardButton": "#take", "doubleRewardButton": "#video"}],
              "children": [
                {"key": "rewards", "components": [{"type": "Rect"}, {"type": "GUIList", "prefab": "card"}]},
                {"key": "lines", "components": [{"type": "Rect"}, {"type": "GUIList", "prefab": "line"}]},
                {"name": "take", "key": "take", "components": [{"type": "Rect"}, {"type": "Button"}],
                 "children": [{"components": [{"type": "Rect"}, {"type": "Label"}]}]},
                {"key": "video", "components": [{"type": "Rect"}, {"type": "UIVideoButton", "actionId": "quest"}]}]}]}})");
        // The window is inactive in its template, so the search has to include inactive objects.
        window = Assets::Get<Template>("interface")->Spawn().FindBelow<QuestsInterface>(Search::All);
        video = window->GetObject().FindBelow<UIVideoButton>(Search::All);
        // A barn of 30 takes one share of 20 bread but not the 40 of a doubled reward, which one
        // of the tests relies on.
        Fill(*PlayerItems::Current(), R"({"storages": [{"storageName": "barn", "defaultSize": {"valueBase": 30}}]})");
        PlayerItems::Current()->InitCacheForced();
        // Lets videos be skipped, so that RunVideo gives its reward at once and no ad is needed.
        AdsTolvar::AllowSkipVideos.Add(window.Get(), [](bool& isAllowed) { isAllowed = true; });
        Step(2);
    }

    /// Starts the quest. Its one act asks for 2 wood to be brought, and then runs `stages`.
    void StartQuest(std::vector<std::string> stages) {
        stages.insert(stages.begin(),
                      Stage("QuestLogicCollect", "bring", R"("QuestKind": "Bring", "Item": "items#wood 2")"));
        WriteActs("acts", {stages});
        Install(R"("a": {"id": 1, "holder": "acts", "Reward": ["items#coin 10", "items#bread 20"]})");
    }
    static std::string Reward(const char* mode) {
        return Stage("QuestActionPutReward", "reward", fmt::format(R"("CollectMode": "{}")", mode));
    }
    // Raises the click directly and not through input, so a test can press the button without
    // placing a pointer on it.
    void PressTake() const { window->GetObject().Child("take")->Find<Button>()->OnClick.Raise(); }

    Ref<QuestsInterface> window;
    Ref<UIVideoButton> video;
};

TEST_F(QuestsInterfaceTest, TheVideoDoublesOnlyAClaimThatPays) {
    StartQuest({Waiting("talk"), Reward("Manual")});
    Give("wood", 5);
    window->Open(Running("a"), IQuestWindow::Mode::Claim);
    EXPECT_FALSE(video->GetObject().IsActive()) << "the reward stage hasn't begun";
    // The press closes the window but pays nothing, since "talk" still stands before the reward
    // stage.
    PressTake();
    EXPECT_FALSE(window->IsOpened());
    EXPECT_EQ(Held("coin"), 0);

    Named(*Running("a"), "talk").Complete();
    window->Open(Running("a"), IQuestWindow::Mode::Claim);
    EXPECT_TRUE(video->GetObject().IsActive());
    video->RunVideo();
    // The second run must change nothing. The first has paid 2 x 10 coins and taken the 2 wood
    // once, which leaves 3 of the 5.
    video->RunVideo();
    EXPECT_EQ(Held("coin"), 20);
    EXPECT_EQ(Held("wood"), 3);
}

TEST_F(QuestsInterfaceTest, AutoOpenShowsTheWindowAndClosingItClaims) {
    StartQuest({Reward("AutoOpen")});
    Give("wood", 2);
    ASSERT_TRUE(window->IsOpened());
    // Gives an early claim time to show. As long as the window is open the reward stays unpaid,
    // and only closing it lets the claim go through.
    Step(20);
    EXPECT_EQ(Held("coin"), 0);
    window->Close();
    Step(20);
    EXPECT_EQ(Held("coin"), 10);
    EXPECT_EQ(RunningNames(), "");
}

TEST_F(QuestsInterfaceTest, AutoOpenKeepsTheDoubledReward) {
    StartQuest({Reward("AutoOpen")});
    Give("wood", 2);
    video->RunVideo();
    // The stage still has its own claim to make after the video. These steps show that it adds no
    // third share: the coins stay at 20 and the bread at 40, although that is more than the barn
    // holds.
    Step(20);
    EXPECT_EQ(Held("coin"), 20);
    EXPECT_EQ(Held("bread"), 40) << "the barn has room for only one share";
    EXPECT_EQ(RunningNames(), "");
}

TEST_F(QuestsInterfaceTest, AStageShowsTheWindowDespiteRestrictionsButOffersNoClaim) {
    // "block" restricts the interface before "show" asks for the window, and "next" reveals in the
    // journal whether the act went on too early.
    StartQuest({Stage("TutorialActionCtrl", "block"), Stage("QuestActionQuestWindow", "show"), Instant("next"),
                Reward("Manual")});
    Give("wood", 2);
    Step(64);
    ASSERT_TRUE(window->IsOpened());
    EXPECT_FALSE(video->GetObject().IsActive());
    // The stage waits as long as its window is open, so "next" hasn't run yet.
    EXPECT_EQ(TakeJournal(), "");
    // In a window shown by a stage the button only closes it. The act then moves on to the reward
    // stage, which in Manual mode waits for a claim, so no coins are paid.
    PressTake();
    Step(2);
    EXPECT_EQ(TakeJournal(), "+next-next");
    EXPECT_EQ(Held("coin"), 0);
    // The restriction still holds at the end, so the window was opened in spite of it and not
    // because it had been lifted.
    EXPECT_TRUE(GameCamera::IsRestricted(Restrictions::UI));
}

}  // namespace
}  // namespace Tolvar::SDK
