/*
 * Builds the achievement window and its badge from small templates and checks what they show
 * against the achievement manager. CreateWindow writes the templates, spawns them and returns the
 * window, which stays closed until a test opens it. Steps are changed through the manager, rewards
 * are taken through a row, and the texts are read back from the labels. Rows come from a pool, so
 * a test steps some frames after opening before it asks for one.
 */
#include "progression/achievements/UIAchievements.h"

#include "core/facades/AdsTolvar.h"
#include "engine/canvas/Label.h"
#include "gui/lists/PooledScrollPanel.h"
#include "gui/videos/UIVideoButton.h"
#include "progression/achievements/TestAchievements.h"
#include "progression/stages/Tutorial.h"

namespace Tolvar::SDK {
namespace {

class UIAchievementsTest : public TestAchievements {
protected:
    /// Creates a badge, and a window whose list has room for two rows.
    UIAchievements& CreateWindow() {
        Write("card.json", R"({"object": {"components": [
            {"type": "Rect"}, {"type": "Label", "key": "text"}, {"type": "ItemPrefab", "Text": "#text"}]}})");
        // The keys are the link between the parts: a field such as "#steps" refers to the
        // component or child with that key. "steps" is the first label of the row, so a plain Find
        // for a label returns the count and not the title.
        Write("row.json", R"({"object": {"components": [{"type": "Rect", "size": [100, 100]},
            {"type": "Label", "key": "steps"}, {"type": "Button", "key": "take"},
            {"type": "ModeSwitcher", "key": "state", "ModeObjects": [{}, {}, {}, {}]},
            {"type": "UIVideoButton", "key": "video", "actionId": "achievement"},
            {"type": "UIAchievementItem", "title": "#title", "useOnlyTitle": true, "stepsCount": "#steps",
             "progressSlider": "#title", "takeRewardButton": "#take", "doubleRewardButton": "#video",
             "rewardList": "#rewards", "switcher": "#state"}],
            "children": [{"key": "title", "components": [{"type": "Rect"}, {"type": "Label"}, {"type": "SizeSlider"}]},
                         {"key": "rewards", "components": [{"type": "Rect"}, {"type": "GUIList", "prefab": "card"}]}]}})");
        // The list is 190 high and a row 100, so the later rows have no object until the list
        // scrolls. The window starts inactive.
        Write("interface.json",
              R"({"object": {"components": [{"type": "Rect"}, {"type": "Canvas"}, {"type": "GUIManager"}],
            "children": [
              {"name": "badge", "components": [{"type": "Rect"}, {"type": "Label", "key": "waiting"},
                {"type": "ModeSwitcher", "ModeObjects": [{}, {}]},
                {"type": "UIAchievementNotificationMarker", "markerText": "#waiting"}]},
              {"name": "window", "active": false, "components": [{"type": "Rect"}, {"type": "Label", "key": "done"},
                {"type": "UIAchievements", "doneCount": "#done", "achievementsPool": "#list"}],
               "children": [{"key": "list", "components": [{"type": "Rect", "size": [100, 190]},
                   {"type": "ScrollView", "content": "#content", "horizontal": false},
                   {"type": "PooledScrollPanel", "Scroller": "#list", "ElementPrefab": "row"}],
                 "children": [{"key": "content", "components": [{"type": "Rect", "pivot": [0.5, 1],
                                                                 "lowerAnchor": [0, 1], "upperAnchor": [1, 1]}]}]}]}]}})");
        interface = &Assets::Get<Template>("interface")->Spawn();
        Step(2);
        return *interface->FindBelow<UIAchievements>(Search::All);
    }
    // Returns the first label on the named object: the waiting count for "badge", the done count
    // for "window". It needs CreateWindow to have run.
    std::string Text(const char* object) const { return interface->Child(object)->Find<Label>()->Text(); }

    Ref<SceneObject> interface;
};

