/*
 * Tests how a rectangle gets its size and place from its parent's size, its anchors, its pivot and
 * its own offsets. One test makes random changes to a tree and checks the whole rule after each;
 * the others pin down single promises with exact numbers. Sizes and places are read right after a
 * change, without a step, so they must be up to date at once. Only the news of a new size waits
 * for engine.Step.
 */
#include "engine/canvas/Rect.h"

#include "engine/canvas/TestCanvas.h"
#include "engine/chance/Random.h"

namespace Engine {
namespace {

using RectTest = CanvasTest;

Vec2 PlaceOf(const Rect& rect) {
    // The local position leads from the parent's pivot to the rectangle's own, not from edge to
    // edge.
    const Vec3 place = rect.GetObject().LocalPosition();
    return {place.x, place.y};
}

// The whole rule, written once more from the parent's edges.
void ExpectFormula(const Rect& rect) {
    const Rect* parent = Rect::Of(rect.GetObject().Parent());
    // The parent must have a Rect, so the root cannot be checked here. The span is the share of
    // the parent between the anchors: with a span of 1, 300 around it and -20 against the anchors,
    // the width is 280.
    const Vec2 span = rect.UpperAnchor() - rect.LowerAnchor(), around = parent->Size();
    EXPECT_NEAR(rect.Size().x, rect.SizeAgainstAnchors().x + span.x * around.x, 0.01);
    EXPECT_NEAR(rect.Size().y, rect.SizeAgainstAnchors().y + span.y * around.y, 0.01);
    const Vec2 fromLowerLeft = PlaceOf(rect) + parent->Pivot() * around;
    // The reference is the point between the anchors at the same share as the pivot. For anchors
    // from 0 to 0.5, a pivot of 0.5 and a height of 200 it is at 50, and an anchored position of 3
    // makes it 53 above the lower edge.
    const Vec2 reference = (rect.LowerAnchor() + rect.Pivot() * span) * around;
    EXPECT_NEAR(fromLowerLeft.x, reference.x + rect.AnchoredPosition().x, 0.01);
    EXPECT_NEAR(fromLowerLeft.y, reference.y + rect.AnchoredPosition().y, 0.01);
}

TEST_F(RectTest, FollowsTheFormulaThroughAnyChange) {
    Random random(7);
    const auto point = [&](float from, float to) { return Vec2{random.Between(from, to), random.Between(from, to)}; };
    std::vector<Rect*> rects{Rect::Of(&root)};
    for (int i = 0; i < 60; ++i) {
        SceneObject& parent = random.Pick(rects)->GetObject();
        rects.push_back(&Add("part", parent));
    }
    for (int step = 0; step < 2000; ++step) {
        // Index 0 is the root, which is never changed; the upper bound of 61 is excluded.
        Rect& rect = *rects[static_cast<size_t>(random.Whole(1, 61))];
        const Vec2 anchored = rect.AnchoredPosition();
        switch (random.Whole(0, 7)) {
            case 0:
                // The two ranges meet at 0.5, so the lower anchor never passes the upper one. The
                // anchored position stays, which means that the rectangle itself moves.
                rect.SetAnchors(point(0, 0.5f), point(0.5f, 1));
                EXPECT_EQ(rect.AnchoredPosition(), anchored);
                break;
            case 1:
                rect.SetPivot(point(0, 1));
                EXPECT_EQ(rect.AnchoredPosition(), anchored);
                break;
            case 2:
                rect.SetAnchoredPosition(point(-300, 300));
                break;
            case 3:
                rect.SetSizeAgainstAnchors(point(-50, 300));
                EXPECT_EQ(rect.AnchoredPosition(), anchored);
                break;
            case 4: {
                const Vec2 size = point(0, 500);
                rect.SetSize(size);
                EXPECT_NEAR((rect.Size() - size).Length(), 0, 0.01);
                break;
            }
            case 5: {
                const Vec2 place = point(-300, 300);
                rect.GetObject().SetLocalPosition({place.x, place.y, 5});
                EXPECT_EQ(PlaceOf(rect), place);
                break;
            }
            case 6: {
                Rect& other = *random.Pick(rects);
                // An object cannot go below itself or below one of its own descendants, as that
                // would close a loop.
                if (&other == &rect || other.GetObject().IsBelow(rect.GetObject())) break;
                rect.GetObject().SetParent(&other.GetObject(), SceneObject::Keep::LocalPlace);
                EXPECT_EQ(rect.AnchoredPosition(), anchored);
                break;
            }
        }
        // All are checked, as a new size also reaches the children that were not touched
        // themselves.
        for (const Rect* each : rects) {
            if (each != rects.front()) ExpectFormula(*each);
        }
        if (HasFailure()) FAIL() << "after step " << step;
    }
}

TEST_F(RectTest, StaysWhereItIsBelowANewParentAtTheSamePlace) {
    Rect& small = Add("small", root, {}, {200, 200});
    Rect& icon = Add("icon", small.GetObject(), {-10, -10});
    icon.SetAnchors({1, 1}, {1, 1});
    const Vec3 place = icon.GetObject().Position();
    icon.GetObject().SetParent(&root);
    EXPECT_EQ(icon.GetObject().Position(), place);
    // The icon lies 100 - 10 = 90 from the middle of small, which is also the root's middle. It
    // keeps its anchors in the upper right corner, now 640 and 360 away, so the anchored position
    // has to make up for that.
    EXPECT_EQ(icon.AnchoredPosition(), (Vec2{90 - 640, 90 - 360}));
}

TEST_F(RectTest, ACopyFitsItsNewParentAtOnce) {
    const Owned<SceneObject> card = SceneObject::CreateTemplate("card");
    card->Add<Rect>().SetAnchors({0, 0}, {1, 0.5f});
    Rect::Of(card.Get())->SetSizeAgainstAnchors({-20, 0});
    Rect::Of(card.Get())->SetAnchoredPosition({0, 3});
    Rect& icon = Add("icon", *card);
    icon.SetInset(Edge::Left, 5, 30);

    SceneObject& panel = Add("panel", root, {}, {300, 200}).GetObject();
    const SceneObject& copy = card->Copy(&panel);
    EXPECT_EQ(Rect::Of(&copy)->Size(), (Vec2{280, 100}));
    // The anchors' middle is at 50 of 200 and the offset adds 3; seen from the parent's pivot at
    // 100 this is -47.
    EXPECT_EQ(PlaceOf(*Rect::Of(&copy)), (Vec2{0, -47}));
    // The icon's middle is 5 + 15 = 20 from the left edge of a card now 280 wide: -140 + 20.
    EXPECT_EQ(PlaceOf(*Rect::Of(copy.Children()[0])), (Vec2{-120, 0}));
}

TEST_F(RectTest, HasItsSizeBelowAnObjectThatIsOff) {
    SceneObject& window = Add("window", root).GetObject();
    window.SetActive(false);
    Rect& panel = SceneObject::Create("panel", &window).Add<Rect>();
    EXPECT_EQ(panel.Size(), (Vec2{100, 100}));
    Rect& inner = SceneObject::Create("inner", &panel.GetObject()).Add<Rect>();
    inner.SetInset(Edge::Left, 10, 20);
    // The left edge is at -50 + 10 and half the width adds 10.
    EXPECT_EQ(PlaceOf(inner), (Vec2{-30, 0}));
    // Setting the size it already has must not disturb it either.
    panel.SetSize({100, 100});
    EXPECT_EQ(panel.Size(), (Vec2{100, 100}));
}

TEST_F(RectTest, KeepsItsDistanceToAnEdgeWhateverTheParentDoes) {
    Rect& panel = Add("panel", root, {}, {300, 200});
    Rect& close = Add("close", panel.GetObject());
    close.SetInset(Edge::Right, 8, 40);
    close.SetInset(Edge::Top, 6, 30);
    // The first size comes back at the end, so an error that adds up over the changes would show.
    for (const Vec2 size : {Vec2{300, 200}, Vec2{512.3f, 90.7f}, Vec2{300, 200}}) {
        panel.SetSize(size);
        const Vec3 corner = close.Corners()[2], outer = panel.Corners()[2];
        EXPECT_NEAR(outer.x - corner.x, 8, 0.001);
        EXPECT_NEAR(outer.y - corner.y, 6, 0.001);
        EXPECT_EQ(close.Size(), (Vec2{40, 30}));
    }
}

TEST_F(RectTest, TellsOnceAFrameThatItsSizeHasChanged) {
    Rect& panel = Add("panel", root);
    Rect& inner = Add("inner", panel.GetObject());
    inner.SetAnchors({0, 0}, {1, 1});
    // The size a new rectangle gets at the start is dealt with here, before anyone listens.
    engine.Step();

    int told = 0;
    inner.OnResized.Add(&inner, [&] { ++told; });
    engine.Step();
    EXPECT_EQ(told, 0);
    panel.SetSize({300, 300});
    // Inner is stretched over the panel and so changes twice in this frame, but its listeners hear
    // of it once.
    panel.SetSize({400, 400});
    engine.Step();
    EXPECT_EQ(told, 1);
    panel.SetAnchoredPosition({5, 5});
    engine.Step();
    EXPECT_EQ(told, 1);
}

}  // namespace
}  // namespace Engine
