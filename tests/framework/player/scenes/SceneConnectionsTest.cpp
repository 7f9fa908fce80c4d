/*
 * Checks the search for a way between connected scenes and the choice of the exit that leads along
 * it. The connections come from a shipped settings file: A and D are joined through both B and C,
 * while X and Y stand apart.
 */
#include "player/scenes/SceneConnections.h"

#include <fmt/ranges.h>

#include "core/config/SceneData.h"
#include "player/content/TestDelivery.h"

namespace Tolvar::SDK {
namespace {

class SceneConnectionsTest : public testing::Test {
protected:
    SceneConnectionsTest() {
        game.Ship("SceneConnectionSettings.json", R"({"type": "SceneConnectionSettings", "connections": [
            {"from": "A", "to": "B"}, {"from": "A", "to": "C"}, {"from": "B", "to": "D"}, {"from": "C", "to": "D"},
            {"from": "X", "to": "Y"}]})");
    }

    TestDelivery game;
};

TEST_F(SceneConnectionsTest, FindsTheShortestWay) {
    struct Case {
        const char *start, *target, *way;
    };
    // A way leaves out its start and can be walked against the listed direction, so D to A gives
    // "BA". Of two equally short ways the one listed first wins: "BD", not "CD".
    for (const Case& c : {Case{"A", "D", "BD"}, Case{"D", "A", "BA"}, Case{"C", "A", "A"}, Case{"A", "A", "none"},
                          Case{"", "A", "none"}, Case{"A", "Y", "none"}}) {
        const auto path = SceneConnectionSettings::Instance().FindPath(c.start, c.target);
        EXPECT_EQ(path ? fmt::to_string(fmt::join(path->Scenes, "")) : "none", c.way) << c.start << c.target;
    }
}

TEST_F(SceneConnectionsTest, PrefersAnExitThatIsAvailable) {
    Scenes::SetActive(Scenes::Create("A"));
    game.Spawn<SceneData>(R"("key": "a")");
    EXPECT_FALSE(SceneConnectionData::PathfindNext("D"));
    const auto exit = [&](int level) {
        return Ref(&game.Spawn<SceneConnectionData>(fmt::format(R"("sceneNameDefault": "C", "scenes": [
            {{"SceneName": "B", "Condition": {{"type": "ConditionLevel", "Level": {}}}}}, {{"SceneName": "C"}}])",
                                                                level)));
    };
    const Ref<SceneConnectionData> late = exit(9), early = exit(3);
    // All destinations are listed whatever their conditions, the default first and C only once.
    EXPECT_THAT(early->GetAllScenes(SceneConnectionData::Destinations::All), testing::ElementsAre("C", "B"));
    // Neither condition holds yet, so both exits lead to C and the one spawned first is chosen.
    EXPECT_EQ(SceneConnectionData::PathfindNext("D"), late);
    game.Get().SetLevel(3);
    // At level 3 the early exit opens to B, which lies on the preferred way; the late one still
    // leads to C.
    EXPECT_EQ(SceneConnectionData::PathfindNext("D"), early);
    EXPECT_EQ(early->SceneName() + late->SceneName(), "BC");
    early->SetEnabled(false);
    // The late exit counts for B although its condition fails, while a disabled exit doesn't count
    // at all.
    EXPECT_THAT(SceneConnectionData::GetConnections("B"), testing::ElementsAre(late));
    EXPECT_FALSE(SceneConnectionData::PathfindNext("Y"));
}

}  // namespace
}  // namespace Tolvar::SDK
