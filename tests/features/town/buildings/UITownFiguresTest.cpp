/*
 * Follows the text of one achievement figure from zero to its last level, where a plus sign is
 * added.
 */
#include "town/buildings/UITownFigures.h"

#include "progression/achievements/TestAchievements.h"

namespace Tolvar::SDK {
namespace {

class UITownFiguresTest : public TestAchievements {};

TEST_F(UITownFiguresTest, ACountThatNoLongerGrowsGetsAPlusSign) {
    Define({Medals});
    const UITownFigures::Figure figure{.source = UITownFigures::Source::Achievement,
                                       .achievement = AchievementDatabase::GetRecord(0)};
    EXPECT_EQ(figure.Text(), "0");
    Manager().Increment(0, 120);
    Number(0).GetReward();
    EXPECT_EQ(figure.Text(), "120");
    // Takes the second and third rewards; the count stays at 120 and only the sign is new.
    for (int level = 1; level < 3; ++level) Number(0).GetReward();
    EXPECT_EQ(figure.Text(), "120+");
}

}  // namespace
}  // namespace Tolvar::SDK
