/*
 * Checks the tweens, which move a value through its stages over time or by a factor set directly.
 * `PlaceTween` makes a resting tween along x, and `Ways` steps the engine by quarters of a second
 * and writes the values as text, with a point where the tween rests. The first tests let time run
 * in each style and direction, with handlers that restart or destroy tweens. The last ones set the
 * factor by hand and look at what the object shows.
 */
#include "engine/animation/Tweens.h"
#include "engine/canvas/Rect.h"
#include "engine/drawing/SpriteView.h"
#include "engine/TestEngine.h"

namespace Engine {
namespace {

constexpr double Quarter = 0.25;

/// From 0 to 8 along x in a second, at rest.
PositionTween& PlaceTween(Tween::Style style = Tween::Style::Once) {
    auto& tween = SceneObject::Create("slider").Add<PositionTween>();
    // Rests until a test calls `PlayForward`, which switches it on.
    tween.SetEnabled(false);
    tween.SetStages({{0, 0, 0}, {8, 0, 0}});
    tween.SetStyle(style);
    return tween;
}

/// Returns the object's place after each quarter of a second.
std::string Ways(TestEngine& engine, const PositionTween& tween, int frames) {
    std::string ways;
    for (int i = 0; i < frames; ++i) {
        engine.Step(1, Quarter);
        // Rounding to thousandths keeps small float errors out of the text, so that whole strings
        // can be compared.
        ways += fmt::format("{}{} ", std::round(tween.Value().x * 1000) / 1000, tween.IsEnabled() ? "" : ".");
    }
    return ways;
}

TEST(Tween, RunsByItsStyle) {
    struct Case {
        Tween::Style style;
        float duration, delay;
        const char* ways;  // a point: it rests
    };
    // With a delay of 0.5, two frames pass at 0 before the tween moves. A loop shows 0 instead of
    // 8 where a round closes, and with no duration it stays at 8 without coming to rest. A
    // ping-pong of 0.1 seconds makes 2.5 passes in a frame: after 2.5 it is half-way out, at 4,
    // after 5 at 8, after 7.5 half-way back and after 10 at 0.
    for (const Case& c : {Case{Tween::Style::Once, 1, 0, "2 4 6 8. 8. "},  //
                          Case{Tween::Style::Once, 1, 0.5f, "0 0 2 4 6 8. "}, Case{Tween::Style::Once, 0, 0, "8. 8. "},
                          Case{Tween::Style::Once, 0, 0.5f, "0 8. 8. "}, Case{Tween::Style::Loop, 1, 0, "2 4 6 0 2 "},
                          Case{Tween::Style::Loop, 0, 0, "8 8 "}, Case{Tween::Style::PingPong, 0.5f, 0, "4 8 4 0 4 "},
                          Case{Tween::Style::PingPong, 0.1f, 0, "4 8 4 0 4 "}}) {
        SCOPED_TRACE(c.ways);
        TestEngine engine;
        PositionTween& tween = PlaceTween(c.style);
        tween.SetDuration(c.duration);
        tween.SetDelay(c.delay);
        tween.PlayForward();
        // One blank follows each value, so the blanks give the number of frames.
        const auto frames = std::ranges::count(std::string_view(c.ways), ' ');
        EXPECT_EQ(Ways(engine, tween, static_cast<int>(frames)), c.ways);
    }
}

TEST(Tween, TurnsRoundWhereItIs) {
    TestEngine engine;
    PositionTween& tween = PlaceTween();
    std::string ends;
    tween.OnFinished.Add(&tween, [&] { ends += tween.IsForward() ? "forward " : "back "; });
    tween.PlayForward();
    EXPECT_EQ(Ways(engine, tween, 2), "2 4 ");
    // Goes back from 4, not from the end, so 0 is reached after two frames. `OnFinished` is called
    // at either end, once for each arrival.
    tween.PlayReverse();
    EXPECT_EQ(Ways(engine, tween, 3), "2 0. 0. ");
    EXPECT_EQ(ends, "back ");
    tween.PlayForward();
    EXPECT_EQ(Ways(engine, tween, 4), "2 4 6 8. ");
    EXPECT_EQ(ends, "back forward ");
}

TEST(Tween, StartsAgainFromItsOwnEnd) {
    for (const float duration : {0.0f, 0.5f}) {
        SCOPED_TRACE(duration);
        TestEngine engine;
        PositionTween& tween = PlaceTween();
        tween.SetDuration(duration);
        int ends = 0;
        tween.OnFinished.Add(&tween, [&] {
            // The third end is left alone, so the tween has to rest at 8. If it switched itself
            // off after its handlers had run, it would undo their restart and the count would stay
            // at 1. With no duration, the restarts must not go on for ever.
            if (++ends == 3) return;
            tween.Reset();
            tween.PlayForward();
        });
        tween.PlayForward();
        // 5 seconds, far more than three rounds of 0.5 seconds need.
        engine.Step(20, Quarter);
        EXPECT_EQ(ends, 3);
        EXPECT_FALSE(tween.IsEnabled());
        EXPECT_EQ(tween.Value().x, 8);
    }
}

TEST(Tween, ShowsAtOnceWhatIsSetWhileItRests) {
    TestEngine engine;
    PositionTween& tween = PlaceTween();
    tween.GetObject().SetActive(false);
    tween.SetFactor(0.5f);
    EXPECT_EQ(tween.Value().x, 4);
    tween.SkipToEnd();
    EXPECT_EQ(tween.Value().x, 8);
    tween.Reset();
    EXPECT_EQ(tween.Value().x, 0);
    tween.PlayForward();
    // No point follows the values, so the tween is switched on, but its time doesn't run while its
    // object is off. It then starts from 0 without having lost anything.
    EXPECT_EQ(Ways(engine, tween, 2), "0 0 ") << "it waits for its object";
    tween.GetObject().SetActive(true);
    EXPECT_EQ(Ways(engine, tween, 2), "2 4 ");
}

TEST(Tween, OneThatEndsAnotherOrItselfHarmsNobody) {
    TestEngine engine;
    PositionTween &first = PlaceTween(), &second = PlaceTween(), &third = PlaceTween();
    for (PositionTween* tween : {&first, &second, &third}) tween->PlayForward();
    // All three tweens end in the same frame, so the handler destroys one that is still to be
    // stepped and the one that is calling it, and then throws. The third must still reach its end.
    first.OnFinished.Add(&first, [&] {
        second.GetObject().DestroyNow();
        first.GetObject().DestroyNow();
        throw std::runtime_error("a bad handler");
    });
    engine.Step(5, Quarter);
    EXPECT_EQ(third.Value().x, 8);
    // The exception has to end up in the log instead of leaving `Step`. Taking the log keeps that
    // error from failing the test.
    EXPECT_THAT(engine.TakeLog(), testing::HasSubstr("a bad handler"));
}

TEST(Tween, GoesThroughAllStagesAndBeyond) {
    TestEngine engine;
    auto& tween = SceneObject::Create("pop").Add<ScaleTween>();
    tween.SetStages({{0, 0, 0}, {2, 2, 2}, {1, 1, 1}});
    struct Case {
        Ease ease;
        float factor, scale;
    };
    // The stages 0, 2 and 1 lie at the factors 0, 0.5 and 1, so 0.75 is half-way from 2 to 1.
    // `easeOutBack` turns 0.5 into 1.0877, past the last stage, and the last stretch is simply
    // continued: 1 - 2 * 0.0877 = 0.8246.
    for (const Case& c : {Case{Ease::linear, 0.25f, 1}, Case{Ease::linear, 0.5f, 2}, Case{Ease::linear, 0.75f, 1.5f},
                          Case{Ease::linear, 1, 1}, Case{Ease::easeOutBack, 0.5f, 0.8246f}}) {
        tween.SetEase(c.ease);
        tween.SetFactor(c.factor);
        EXPECT_THAT(tween.Value().x, testing::FloatNear(c.scale, 1e-3f)) << c.factor;
    }
    tween.SetStages({{3, 3, 3}});
    tween.SetFactor(0.5f);
    EXPECT_EQ(tween.Value().x, 3);
    // Without stages there is nothing to show, so the object keeps its 3.
    tween.SetStages({});
    tween.SetFactor(1);
    EXPECT_EQ(tween.Value().x, 3);
}

TEST(Tween, ChangesWhatItsObjectShows) {
    TestEngine engine;
    SceneObject& object = SceneObject::Create("sprite");
    auto& fade = object.Add<AlphaTween>();
    fade.SetStages({0, 1});
    fade.SetFactor(0.5f);  // nothing is there to fade
    auto& sprite = object.Add<SpriteView>();
    sprite.SetColor({1, 0, 0, 1});
    // The same factor as before has to be applied anew, since the sprite was added in between.
    // Only the alpha changes; the red stays.
    fade.SetFactor(0.5f);
    EXPECT_EQ(sprite.GetColor(), (Color{1, 0, 0, 0.5f}));

    auto& rect = object.Add<Rect>();
    auto& slide = object.Add<AnchorTween>();
    slide.SetStages({{0, 0}, {1, 0}});
    slide.SetFactor(0.5f);
    // The tween moves the pivot and both anchors together, here half-way from (0, 0) to (1, 0).
    for (const Vec2 point : {rect.Pivot(), rect.LowerAnchor(), rect.UpperAnchor()}) EXPECT_EQ(point, (Vec2{0.5f, 0}));
}

}  // namespace
}  // namespace Engine
