/*
 * Checks how sliders turn a share between 0 and 1 into something visible: an anchor, a fill
 * amount, a layout weight, a scale, a position or a size. Components are made on a test canvas,
 * wired through Fill(), which sets their fields by name as loaded data would, and then given a
 * value. Later tests cover a bar following its track, one slider driving others, and movement over
 * time.
 */
#include <cmath>

#include "engine/canvas/Image.h"
#include "engine/canvas/Row.h"
#include "engine/canvas/TestCanvas.h"
#include "engine/drawing/SpriteView.h"
#include "engine/types/Fields.h"
#include "engine/values/Json.h"
#include "engine/values/ValueList.h"
#include "gui/sliders/CompositeSlider.h"
#include "gui/sliders/SliderKinds.h"

namespace Tolvar::SDK {
namespace {

class SliderTest : public CanvasTest {
protected:
    template<class T>
    T& Fill(T& slider, const ValueMap& fields) {
        FieldContext context;
        ReadFields(slider, fields, context);
        return slider;
    }
    static Rect& RectOf(const Component& component) { return *component.Find<Rect>(); }
};

// Each block uses its own objects, and the expected numbers follow from the fields given to that
// slider.
TEST_F(SliderTest, EachKindShowsItsShare) {
    auto& anchor = Add<AnchorSlider>("anchor", root);
    anchor.SetValue(0.25f);
    EXPECT_FLOAT_EQ(RectOf(anchor).UpperAnchor().x, 0.25f);

    auto& image = Add<Image>("image", root);
    auto& fill =
        Fill(Add<FillSlider>("fill", root), {{"fillImage", Ref(&image)}, {"fillBorders", Json::Read("[0.1, 0.9]")}});
    // The borders squeeze the share: 0.1 + 0.5 * (0.9 - 0.1) = 0.5. A value below zero is clamped
    // to 0, which leaves the lower border of 0.1 filled, and NaN must end at the same border
    // instead of reaching the image.
    fill.SetValue(0.5f);
    EXPECT_FLOAT_EQ(image.FillAmount(), 0.5f);
    fill.SetValue(-0.2f);
    EXPECT_FLOAT_EQ(image.FillAmount(), 0.1f);
    EXPECT_EQ(fill.Value(), 0);
    fill.SetValue(std::nanf(""));
    EXPECT_FLOAT_EQ(image.FillAmount(), 0.1f);

    auto& full = Add<LayoutItem>("full", root);
    auto& empty = Add<LayoutItem>("empty", root);
    // The two parts share the width by flexible weights out of 10000: 0.25 gives 2500 to the full
    // part and the remaining 7500 to the empty one.
    Fill(Add<PartedSlider>("parted", root), {{"fillPart", Ref(&full)}, {"emptyPart", Ref(&empty)}}).SetValue(0.25f);
    EXPECT_FLOAT_EQ(full.Wish(Axis::Horizontal).flexible, 2500);
    EXPECT_FLOAT_EQ(empty.Wish(Axis::Horizontal).flexible, 7500);

    Rect& scaled = Add("scaled", root);
    // 1.7 counts as 1, so the rectangle does not grow past its full scale.
    Fill(Add<ScaleSlider>("scale", root), {{"fillRect", Ref(&scaled)}}).SetValue(1.7f);
    EXPECT_EQ(scaled.GetObject().LocalScale(), (Vec3{1, 1, 1}));

    Rect& handle = Add("handle", Add("track", root, {}, {220, 40}).GetObject());
    // The margins leave 220 - 10 - 10 = 200 of travel, so half way is 10 + 0.5 * 200 = 110.
    Fill(Add<ShiftSlider>("shift", root), {{"left", 10}, {"right", 10}, {"slider", Ref(&handle)}}).SetValue(0.5f);
    EXPECT_FLOAT_EQ(handle.AnchoredPosition().x, 110);

    auto& sprite = SceneObject::Create("sprite").Add<SpriteView>();
    Fill(Add<SpriteSlider>("grow", root),
         {{"targetSprite", Ref(&sprite)}, {"minSize", Json::Read("[1, 1]")}, {"maxSize", Json::Read("[3, 1]")}})
        .SetValue(0.5f);
    EXPECT_EQ(sprite.Size(), (Vec2{2, 1}));
}

TEST_F(SliderTest, ABarKeepsAStubAndFollowsItsTrack) {
    struct Case {
        const char* name;
        bool isStretched, isInverted, isSafe;
        // The width is the one expected while the track is 200 wide. The inverted case has the
        // value 1, which turns into 0 and so leaves just the stub of 20.
        float value, width;
    };
    for (const Case& c : {Case{"half", false, false, true, 0.5f, 100}, Case{"stub", false, false, true, 0, 20},
                          Case{"no stub", false, false, false, 0, 0}, Case{"stretched", true, false, true, 0.5f, 100},
                          Case{"stretched and inverted", true, true, true, 1, 20}}) {
        SCOPED_TRACE(c.name);
        Rect& track = Add("track", root, {}, {200, 40});
        auto& bar = Fill(Add<SizeSlider>("bar", track.GetObject(), {}, {200, 40}),
                         {{"InvertSlider", c.isInverted}, {"useSafeWidth", c.isSafe}});
        if (c.isStretched) {
            // Anchored to both ends with no extra size, the bar fills the track exactly before it
            // gets its value.
            RectOf(bar).SetAnchors({0, 0}, {1, 1});
            RectOf(bar).SetSizeAgainstAnchors({0, 0});
        }
        bar.SetValue(c.value);
        EXPECT_FLOAT_EQ(RectOf(bar).Size().x, c.width);
        track.SetSize({400, 40});
        // The new track size needs frames to reach the bar. A stretched bar then doubles with the
        // track, its stub included (20 to 40), while the others keep their width.
        engine.Step(2);
        EXPECT_FLOAT_EQ(RectOf(bar).Size().x, c.isStretched ? c.width * 2 : c.width);
    }
}

TEST_F(SliderTest, ACompositeFillsOneBarAfterTheOther) {
    auto& first = Add<AnchorSlider>("first", root);
    auto& second = Add<AnchorSlider>("second", root);
    auto& composite = Add<CompositeSlider>("both", root);
    auto list = MakeShared<ValueList>();
    list->push_back(MakeShared<ValueMap>(ValueMap{{"Target", Ref(&first)}, {"In", Json::Read("[0, 0.5]")}}));
    list->push_back(MakeShared<ValueMap>(ValueMap{{"Target", Ref(&second)}, {"In", Json::Read("[0.5, 1]")}}));
    Fill(composite, {{"sliders", list}});
    // A quarter of the whole is half of the range [0, 0.5], so the first bar shows 0.5 and the
    // second, whose range starts at 0.5, stays empty.
    composite.SetValue(0.25f);
    EXPECT_FLOAT_EQ(first.Value(), 0.5f);
    EXPECT_FLOAT_EQ(second.Value(), 0);
    composite.SetValue(1.4f);
    EXPECT_FLOAT_EQ(first.Value(), 1);
    EXPECT_FLOAT_EQ(second.Value(), 1);
    // The parts are clamped to 1, but the composite itself keeps the value it was given.
    EXPECT_FLOAT_EQ(composite.Value(), 1.4f);
}

TEST_F(SliderTest, MovesInTimeAndAtOnceWhileItIsOff) {
    for (const bool inFixedSteps : {false, true}) {
        auto& slider = Add<AnchorSlider>("slider", root);
        slider.SetAnimated(1, 0.5f, Ease::easeInQuad, inFixedSteps);
        // Sixteen steps are about a quarter of a second, half of the duration, and easeInQuad
        // squares that: 0.5 * 0.5 = 0.25. Twenty more steps pass the end, where the value must be
        // exactly 1.
        engine.Step(16);
        EXPECT_NEAR(slider.Value(), 0.25f, 0.03f);
        engine.Step(20);
        EXPECT_EQ(slider.Value(), 1);

        slider.SetEnabled(false);
        // A disabled slider gets no updates that could move it, so the target has to be applied at
        // once.
        slider.SetAnimated(0.5f, 1);
        EXPECT_EQ(slider.Value(), 0.5f);
    }
}

}  // namespace
}  // namespace Tolvar::SDK
