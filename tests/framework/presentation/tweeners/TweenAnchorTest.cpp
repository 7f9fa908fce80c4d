/*
 * Checks that TweenAnchor moves the pivot and lower anchor of a Rect together, with easing.
 */
#include "presentation/tweeners/TweenAnchor.h"

#include "engine/canvas/Rect.h"
#include "engine/TestEngine.h"

namespace Tolvar::SDK {
namespace {

TEST(TweenAnchor, SlidesBetweenTwoPoints) {
    TestEngine engine;
    SceneObject& room = SceneObject::Create("room");
    auto& rect = room.Add<Rect>();
    auto& tween = room.Add<TweenAnchor>();
    tween.SetStartToCurrentValue();
    EXPECT_EQ(tween.from, (Vec2{0.5f, 0.5f}));
    tween.to = {0.5f, 1};
    tween.PlayForward();
    engine.Step(1, 0.25);
    // A linear tween would already be at 0.625, a quarter of the way from 0.5 to 1; halfway in
    // time both agree on 0.75.
    EXPECT_LT(rect.Pivot().y, 0.6f);  // it gathers speed first
    engine.Step(1, 0.25);
    EXPECT_EQ(rect.Pivot(), (Vec2{0.5f, 0.75f}));
    EXPECT_EQ(rect.LowerAnchor(), rect.Pivot());
}

}  // namespace
}  // namespace Tolvar::SDK
