/*
 * Turns a share from 0 to 1 into something visible, such as an anchor, a layout weight, a position
 * or a size. Slider::SetValue clamps the share and calls Show, which writes it to the target
 * object. ShiftSlider also remembers its track and SizeSlider its full width, and SizeSlider shows
 * its value again whenever its rectangle is resized.
 */
#include "gui/sliders/SliderKinds.h"

#include <algorithm>

#include "engine/canvas/Image.h"
#include "engine/canvas/LayoutItem.h"
#include "engine/drawing/SpriteView.h"

namespace Tolvar::SDK {

void AnchorSlider::Describe(TypeBuilder<AnchorSlider>& type) {
    type.Name("AnchorSlider").Base<Slider>().Field("Image", &AnchorSlider::image);
}

void AnchorSlider::Show(float share) {
    Rect& rect = image ? *image : *Find<Rect>();
    rect.SetAnchors(rect.LowerAnchor(), {share, rect.UpperAnchor().y});
}

void FillSlider::Describe(TypeBuilder<FillSlider>& type) {
    type.Name("FillSlider")
        .Base<Slider>()
        .Field("fillImage", &FillSlider::fillImage)
        .Field("fillBorders", &FillSlider::fillBorders);
}

void FillSlider::Show(float share) {
    // With borders of 0.1 and 0.9, a share of 0.25 gives 0.1 + 0.25 * 0.8 = 0.3.
    fillImage->SetFillAmount(fillBorders.x + share * (fillBorders.y - fillBorders.x));
}

void PartedSlider::Describe(TypeBuilder<PartedSlider>& type) {
    type.Name("PartedSlider")
        .Base<Slider>()
        .Field("fillPart", &PartedSlider::fillPart)
        .Field("emptyPart", &PartedSlider::emptyPart);
}

// A share of 0.3 gives flexible widths of 3,000 and 7,000. The vertical flexibility is passed back
// unchanged, because SetFlexible takes both axes.
void PartedSlider::Show(float share) {
    constexpr float Multiplier = 10'000;  // so that other elements in the row get almost no space
    const auto set = [](LayoutItem& part, float flexibleWidth) {
        part.SetFlexible({flexibleWidth, part.Wish(Axis::Vertical).flexible});
    };
    set(*fillPart, share * Multiplier);
    set(*emptyPart, (1 - share) * Multiplier);
}

void ScaleSlider::Describe(TypeBuilder<ScaleSlider>& type) {
    type.Name("ScaleSlider").Base<Slider>().Field("fillRect", &ScaleSlider::fillRect);
}

void ScaleSlider::Show(float share) {
    SceneObject& object = fillRect->GetObject();
    const Vec3 scale = object.LocalScale();
    object.SetLocalScale({share, scale.y, scale.z});
}

void ShiftSlider::Describe(TypeBuilder<ShiftSlider>& type) {
    type.Name("ShiftSlider")
        .Base<Slider>()
        .Field("left", &ShiftSlider::left)
        .Field("right", &ShiftSlider::right)
        .Field("slider", &ShiftSlider::slider)
        .Field("space", &ShiftSlider::space);
}

void ShiftSlider::Show(float share) {
    // Without an assigned track, the handle is anchored to the parent's upper left corner, so that
    // x counts from the left edge. With an assigned one, its anchors stay as they are.
    if (!space) {
        space = Rect::Of(slider->GetObject().Parent());
        slider->SetAnchors({0, 1}, {0, 1});
    }
    // A track 200 wide with margins of 10 leaves a way of 180, so a share of 0.5 puts the handle
    // at 10 + 90 = 100.
    const float way = space->Size().x - left - right;
    slider->SetAnchoredPosition({left + share * way, slider->AnchoredPosition().y});
}

void SizeSlider::Describe(TypeBuilder<SizeSlider>& type) {
    type.Name("SizeSlider")
        .Base<Slider>()
        .Field("Image", &SizeSlider::image)
        .Field("InvertSlider", &SizeSlider::invertSlider)
        .Field("useSafeWidth", &SizeSlider::useSafeWidth)
        .Field("safeWidthPart", &SizeSlider::safeWidthPart);
}

Rect& SizeSlider::Bar() { return image ? *image : *Find<Rect>(); }

// A resize replays the last value, which also makes up for a Show that returned early for lack of
// a width.
void SizeSlider::OnEnable() { Bar().OnResized.Add<&SizeSlider::ShowAgain>(this); }

void SizeSlider::OnDisable() { Bar().OnResized.Remove<&SizeSlider::ShowAgain>(this); }

void SizeSlider::Show(float share) {
    Rect& bar = Bar();
    Vec2 size = bar.SizeAgainstAnchors();
    const bool isStretched = bar.LowerAnchor().x != bar.UpperAnchor().x;
    if (isStretched) {
        // The size against the anchors is the difference from the anchored span, so this yields
        // the span itself, whatever an earlier call has set.
        width = bar.Size().x - size.x;
    } else if (width <= 0) {
        // Measured only once, because afterwards the size is the one set below.
        width = bar.Size().x;
    }
    if (width <= 0) return;  // its row has not been laid out yet
    // Inverting comes before the minimum, so that an inverted bar keeps its minimum width too: a
    // share of 1 becomes 0 and then 0.1.
    if (invertSlider) share = 1 - share;
    if (useSafeWidth) share = std::max(share, safeWidthPart);
    // With a width of 300 and a share of 0.25, a stretched bar gets -225 against its anchors and
    // an unstretched one gets 75.
    size.x = (isStretched ? share - 1 : share) * width;
    bar.SetSizeAgainstAnchors(size);
}

void SpriteSlider::Describe(TypeBuilder<SpriteSlider>& type) {
    type.Name("SpriteSlider")
        .Base<Slider>()
        .Field("targetSprite", &SpriteSlider::targetSprite)
        .Field("minSize", &SpriteSlider::minSize)
        .Field("maxSize", &SpriteSlider::maxSize);
}

void SpriteSlider::Show(float share) { targetSprite->SetSize(minSize + (maxSize - minSize) * share); }

}  // namespace Tolvar::SDK
