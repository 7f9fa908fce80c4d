/*
 * Flies a balloon twice for 64 frames to the same height of 3, which needs Reset to put it back at
 * its start, and then checks that stopping removes the component while the object keeps its place.
 */
#include "world/bubbles/BalloonBubble.h"

#include "presentation/BuiltObjects.h"
#include "world/Types.h"

namespace Tolvar::SDK {
namespace {

using Balloons = BuiltObjects;

TEST_F(Balloons, RiseFromTheStartAfterEachResetAndStayWhereTheyAreStopped) {
    RegisterWorldTypes();
    SceneObject& balloon = Build(R"({"components": [{"type": "SpriteView", "key": "skin"},
                                                    {"type": "BalloonBubble", "image": "#skin"}]})");
    for (int flight = 0; flight < 2; ++flight) {
        balloon.Find<BalloonBubble>()->Reset();
        Step(64);
        EXPECT_NEAR(balloon.LocalPosition().y, 3, 0.1);
    }
    balloon.Find<BalloonBubble>()->StopBaloon();
    Step(64);
    EXPECT_NEAR(balloon.LocalPosition().y, 3, 0.1);
    EXPECT_FALSE(balloon.Find<BalloonBubble>());
}

}  // namespace
}  // namespace Tolvar::SDK