TEST_F(UIAchievementsTest, ListsWaitingRewardsFirstAndTotalsTheLimitedLevels) {
    // The fifth record has a goal of 0, so its reward waits without a single step. The last one is
    // endless.
    Define(
        {R"("levels": [{"goal": 1}])", Medals, Medals, Medals, R"("levels": [{"goal": 0, "reward": ["items#coin"]}])",
         R"("isUnlimited": true, "endlessSetting": {"goalExpression": 10000000})"},
        R"("appearLevel": 2)");
    // Number 0 has one level without a reward and is complete at once. Number 3 passes its goal of
    // 10, while 1 and 2 stay below it.
    for (const auto& [id, steps] : {std::pair{0, 500}, {1, 1}, {2, 9}, {3, 12}}) Manager().Set(id, steps);
    UIAchievements& window = CreateWindow();
    // The player hasn't reached the appearLevel of 2, so the window refuses to open.
    EXPECT_FALSE(window.Open());
    Get().SetLevel(2);
    ASSERT_TRUE(window.Open());
    Step(3);
    std::vector<int> order;
    for (const Value& row : window.AchievementsPool()->GetDataList()) {
        order.push_back(dynamic_cast<UIAchievementItem::Info&>(*row.Target()).Achievement->ID());
    }
    // Waiting rewards come first (3, 4), then the unfinished ones by their share of the goal
    // (9/10, 1/10, 0), and the complete one last.
    EXPECT_THAT(order, testing::ElementsAre(3, 4, 2, 1, 5, 0));
    // The limited levels are 1 + 3 + 3 + 3 + 1 = 11; the endless achievement adds none. Levels
    // whose reward still waits aren't counted as done, which leaves number 0.
    EXPECT_EQ(Text("window"), "1/11");
    // GetItem takes the achievement's id. Number 5 is fifth in the list, outside the visible rows,
    // so it has no row until AutoScroll brings it into view.
    EXPECT_FALSE(window.GetItem(5));
    EXPECT_EQ(window.GetItem(5, UIAchievements::AutoScroll::Yes)->Find<Label>()->Text(), "0/1E+07");
}

TEST_F(UIAchievementsTest, TheBadgeFollowsLoadsAndLevelsThatAreAlreadyReached) {
    Define({Medals});
    UIAchievements& window = CreateWindow();
    // Sixty steps cover the goals 10 and 50 but not 100, so two rewards can be taken one after the
    // other.
    Manager().Set(0, 60);
    const ProfileDictionary waiting = Save();
    window.Open();
    Step(3);
    window.GetItem(0)->TakeRewards();
    // The first payment moves to a level that is already reached, so the badge still shows one
    // waiting achievement.
    EXPECT_EQ(Text("badge"), "1");
    window.GetItem(0)->TakeRewards();
    window.GetItem(0)->TakeRewards();
    EXPECT_EQ(Count("coin"), 11) << "the third level isn't reached";
    EXPECT_EQ(Text("badge"), "0");
    window.Close();
    // The profile was saved before the payments. The badge must follow the load although the
    // window is closed and no step is made.
    Load(waiting);
    EXPECT_EQ(Text("badge"), "1");
}

TEST_F(UIAchievementsTest, AVideoPaysTheDoubledRewardInPlaceOfTheNormalOne) {
    Define({Medals});
    Manager().Set(0, 10);
    UIAchievements& window = CreateWindow();
    window.Open();
    Step(3);
    // Permission to skip makes RunVideo pay within the call, so the test doesn't depend on an ad.
    AdsTolvar::AllowSkipVideos.Add(&window, [](bool& isAllowed) { isAllowed = true; });
    window.GetItem(0)->Find<UIVideoButton>()->RunVideo();
    // The level pays 1 coin, or 2 when doubled; a total of 3 would mean that both rewards were
    // paid. The level counts as passed either way.
    EXPECT_EQ(Count("coin"), 2);
    EXPECT_EQ(StateOf(0), "10 1 0");
    EXPECT_EQ(Text("window"), "1/3");
}

TEST_F(UIAchievementsTest, ALessonAllowsTheListUntilTheWindowClosesOrTheLessonStops) {
    UIAchievements& window = CreateWindow();
    Write("lesson.json", R"({"object": {"components": [{"type": "Tutorial", "SavegameKey": "lesson"}],
                                        "children": [{"components": [{"type": "TutorialActionAchievementSelect"}]}]}})");
    Tutorial& lesson = *Assets::Get<Template>("lesson")->Spawn().Find<Tutorial>();
    const Ref<TutorialStage> stage = lesson.Stages.front();
    window.Open();
    lesson.Begin();
    EXPECT_TRUE(GameCamera::GotPermissions(stage));
    // Closing the window takes the permission away but doesn't complete the stage.
    window.Close();
    EXPECT_FALSE(GameCamera::GotPermissions(stage) || stage->IsComplete());
    lesson.Stop();

    // This time the window is closed from the start, so Stop is what must remove the permission.
    lesson.Begin();
    EXPECT_TRUE(GameCamera::GotPermissions(stage));
    lesson.Stop();
    EXPECT_FALSE(GameCamera::GotPermissions(stage));
}

}  // namespace
}  // namespace Tolvar::SDK
