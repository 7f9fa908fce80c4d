/*
 * Checks the experience bar, which turns a total of experience into a level and the progress
 * within it, and runs through the levels when the total grows. The fixture writes its own level
 * table, starts a game with it and counts the level celebrations and animation ends that are
 * raised. Tests add experience to the inventory, pass the new total to the slider and let the game
 * step until the animation is over.
 */
#include "gui/sliders/UIExpSlider.h"

#include "engine/canvas/Label.h"
#include "engine/canvas/Rect.h"
#include "gui/sliders/SliderKinds.h"
#include "items/experience/PlayerExperience.h"
#include "items/TestInventory.h"

namespace Tolvar::SDK {
namespace {

/// Level L takes L * 100.
class UIExpSliderTest : public testing::Test {
protected:
    UIExpSliderTest() {
        game.Write("DataManager.json",
                   R"({"type": "Tolvar.SDK.DataManager", "allAssets": ["items", "PlayerExperience"]})");
        game.Write("PlayerExperience.json",
                   R"({"type": "Tolvar.SDK.PlayerExperience", "maxLevel": 6, "levels": [{}]})");
        // Drops a DataManager that may already be loaded, so that the files written above are the
        // ones read.
        Assets::Unload("DataManager");
        PlayerExperience::Instance();
        game.Load({});
        Player::OnLevelUpAnimation.Add(&object, [this](Player&, int reached) {
            ++celebrations;
            celebrated.push_back(reached);
        });
        UIExpSlider::OnAnimationEnd.Add(&object, [this] { ++ends; });
    }
    Label& AddLabel() {
        SceneObject& made = SceneObject::Create("text", &object);
        made.Add<Rect>();
        return made.Add<Label>();
    }
    UIExpSlider& AddSlider() {
        SceneObject& made = SceneObject::Create("slider", &object);
        UIExpSlider& slider = made.Add<UIExpSlider>();
        FieldContext context;
        ReadFields(slider, {{"levelText", Ref(&level)}, {"Count", Ref(&count)}, {"maxText", Ref(&full)}}, context);
        return slider;
    }
    double Held() { return game.Items().ItemCount(Item::ExperienceID()); }
    /// As the counter of experience does it.
    void Gain(UIExpSlider& slider, double experience) {
        game.Add("experience", experience);
        slider.Set(Held());
    }
    // At the highest level the "full" object is active and stands in for the numbers.
    std::string Shown() const { return level.Text() + ": " + (full.IsActive() ? "full" : count.Text()); }

    TestInventory game;
    // The labels and "full" below are created under this object, so it has to stay declared before
    // them.
    SceneObject& object = SceneObject::Create("display");
    Label &level = AddLabel(), &count = AddLabel();
    SceneObject& full = SceneObject::Create("full", &object);
    int celebrations = 0, ends = 0;
    std::vector<int> celebrated;
};

TEST_F(UIExpSliderTest, RunsThroughEachLevel) {
    // 100 and 200 pay for the first two levels, which leaves 250 of the 300 that level 3 takes.
    // Init() shows this without celebrating.
    game.Add("experience", 100 + 200 + 250);
    UIExpSlider& slider = AddSlider();
    slider.Init(Held());
    EXPECT_EQ(Shown(), "3: 250/300");
    EXPECT_EQ(celebrations, 0);

    Gain(slider, 400);
    // Counted from the start of level 3, where the bar stood: 250 + 400 = 650. Level 3 takes 300
    // of it, so the bar ends at 350 of 400 in level 4.
    EXPECT_EQ(slider.RealValue(), 650);
    EXPECT_TRUE(UIExpSlider::IsUpdating());
    game.Step(64);
    EXPECT_EQ(Shown(), "4: 350/400");
    EXPECT_TRUE(celebrations == 1 && ends == 1);
    EXPECT_FALSE(UIExpSlider::IsUpdating());

    // 50 completes level 4, 500 pays for level 5, and 20 is left in level 6. Two levels are
    // celebrated, but the run has a single end.
    Gain(slider, 50 + 500 + 20);
    game.Step(128);
    EXPECT_EQ(Shown(), "6: 20/600");
    EXPECT_TRUE(celebrations == 3 && ends == 2);
    EXPECT_EQ(celebrated, (std::vector{4, 5, 6}));
    // Level 6 is the maximum, so even 5000 more brings no further celebration.
    Gain(slider, 5000);
    game.Step(64);
    EXPECT_EQ(Shown(), "6: full");
    EXPECT_EQ(celebrations, 3);
}

TEST_F(UIExpSliderTest, CelebratesWhatWasGainedBeforeItWasThere) {
    // Here the slider exists when the game is loaded and before the gain, unlike in the test
    // above.
    UIExpSlider& slider = AddSlider();
    game.Load({});
    EXPECT_FALSE(UIExpSlider::IsUpdating()) << "no animation will end";
    game.Add("experience", 350);
    slider.Init(Held());
    // The second Init() must not celebrate again. The climb from level 1 is told once, with the
    // level reached: 350 - 100 - 200 = 50 in level 3.
    slider.Init(Held());
    EXPECT_EQ(celebrated, std::vector{3});
    EXPECT_EQ(Shown(), "3: 50/300");
}

}  // namespace
}  // namespace Tolvar::SDK
