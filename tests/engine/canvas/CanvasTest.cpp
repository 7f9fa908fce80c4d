/*
 * Tests which objects lie under a point, which graphics count as shown and how few meshes a change
 * costs. Points are measured from the middle of a 1280 by 720 screen, so they compare directly
 * with positions in the tree, and hits are listed from front to back. Hit tests mostly follow a
 * change without a step between, so the answer must come from the tree as it is now. Meshes are
 * built in engine.Step, so the tests that count them compare two readings of a running counter.
 */
#include "engine/canvas/Canvas.h"

#include "engine/canvas/HitArea.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/Opacity.h"
#include "engine/canvas/Row.h"
#include "engine/canvas/TestCanvas.h"

namespace Engine {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

/// The names of what lies under a point, seen from the middle of the screen.
std::vector<std::string> HitsAt(float x, float y) {
    std::vector<std::string> names;
    for (const Canvas::Hit& hit : Canvas::HitsAt({640 + x, 360 + y})) names.push_back(hit.object->Name());
    return names;
}

TEST_F(CanvasTest, FillsTheScreen) {
    EXPECT_EQ(Rect::Of(&root)->Size(), (Vec2{1280, 720}));
    EXPECT_EQ(canvas.ScaleFactor(), 1);
    Rect& corner = Add("corner", root);
    corner.SetInset(Edge::Right, 0, 10);
    corner.SetInset(Edge::Top, 0, 10);
    // Corner 2 is the upper right one. Insets of 0 put it on the edges of the screen, and y counts
    // from the bottom.
    const Vec3 pixel = canvas.GetCamera()->WorldToScreen(corner.Corners()[2]);
    EXPECT_EQ((Vec2{pixel.x, pixel.y}), (Vec2{1280, 720}));
}

TEST_F(CanvasTest, FindsWhatIsUnderATouchFrontToBack) {
    SceneObject& back = Add<Image>("back", root, {}, {400, 400}).GetObject();
    Add<Image>("left", back, {-40, 0});
    Add<Image>("right", back, {20, 0});
    // Left reaches from -90 to 10 and right from -30 to 70, so 0 lies in both, and the later
    // sibling is in front. The point -90 is on the very edge of left, which still counts.
    EXPECT_THAT(HitsAt(0, 0), ElementsAre("right", "left", "back"));
    EXPECT_THAT(HitsAt(-90, 0), ElementsAre("left", "back"));
    EXPECT_THAT(HitsAt(0, 60), ElementsAre("back"));
    EXPECT_THAT(HitsAt(0, 201), IsEmpty());

    // Index 1 makes left the last sibling, which brings it to the front.
    back.Child("left")->SetSiblingIndex(1);
    EXPECT_THAT(HitsAt(0, 0), ElementsAre("left", "right", "back"));
}

TEST_F(CanvasTest, KeepsTheOrderOfSiblingsBelowAnObjectWithoutARectangle) {
    SceneObject& folder = SceneObject::Create("folder", &root);
    SceneObject& first = Add<Image>("first", folder).GetObject();
    Add<Image>("second", folder);
    EXPECT_THAT(HitsAt(0, 0), ElementsAre("second", "first"));
    first.SetSiblingIndex(1);
    EXPECT_THAT(HitsAt(0, 0), ElementsAre("first", "second"));
}

TEST_F(CanvasTest, KnowsWhatCanBeTouchedAndSeen) {
    struct Case {
        const char* name;
        std::function<void(Image&)> change;
        // A single true sets both, since isSeen starts as isHit; only an image that is seen but
        // lets touches through names the two.
        bool isHit = false, isSeen = isHit;
    };
    for (const Case& c : {
             Case{"as it is", [](Image&) {}, true},
             Case{"inactive", [](Image& image) { image.GetObject().SetActive(false); }},
             Case{"switched off", [](Image& image) { image.SetEnabled(false); }},
             Case{"transparent", [](Image& image) { image.SetColor(Transparent); }},
             Case{"in a group that has faded out",
                  [](Image& image) { image.GetObject().Parent()->Add<Opacity>().Set(0); }},
             Case{"in one that is half there",
                  [](Image& image) { image.GetObject().Parent()->Add<Opacity>().Set(0.5f); }, true},
             Case{"cut off by a mask",
                  [](Image& image) {
                      // The window moves 300 to the right and the image 300 back, so the image
                      // stays in the middle of the screen, outside the window's 250 to 350. Only
                      // the clipping can hide it.
                      Rect& window = *Rect::Of(image.GetObject().Parent());
                      window.SetClips(true);
                      window.SetAnchoredPosition({300, 0});
                      image.Find<Rect>()->SetAnchoredPosition({-300, 0});
                  }},
             Case{"not meant for touches", [](Image& image) { image.SetTakesTouches(false); }, false, true},
             Case{"shrunk to nothing", [](Image& image) { image.GetObject().SetLocalScale({0, 1, 1}); }},
             Case{"canvas off", [this](Image&) { canvas.SetEnabled(false); }},
             Case{"canvas deaf", [this](Image&) { canvas.SetTakesTouches(false); }, false, true},
             Case{"part of a deaf canvas",
                  [](Image& image) { image.GetObject().Parent()->Add<Canvas>().SetTakesTouches(false); }, false, true},
             Case{"part of a canvas that is off",
                  [](Image& image) { image.GetObject().Parent()->Add<Canvas>().SetEnabled(false); }},
             Case{"part of a canvas that is on", [](Image& image) { image.GetObject().Parent()->Add<Canvas>(); }, true},
         }) {
        SCOPED_TRACE(c.name);
        SceneObject& window = Add("window", root).GetObject();
        auto& image = Add<Image>("image", window);
        // The step comes before the change, so each case alters an image that is already set up,
        // and both answers must follow without another step.
        engine.Step();
        c.change(image);
        EXPECT_EQ(HitsAt(0, 0).size(), c.isHit ? 1 : 0);
        EXPECT_EQ(Canvas::Shows(image), c.isSeen);
        // The next image takes the same place, so this one must be gone at once. The canvas serves
        // all cases, so its two switches go back on.
        window.DestroyNow();
        canvas.SetEnabled(true);
        canvas.SetTakesTouches(true);
    }
}

TEST_F(CanvasTest, FindsMirroredTurnedAndMaskedParts) {
    // The image reaches from 10 to 110 on the right of its parent's middle.
    SceneObject& window = Add("window", root, {}, {60, 60}).GetObject();
    Add<Image>("image", window, {60, 0}, {100, 20});
    EXPECT_THAT(HitsAt(100, 0), ElementsAre("image"));

    window.SetLocalScale({-1, 1, 1});
    EXPECT_THAT(HitsAt(100, 0), IsEmpty());
    EXPECT_THAT(HitsAt(-100, 0), ElementsAre("image"));

    window.SetLocalScale({1, 1, 1});
    window.SetLocalRotation(Quaternion::Euler({0, 0, 90}));
    // A quarter turn puts the image's length on y, from 10 to 110, and its height of 20 on x, from
    // -10 to 10. So 9 is inside and 11 is not.
    EXPECT_THAT(HitsAt(0, 100), ElementsAre("image"));
    EXPECT_THAT(HitsAt(9, 100), ElementsAre("image"));
    EXPECT_THAT(HitsAt(11, 100), IsEmpty());

    // The window ends 30 from its middle, which leaves only 10 to 30 of the image to touch.
    window.Find<Rect>()->SetClips(true);
    EXPECT_THAT(HitsAt(0, 100), IsEmpty());
    EXPECT_THAT(HitsAt(0, 25), ElementsAre("image"));
}

TEST_F(CanvasTest, HandlersMayChangeTheHits) {
    Add<Image>("button", root);
    SceneObject& wall = Add("wall", root).GetObject();
    int found = 0;
    const Token token = Canvas::OnHits.Add(&wall, [&](const Canvas::HitTest& test) {
        found += static_cast<int>(test.hits.size());
        // What the handler leaves in this list is what the caller gets, although the test itself
        // is const.
        test.hits = {{&wall, &test.canvas}};
    });
    EXPECT_THAT(HitsAt(0, 0), ElementsAre("wall"));
    EXPECT_EQ(found, 1);
    // The button ends at 50, so nothing is found here and the sum stays at 1, yet the handler is
    // still asked.
    EXPECT_THAT(HitsAt(300, 0), ElementsAre("wall"));
    EXPECT_EQ(found, 1);
}

TEST_F(CanvasTest, FindsPartsOfCanvasesInTheWorldBelowTheInterface) {
    SceneObject& eye = SceneObject::Create("main");
    eye.SetTag("MainCamera");
    eye.SetPosition({0, 10, -10});
    eye.SetRotation(Quaternion::Euler({45, 0, 0}));
    auto& camera = eye.Add<Camera>();
    camera.SetOrder(-1);
    // The view is 7.2 units high on 720 pixels, so a unit takes 100 pixels. The bubble at x = 1
    // stands 100 to the right of the middle, and its scale of 0.01 makes a canvas unit one pixel:
    // the bread reaches from 75 to 125.
    camera.SetSize(3.6f);

    SceneObject& bubble = SceneObject::Create("bubble");
    bubble.SetPosition({1, 0, 0});
    bubble.SetRotation(eye.Rotation());
    bubble.SetLocalScale({0.01f, 0.01f, 0.01f});
    bubble.Add<Canvas>().SetSortingLayer(SortingLayer::Bubbles);
    Add<Image>("bread", bubble, {}, {50, 50});
    engine.Step();
    EXPECT_NEAR(bubble.Find<Canvas>()->ScaleFactor(), 1, 0.01);
    EXPECT_THAT(HitsAt(124, 0), ElementsAre("bread"));
    EXPECT_THAT(HitsAt(126, 0), IsEmpty());
    Add<Image>("panel", root, {120, 0});
    EXPECT_THAT(HitsAt(124, 0), ElementsAre("panel", "bread"));
}

TEST_F(CanvasTest, ACanvasWithItsOwnOrderStandsOutOfTheTree) {
    SceneObject& pointer = Add<Image>("pointer", root).GetObject();
    pointer.Add<Canvas>();
    Add<Image>("window", root);
    // A canvas inside another keeps its place in the tree until it gets an order of its own.
    EXPECT_THAT(HitsAt(0, 0), ElementsAre("window", "pointer"));
    pointer.Find<Canvas>()->SetOwnOrder(true);
    pointer.Find<Canvas>()->SetSortingOrder(1);
    engine.Step();
    EXPECT_THAT(HitsAt(0, 0), ElementsAre("pointer", "window"));
}

TEST_F(CanvasTest, AColourAmongTwoHundredRowsBuildsOneMeshAndNoLayout) {
    auto& list = Add<Row>("list", root);
    for (int i = 0; i < 200; ++i) {
        SceneObject& row = Add<Image>("row", list.GetObject(), {}, {2, 2}).GetObject();
        Add<Label>("text", row).SetText("row");
    }
    engine.Step(2);
    const int builds = Graphic::BuildsSoFar();
    int resized = 0;
    for (const SceneObject* row : list.GetObject().Children()) {
        Rect::Of(row)->OnResized.Add(row, [&] { ++resized; });
    }

    Image& changed = *list.GetObject().Children()[77]->Find<Image>();
    changed.SetColor({1, 0, 0, 1});
    engine.Step();
    EXPECT_EQ(Graphic::BuildsSoFar() - builds, 1);
    EXPECT_EQ(changed.Mesh().vertices[0].color, (Color8{255, 0, 0, 255}));

    list.Find<Rect>()->SetAnchoredPosition({0, 30});
    // Three steps leave time for work that might be put off to a later frame.
    engine.Step(3);
    EXPECT_EQ(Graphic::BuildsSoFar() - builds, 1);
    EXPECT_EQ(resized, 0);
}

TEST_F(CanvasTest, WhatAMaskHidesIsNotBuilt) {
    Rect& view = Add("view", root, {}, {100, 100});
    view.SetClips(true);
    Rect& content = Add("content", view.GetObject(), {}, {100, 1000});
    for (int i = 0; i < 10; ++i) Add<Image>("row", content.GetObject(), {0, 100.0f * static_cast<float>(i)}, {100, 90});
    const int builds = Graphic::BuildsSoFar();
    engine.Step();
    // The view shows -50 to 50. Row 0 covers -45 to 45 and row 1 begins at 55, so one of ten is
    // built.
    EXPECT_EQ(Graphic::BuildsSoFar() - builds, 1);
    content.SetAnchoredPosition({0, -250});
    engine.Step();
    // Rows 2 and 3 now lie at -50 and 50 and both reach into the view, which makes 1 + 2 builds.
    EXPECT_EQ(Graphic::BuildsSoFar() - builds, 3);
}

}  // namespace
}  // namespace Engine
