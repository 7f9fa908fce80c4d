/*
 * Checks the engine's vectors, quaternions, matrices, bounds, planes and colours against results
 * worked out by hand and against round trips. Turns and matrices are mostly judged by where they
 * take a direction or a point, because different numbers can describe the same turn. Many cases
 * sit at the edges, such as zero directions, flat scales and points beside the camera, where a
 * careless division would give infinities.
 */
#include "engine/math/Math.h"

#include <gmock/gmock.h>

using namespace Engine;

namespace {

void ExpectNear(Vec3 actual, Vec3 expected, float tolerance = 1e-4f) {
    EXPECT_NEAR(actual.x, expected.x, tolerance);
    EXPECT_NEAR(actual.y, expected.y, tolerance);
    EXPECT_NEAR(actual.z, expected.z, tolerance);
}

}  // namespace

// The limit for a direction lies between 1e-5, which gives the zero vector, and 2e-5, which still
// becomes a full unit.
TEST(Vectors, TooShortADirectionIsNone) {
    EXPECT_EQ((Vec3{1e-5f, 0, 0}.Normalized()), Vec3{});
    ExpectNear(Vec3{0, 2e-5f, 0}.Normalized(), Up);
    EXPECT_NEAR((Vec2{3, 4}.Normalized().x), 0.6f, 1e-6f);
}

// Take "two": the turn of 30 about X tips forward from (0, 0, 1) to (0, -0.5, 0.866), and then 90
// about Y swings it to (0.866, -0.5, 0). In the other order the result would differ. Looking along
// the turned forward and up must give the same turn again.
TEST(Quaternion, TurnsAboutZThenXThenY) {
    struct Case {
        const char* name;
        Vec3 degrees, forward, up;
    };
    for (const Case& c :
         {Case{"none", {}, {0, 0, 1}, {0, 1, 0}}, Case{"to the right", {0, 90, 0}, {1, 0, 0}, {0, 1, 0}},
          Case{"down", {90, 0, 0}, {0, -1, 0}, {0, 0, 1}}, Case{"tipped over", {0, 0, 90}, {0, 0, 1}, {-1, 0, 0}},
          Case{"all", {90, 90, 90}, {0, -1, 0}, {0, 0, 1}},
          Case{"two", {30, 90, 0}, {0.8660254f, -0.5f, 0}, {0.5f, 0.8660254f, 0}}}) {
        SCOPED_TRACE(c.name);
        const Quaternion turn = Quaternion::Euler(c.degrees);
        ExpectNear(turn * Forward, c.forward);
        ExpectNear(turn * Up, c.up);
        ExpectNear(Quaternion::Look(c.forward, c.up) * Forward, c.forward);
        ExpectNear(Quaternion::Look(c.forward, c.up) * Up, c.up);
    }
}

// At 90 and 270 about X the other two axes fall together, so several triples mean one turn. The
// turns are therefore compared instead of the angles, which only have to lie from 0 up to but not
// including 360.
TEST(Quaternion, EulerAnglesReadBackAsTheSameTurn) {
    for (const float x : {0.0f, 45.0f, 90.0f, 270.0f, 330.0f}) {
        for (const float y : {0.0f, 10.0f, 180.0f, 359.0f}) {
            for (const float z : {0.0f, 120.0f, 300.0f}) {
                SCOPED_TRACE(testing::Message() << x << ' ' << y << ' ' << z);
                const Quaternion turn = Quaternion::Euler({x, y, z});
                const Vec3 angles = turn.ToEuler();
                for (const float angle : {angles.x, angles.y, angles.z}) {
                    EXPECT_GE(angle, 0);
                    EXPECT_LT(angle, 360);
                }
                ExpectNear(Quaternion::Euler(angles) * Forward, turn * Forward, 2e-3f);
                ExpectNear(Quaternion::Euler(angles) * Up, turn * Up, 2e-3f);
            }
        }
    }
}

// Without a direction, the result looks forward. When the direction is parallel to the up vector,
// no side follows from the two, and another has to be chosen that keeps Right or Up in place.
TEST(Quaternion, LooksAnywhereWithoutAnUp) {
    ExpectNear(Quaternion::Look({}) * Forward, Forward);
    ExpectNear(Quaternion::Look({0, -3, 0}) * Right, Right);
    ExpectNear(Quaternion::Look({0, 3, 0}) * Right, Right);
    ExpectNear(Quaternion::Look(Forward, Forward) * Up, Up);
}

TEST(Quaternion, SlerpTakesTheShortWay) {
    const Quaternion half = Slerp(Quaternion::Euler({0, 350, 0}), Quaternion::Euler({0, 30, 0}), 0.5f);
    // From 350 to 30 the short way is 40 degrees across 0, so its half lies at 10; the long way
    // would give 190.
    EXPECT_NEAR(half.ToEuler().y, 10, 1e-2f);
}

TEST(Matrix4, InverseLeadsBack) {
    // The scale is uneven, mirrored in y and almost flat in z, which is hard on the precision of
    // an inverse and explains the wide tolerance.
    const Matrix4 placement = Matrix4::Placement({5, -2, 7}, Quaternion::Euler({20, 130, 50}), {2, -0.5f, 1e-3f});
    ExpectNear(placement.Inverse().Point(placement.Point({1, 2, 3})), {1, 2, 3}, 1e-2f);

    // Like a camera's matrix, this mixes perspective with a placement, so the way back needs the
    // division that Project makes.
    const Matrix4 view = Matrix4::Perspective(60, 1.5f, 0.3f, 100) * placement.Inverse();
    ExpectNear(view.Inverse().Project(view.Project({6, -1, 9})), {6, -1, 9}, 1e-2f);
}

