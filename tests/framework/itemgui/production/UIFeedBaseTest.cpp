/*
 * Checks which recipe cards a production panel shows, how it pages them and when it refuses to
 * open. Each test prepares an offer through the fixture, opens the panel on a bakery and compares
 * the card names as one string. The offer lives in the panel and outlasts Close, so a test
 * replaces it before the next step that needs different cards.
 */
#include "itemgui/production/UIFeedBase.h"

#include <limits>

#include "engine/input/Screen.h"
#include "itemgui/production/FeedUIResult.h"
#include "itemgui/production/TestPanel.h"

namespace Tolvar::SDK {
namespace {

// SetUIInfo hands over a copy of shown, so a changed offer reaches the cards only with the next
// Open or UpdateUI.
class Panel final : public UIFeedBase {
public:
    static void Describe(TypeBuilder<Panel>& type) { type.Name("Panel").Base<UIFeedBase>(); }

    void SetUIInfo(FeedUIResult& info) override { info = shown; }
    bool DragHandle(SceneObject&, int) override { return false; }
    using UIFeedBase::AddBonusToRecipes, UIFeedBase::NextPage, UIFeedBase::UpdateUI;

    FeedUIResult shown;
};

class UIFeedBaseTest : public testing::Test, public TestPanel {
protected:
    UIFeedBaseTest() {
        // The first count is for a wide screen, the second for a tall one: five recipes make pages
        // of 4 and 1 at 1280x720, but 2, 2 and 1 at 720x1280.
        Fill(panel, R"({"recipeItems": "#list", "itemOnPageCount": [4, 2]})");
        panel.GetObject().SetActive(true);
    }
    void Offer(const std::vector<std::pair<const char*, int>>& itemsWithLevels) {
        panel.shown.Receipes.clear();
        for (const auto& [item, level] : itemsWithLevels) {
            auto recipe = MakeShared<ItemCraftData>(Record(item));
            recipe->Time = 5;
            recipe->Level = level;
            panel.shown.Receipes.push_back(recipe);
        }
    }

    Panel& panel = Add<Panel>();
    EntityBase& bakery = Build("bakery");
};

TEST_F(UIFeedBaseTest, ShowsWhatTheLevelAllowsAndWhatComesNext) {
    constexpr int Hidden = std::numeric_limits<int>::max();
    struct Case {
        const char* name;
        int level;
        std::vector<std::pair<const char*, int>> recipes;
        const char* cards;
    };
    // At level 3 the cake of level 4 stays hidden while bread is available, but shows when nothing
    // is. At level 4 only the nearest locked recipe is added: cake at 5, not axe at 6.
    for (const Case& c :
         {Case{"beginners don't see what comes", 3, {{"bread", 1}, {"axe", 3}, {"cake", 4}}, "bread, axe"},
          Case{"unless there is nothing else", 3, {{"cake", 4}, {"axe", 5}}, "cake"},
          Case{"others see the next one", 4, {{"bread", 1}, {"cake", 5}, {"axe", 6}}, "bread, cake"},
          Case{"some are never shown", 9, {{"bread", Hidden}, {"cake", 1}}, "cake"}}) {
        SCOPED_TRACE(c.name);
        TestPlayer::Get().SetLevel(c.level);
        Offer(c.recipes);
        ASSERT_TRUE(panel.Open(&bakery));
        EXPECT_EQ(Cards(), c.cards);
        panel.Close();
    }
}

TEST_F(UIFeedBaseTest, TurnsThePagesAndRemembersThem) {
    Screen::Resize({720, 1280});
    Offer({{"wood", 1}, {"axe", 1}, {"plan", 1}, {"bread", 1}, {"cake", 1}});
    ASSERT_TRUE(panel.Open(&bakery));
    std::string pages;
    // The fourth round proves the wrap to the first page. The loop turns once more after reading,
    // so it ends on the second page, and the next turn leads to the cake.
    for (int i = 0; i < 4; ++i) {
        pages += Cards() + "; ";
        panel.NextPage();
    }
    EXPECT_EQ(pages, "wood, axe; plan, bread; cake; wood, axe; ");
    panel.NextPage();
    EXPECT_EQ(Cards(), "cake");
    panel.Close();
    ASSERT_TRUE(panel.Open(&bakery));
    EXPECT_EQ(Cards(), "cake");
    // There are only two pages now.
    Screen::Resize({1280, 720});
    panel.UpdateUI();
    EXPECT_EQ(Cards(), "cake");
    Offer({{"wood", 1}});
    panel.UpdateUI();
    EXPECT_EQ(Cards(), "wood");
    panel.Close();
    Reload();
    Offer({{"wood", 1}, {"axe", 1}, {"plan", 1}, {"bread", 1}, {"cake", 1}});
    ASSERT_TRUE(panel.Open(&Build("bakery")));
    EXPECT_EQ(Cards(), "wood, axe, plan, bread");
}

TEST_F(UIFeedBaseTest, ABonusItemIsGreyUntilThePlayerHasOne) {
    for (const int owned : {0, 1}) {
        Own("axe", owned);
        // Without this reset the axe added in the first round would still be offered in the
        // second.
        panel.shown = {};
        Panel::AddBonusToRecipes(panel.shown, Record("axe"));
        ASSERT_TRUE(panel.Open(&bakery));
        EXPECT_EQ(panel.RecipeItems()->Items<DragItemPrefab>().front()->IsActive(), owned > 0);
        EXPECT_TRUE(UIFeedBase::GetItemObject(Record("axe")));
        EXPECT_FALSE(UIFeedBase::GetItemObject(Record("cake")));
        EXPECT_TRUE(UIFeedBase::GetItemObject(Record("cake"), true));
        panel.Close();
        EXPECT_FALSE(UIFeedBase::GetItemObject(Record("axe")));
    }
}

TEST_F(UIFeedBaseTest, ClosesWhenItHasNothingToOffer) {
    panel.Open(&bakery);
    EXPECT_FALSE(panel.IsOpened());
    EXPECT_FALSE(UIFeedBase::CurrentFeedWindow());
    // The offered wood needs only level 1, so the refusal must come from the level of the bakery's
    // own recipe.
    JobsOf(bakery).RecipeList.front()->Level = 9;
    Offer({{"wood", 1}});
    EXPECT_FALSE(panel.Open(&bakery)) << "all of it takes a higher level";
}

}  // namespace
}  // namespace Tolvar::SDK
