/*
 * Checks the functions that turn a time or a share into a value: the eases, curves read from JSON
 * and splines through knots. Most checks are tables of inputs and expected results, worked out by
 * hand and compared within a small tolerance. A `TestEngine` stands in the curve tests so that an
 * error logged while reading fails them too.
 */
#include "engine/animation/Curve.h"
#include "engine/animation/Ease.h"
#include "engine/animation/Spline.h"
#include "engine/TestEngine.h"
#include "engine/types/Enumeration.h"
#include "engine/values/Json.h"

namespace Engine {
namespace {

using testing::FloatNear;

TEST(Ease, LeadsFromEndToEnd) {
    const auto& members = Enumeration::Of<Ease>().Members();
    // Has to hold before the fixed places 21 and 32 are read, hence an assertion that ends the
    // test.
    ASSERT_EQ(members.size(), 33u);
    EXPECT_EQ(members[21].name, "linear");
    EXPECT_EQ(members[32].name, "punch");
    for (const auto& [name, number] : members) {
        SCOPED_TRACE(name);
        const Ease ease{static_cast<int>(number)};
        EXPECT_THAT(Eased(ease, 0), FloatNear(0, 1e-4f));
        // `punch` swings out and comes back, so it ends at 0 where the others end at 1.
        EXPECT_THAT(Eased(ease, 1), FloatNear(ease == Ease::punch ? 0 : 1, 1e-4f));
        // All that go in and out are half-way in the middle, and go on there without a jump.
        if (!name.starts_with("easeInOut")) continue;
        EXPECT_THAT(Eased(ease, 0.5f), FloatNear(0.5f, 1e-4f));
        EXPECT_THAT(Eased(ease, 0.4999f), FloatNear(0.5f, 0.02f));
    }
}

TEST(Ease, HasTheShapeOfItsName) {
    struct Case {
        Ease ease;
        float share, expected;
    };
    // Some can be checked by hand: 0.5 squared is 0.25, 4 * 0.25 cubed is 0.0625, and the sine of
    // 30 degrees is 0.5. The two "Back" eases mirror each other, 1 + 0.0877 and -0.0877. A number
    // without a member, 99, acts as linear.
    for (const Case& c : {Case{Ease::easeInQuad, 0.5f, 0.25f}, Case{Ease::easeOutQuad, 0.5f, 0.75f},
                          Case{Ease::easeInOutCubic, 0.25f, 0.0625f}, Case{Ease::easeInQuint, 0.5f, 1 / 32.0f},
                          Case{Ease::easeOutSine, 1 / 3.0f, 0.5f}, Case{Ease::easeOutBack, 0.5f, 1.0877f},
                          Case{Ease::easeInBack, 0.5f, -0.0877f}, Case{Ease::easeInOutCirc, 0.25f, 0.067f},
                          Case{Ease::easeOutBounce, 0.5f, 0.7656f}, Case{Ease{99}, 0.3f, 0.3f}}) {
        SCOPED_TRACE(static_cast<int>(c.ease));
        EXPECT_THAT(Eased(c.ease, c.share), FloatNear(c.expected, 1e-3f));
    }
}

TEST(Curve, RunsThroughItsKeys) {
    TestEngine engine;
    struct Case {
        const char* text;
        std::vector<std::pair<float, float>> places;
    };
    // A key is time, value, slope before and slope after. With flat slopes, a quarter of the way
    // gives 3 * 0.25² - 2 * 0.25³ = 0.15625. With slopes 2 and -2 over 2 seconds, the middle rises
    // to 0.5 + 0.5 = 1, though both values are 0. Where two keys share a time, the later one
    // counts from that time on.
    for (const Case& c : {Case{"[]", {{1, 0}}},  //
                          Case{"2.5", {{-1, 2.5f}, {7, 2.5f}}},
                          Case{"[[1, 10], [3, 20]]", {{0, 10}, {1, 10}, {2, 15}, {3, 20}, {9, 20}}},
                          Case{"[[0, 0], [1, 0], [1, 5], [2, 5]]", {{0.99f, 0}, {1, 5}, {1.5f, 5}}},
                          Case{"[[0, 0, 0, 0], [2, 1, 0, 0]]", {{0.5f, 0.15625f}, {1, 0.5f}}},
                          Case{"[[0, 0, null, 2], [2, 0, -2, null]]", {{1, 1}}}}) {
        SCOPED_TRACE(c.text);
        Curve curve;
        // `FromValue` returns null when it succeeds and a message otherwise.
        ASSERT_EQ(FromValue(curve, Json::Read(c.text)), nullptr);
        for (const auto& [time, value] : c.places) EXPECT_THAT(curve.At(time), FloatNear(value, 1e-5f)) << time;
        Curve again;
        // The way through text and back must lose nothing, so the values are compared exactly
        // below.
        ASSERT_EQ(FromValue(again, Json::Read(Json::Write(ToValue(curve)))), nullptr);
        for (const auto& [time, value] : c.places) EXPECT_EQ(again.At(time), curve.At(time));
    }
}

TEST(Curve, TakesNothingElse) {
    TestEngine engine;
    for (const char* text : {"\"1\"", "[1, 2]", "[[1]]", "[[0, 1, 2]]", "[[2, 0], [1, 0]]", "[[0, \"a\"]]", "null"}) {
        // Starts with a value of its own, to show that a failed reading leaves the curve as it
        // was.
        Curve curve({{0, 7}});
        EXPECT_NE(FromValue(curve, Json::Read(text)), nullptr) << text;
        EXPECT_EQ(curve.At(0), 7) << text;
    }
}

TEST(Spline, LeadsThroughItsKnots) {
    const Spline none, one({{1, 2, 3}}), two({{0, 0, 0}, {4, 0, 0}}), corner({{0, 0, 0}, {1, 0, 0}, {1, 0, 1}});
    const Spline ring({{0, 0, 0}, {1, 0, 0}, {1, 0, 1}, {0, 0, 1}, {0, 0, 0}}), still({{1, 1, 1}, {1, 1, 1}});

    EXPECT_EQ(none.Place(0.5f), Vec3());
    EXPECT_EQ(one.Place(0.5f), (Vec3{1, 2, 3}));
    EXPECT_EQ(two.Place(0.25f), (Vec3{1, 0, 0}));
    EXPECT_EQ(two.Place(7), (Vec3{4, 0, 0}));
    EXPECT_THAT(two.Length(), FloatNear(4, 1e-4f));
    // The legs are equally long, so the middle knot lies at share 0.5. The direction there is the
    // mean of both legs, along x and along z.
    EXPECT_EQ(corner.Place(0.5f), (Vec3{1, 0, 0}));
    EXPECT_EQ(corner.Tangent(0.5f), (Vec3{0.5f, 0, 0.5f}.Normalized()));
    // The straight legs measure 2 together; a way that rounds the corner through the same knots is
    // longer.
    EXPECT_GT(corner.Length(), 2);
    EXPECT_EQ(ring.Tangent(0), ring.Tangent(1)) << "a closed way has no corner where it closes";

    // With no knot, one knot or two equal ones there is no direction to derive, yet callers still
    // get a unit tangent and a unit up at right angles to it.
    for (const Spline* spline : {&none, &one, &two, &corner, &ring, &still}) {
        for (const float share : {0.0f, 0.3f, 1.0f}) {
            EXPECT_THAT(spline->Tangent(share).Length(), FloatNear(1, 1e-4f));
            EXPECT_THAT(spline->Up(share).Length(), FloatNear(1, 1e-4f));
            EXPECT_THAT(Dot(spline->Up(share), spline->Tangent(share)), FloatNear(0, 1e-4f));
        }
    }
}

}  // namespace
}  // namespace Engine
