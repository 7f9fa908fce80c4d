/*
 * Checks vector, bounds and rectangle helpers against worked-out results, with tables of cases for
 * snapping and for following a path. Random points have no single expected value, so a hundred
 * rounds are checked against the box they may fall in. The tests share no state.
 */
#include "core/extensions/ExVectors.h"

#include "core/extensions/ExBounds.h"
#include "core/extensions/ExCollider.h"
#include "core/extensions/ExRect.h"
#include "core/TestCore.h"

namespace Tolvar::SDK {
namespace {

TEST(ExVectors, SnapsToCellsByTheSize) {
    struct Case {
        float place, size, snapped;
    };
    // The size is rounded up to whole cells, so 1.2 counts as 2. An odd count snaps to the middle
    // of a cell, 3.7 to 3.5; an even one snaps to a whole number, with halves going to the even
    // one: 2.5 to 2, 3.5 to 4.
    for (const Case& c : {Case{3.7f, 1, 3.5f}, Case{3.7f, 2, 4}, Case{3.7f, 1.2f, 4}, Case{2.5f, 2, 2},
                          Case{3.5f, 2, 4}, Case{-0.2f, 3, -0.5f}}) {
        const Vec3 place{c.place, c.place, c.place}, size{c.size, c.size, c.size};
        EXPECT_EQ(ExVectors::Snap(place, size), (Vec3{c.snapped, c.snapped, c.snapped})) << c.place << " of " << c.size;
        EXPECT_EQ(ExVectors::Snap(place, size, {.y = false}), (Vec3{c.snapped, c.place, c.snapped}));
    }
}

TEST(ExVectors, WorkOnEachComponent) {
    // Zero counts as positive.
    EXPECT_EQ(ExVectors::Sign({-2, 0, 3}), (Vec3{-1, 1, 1}));
    EXPECT_EQ(ExVectors::Abs({-2, 0, 3}), (Vec3{2, 0, 3}));
    EXPECT_EQ(ExVectors::CeilXZ({1.1f, 1.1f, -1.1f}), (Vec3{2, 1.1f, -1}));
    EXPECT_EQ(ExVectors::RoundClamp({0.123456f, 1.2f}).x, 0.1235f);
    EXPECT_EQ(ExVectors::RoundClamp({0.123456f, 1.2f}).y, 1);
}

TEST(ExVectors, LeadThroughSeveralPoints) {
    const std::vector<Vec3> way{{0, 0, 0}, {10, 0, 0}, {10, 0, 2}};
    struct Case {
        float share;
        Vec3 place;
    };
    // The share is split evenly over the stretches, whatever their lengths: 0.5 is the middle
    // point although the first stretch is 10 long and the second 2. Shares outside 0 to 1 stop at
    // the nearer end.
    for (const Case& c : {Case{-1, way[0]}, Case{0.25f, {5, 0, 0}}, Case{0.5f, way[1]}, Case{0.75f, {10, 0, 1}},
                          Case{1, way[2]}, Case{2, way[2]}}) {
        EXPECT_EQ(ExVectors::Lerp(way, c.share), c.place) << c.share;
    }
    EXPECT_EQ(ExVectors::Lerp(std::span(way).last(1), 0.5f), way[2]);
    EXPECT_EQ(ExVectors::Lerp({}, 0.5f), Vec3());
}

TEST(ExVectors, ComeBackFromASave) {
    TestCore core;
    const Vec3 place{1.5f, -2, 1e-3f};
    // A missing x becomes 0 and a number in text form is read, both without a word in the log.
    EXPECT_EQ(ExVectors::DeserializeAsVector3(JsonObject{{"z", 2}, {"y", "1.5"}}), (Vec3{0, 1.5f, 2}));
    EXPECT_EQ(ExVectors::DeserializeAsVector3(*ExVectors::SerializeXZ(place)), (Vec3{1.5f, 0, 1e-3f}));
    EXPECT_EQ(core.TakeLog(), "");
}

TEST(ExVectors, RandomPlacesStayInTheirBox) {
    const Bounds box{{10, 5, -10}, {2, 4, 6}};
    for (int i = 0; i < 100; ++i) {
        const Vec3 flat = ExBounds::GetRandomPoint(box);
        EXPECT_TRUE(box.Contains(flat));
        // By default the height stays at the centre of the box.
        EXPECT_EQ(flat.y, 5);
        EXPECT_TRUE(box.Contains(ExBounds::GetRandomPoint(box, false)));
        const Vec3 offset = ExVectors::RandomXZ({2, 4, -6}, 1, 2);
        // x runs from 2 to 4 and z from -12 to -6, hence the centres 3 and -9; the extra 0.001
        // allows for rounding.
        EXPECT_TRUE((Bounds{{3, 0, -9}, {2.001f, 0, 6.001f}}.Contains(offset)));
    }
}

TEST(ExCollider, LooksFromAbove) {
    const Bounds box{{0, 1, 0}, {2, 2, 2}};
    EXPECT_TRUE(ExCollider::IsInside({1, 100, -1}, box));
    EXPECT_FALSE(ExCollider::IsInside({1.1f, 1, 0}, box));
}

TEST(ExRect, FitsABoxIntoItsParent) {
    const Rectangle parent{{10, 0}, {100, 100}};
    EXPECT_EQ(ExRect::FitInRect(parent, {2, 1}), (Rectangle{{10, 25}, {100, 50}}));
    // Height is the limit here: 100 / 40 = 2.5 makes the width 25 and the left edge 10 + (100 -
    // 25) / 2 = 47.5.
    EXPECT_EQ(ExRect::FitInRect(parent, {10, 40}), (Rectangle{{47.5f, 0}, {25, 100}}));
}

}  // namespace
}  // namespace Tolvar::SDK
