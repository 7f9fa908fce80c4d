/*
 * Compares what a FloatLinearTweener reports with expected text. The handlers of Highlight append
 * each value and each end to `shown`; Frames steps the engine and takes the text out, including
 * what was reported between two calls of Frames.
 */
#include "presentation/tweeners/FloatLinearTweener.h"

#include "engine/TestEngine.h"

namespace Tolvar::SDK {
namespace {

/// From 0 to 1 within 4 frames of a quarter of a second, and back within 2.
struct Highlight {
    Highlight() {
        tweener->Set(0, 0, 1, 1, 2,
                     Action<float>(tweener.Get(), [this](float value) { shown += fmt::format("{} ", value); }),
                     Action<bool>(tweener.Get(), [this](bool forward) { shown += forward ? "on " : "off "; }));
    }
    std::string Frames(int count) {
        engine.Step(count, 0.25);
        return std::exchange(shown, {});
    }

    // Members are initialised in this order, so the engine exists when the object is created.
    TestEngine engine;
    Ref<FloatLinearTweener> tweener = &SceneObject::Create("highlight").Add<FloatLinearTweener>();
    std::string shown;
};

TEST(FloatLinearTweener, TurnsRoundOnItsWay) {
    Highlight highlight;
    highlight.tweener->PlayForward();
    EXPECT_EQ(highlight.Frames(3), "0.25 0.5 0.75 ");
    highlight.tweener->PlayReverse();
    EXPECT_EQ(highlight.Frames(3), "0.25 0 off ");
    EXPECT_TRUE(highlight.tweener->done());
    highlight.tweener->PlayReverse();  // It is already there, so the end is reported at once.
    EXPECT_EQ(highlight.Frames(3), "0 off ");
}

TEST(FloatLinearTweener, SwingsWhenItsHandlerTurnsItRound) {
    Highlight highlight;
    highlight.tweener->onFinished.Add(highlight.tweener.Get(), [&](bool forward) {
        forward ? highlight.tweener->PlayReverse() : highlight.tweener->PlayForward();
    });
    // A turn made in the handler takes its first step in the same frame, as in "1 on 0.5". A round
    // thus lasts 4 frames, and after 40 of them the next frame begins a new round with "0 off
    // 0.25".
    highlight.tweener->PlayForward();
    highlight.Frames(40);
    EXPECT_EQ(highlight.Frames(4), "0 off 0.25 0.5 0.75 1 on 0.5 ");  // no faster than in the beginning
}

TEST(FloatLinearTweener, PlaysAgainAfterItWasSwitchedOff) {
    Highlight highlight;
    SceneObject& object = highlight.tweener->GetObject();
    highlight.tweener->PlayForward();
    highlight.Frames(2);
    object.SetActive(false);
    EXPECT_TRUE(highlight.tweener->done());
    highlight.tweener->PlayForward();
    EXPECT_EQ(highlight.Frames(2), "");
    object.SetActive(true);
    // The call made while it was off had no effect, but the value 0.5 was kept, so it goes on with
    // 0.75.
    highlight.tweener->PlayForward();
    EXPECT_EQ(highlight.Frames(4), "0.75 1 on ");
    highlight.tweener->ResetToBeginning();
    highlight.tweener->SetToFinished();
    EXPECT_EQ(highlight.Frames(2), "0 1 ");
}

}  // namespace
}  // namespace Tolvar::SDK