// A flattened axis cannot be recovered and reads back as 0, while the others are inverted as
// usual. In "one axis", (3, 7, 7) less the position (1, 2, 3) is (2, 5, 4), and with the scale (2,
// 0, 4) that gives (1, 0, 1). A scale of 1e-15 is treated like 0.
TEST(Matrix4, InverseOfAFlatPlacementIsFinite) {
    const Quaternion turn = Quaternion::Euler({0, 0, 45});
    const auto scaled = [](Quaternion rotation, Vec3 scale) { return Matrix4::Placement({1, 2, 3}, rotation, scale); };
    struct Case {
        const char* name;
        Matrix4 matrix;
        Vec3 point, back;
    };
    for (const Case& c : {Case{"shrunk to a point", scaled(turn, {0, 0, 0}), {9, 9, 9}, {0, 0, 0}},
                          Case{"one axis", scaled({}, {2, 0, 4}), {3, 7, 7}, {1, 0, 1}},
                          Case{"two axes", scaled({}, {0, 0, 4}), {3, 7, 7}, {0, 0, 1}},
                          Case{"next to nothing", scaled({}, {1e-15f, 1e-15f, 1e-15f}), {3, 7, 7}, {0, 0, 0}}}) {
        SCOPED_TRACE(c.name);
        ExpectNear(c.matrix.Inverse().Point(c.point), c.back);
    }
    // A turned child of a flat parent: no axis is 0 itself, yet two of them lie in one line.
    const Matrix4 child = scaled({}, {1, 0, 1}) * scaled(turn, {1, 1, 1});
    const Vec3 world = child.Point({0.5f, 0.25f, 4});
    // The flattening loses the local point, so the test asks only that the inverse finds some
    // local point that leads to the same world point.
    ExpectNear(child.Point(child.Inverse().Point(world)), world);
}

TEST(Matrix4, ProjectsWhatLiesAhead) {
    const Matrix4 perspective = Matrix4::Perspective(90, 2, 1, 101), flat = Matrix4::Orthographic(-4, 4, -2, 2, 1, 101);
    for (const Matrix4& projection : {perspective, flat}) {
        // The near distance of 1 maps to -1 and the far distance of 101 to 1, for both
        // projections.
        EXPECT_NEAR(projection.Project({0, 0, 1}).z, -1, 1e-5f);
        EXPECT_NEAR(projection.Project({0, 0, 101}).z, 1, 1e-5f);
    }
    // With 90 degrees of height and an aspect of 2, the view at depth 10 reaches 10 up and 20 to
    // the side, so this point is its corner.
    ExpectNear(perspective.Project({20, 10, 10}) * Vec3{1, 1, 0}.x, {1, 1, perspective.Project({0, 0, 10}).z});
    ExpectNear(flat.Project({4, -2, 1}), {1, -1, -1});
    EXPECT_TRUE(std::isfinite(perspective.Project({1, 1, 0}).x)) << "a point beside the camera";
}

// A box is given by its middle and full size, so this one reaches from -1 to 1. Its neighbour at x
// = 2 begins at exactly 1 and still overlaps. Taking in x = 5 stretches the span to -1 to 5, which
// is middle 2 and size 6.
TEST(Bounds, MeetingCountsAsOverlapping) {
    const Bounds box{{0, 0, 0}, {2, 2, 2}};
    EXPECT_TRUE(box.Overlaps({{2, 0, 0}, {2, 2, 2}}));
    EXPECT_FALSE(box.Overlaps({{2, 2.1f, 0}, {2, 2, 2}}));
    EXPECT_TRUE(box.Contains({1, -1, 1}));
    EXPECT_EQ(box.Including(Vec3{5, 0, 0}), (Bounds{{2, 0, 0}, {6, 2, 2}}));
}

// The distance is signed: a ray that starts below the plane and points down meets it at -4 and
// still counts as a hit. Only the ray parallel to the plane is refused.
TEST(MeetPlane, AlsoFindsWhatLiesBehind) {
    float distance = 0;
    ASSERT_TRUE(MeetPlane({{1, 4, 1}, {0, -1, 0}}, {}, Up, distance));
    EXPECT_FLOAT_EQ(distance, 4);
    ASSERT_TRUE(MeetPlane({{1, -4, 1}, {0, -1, 0}}, {}, Up, distance));
    EXPECT_FLOAT_EQ(distance, -4);
    EXPECT_FALSE(MeetPlane({{1, 4, 1}, {1, 0, 0}}, {}, Up, distance));
}

// Values outside 0 to 1 are clamped, and 0.5 * 255 = 127.5 rounds up to 128. Each of the 256
// levels must come back unchanged, or colours would drift with repeated conversion.
TEST(Color, SurvivesItsEightBits) {
    EXPECT_EQ(ToColor8({2, -1, 0.5f, 1}), (Color8{255, 0, 128, 255}));
    for (int level = 0; level < 256; level++) {
        const Color8 color{static_cast<uint8_t>(level), 0, 0, 255};
        ASSERT_EQ(ToColor8(ToColor(color)), color);
    }
}
