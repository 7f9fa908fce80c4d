#pragma once

#include "engine/math/Math.h"
#include "gui/sliders/Slider.h"

namespace Engine {
class Image;
class LayoutItem;
class Rect;
class SpriteView;
}  // namespace Engine

namespace Tolvar::SDK {

/// Moves the right anchor of a rectangle, by default its own.
class AnchorSlider final : public Slider {
public:
    static void Describe(TypeBuilder<AnchorSlider>& type);

protected:
    void Show(float share) override;

private:
    Ref<Rect> image;
};

/// Sets an image's fill amount, between a minimum and a maximum.
class FillSlider final : public Slider {
public:
    static void Describe(TypeBuilder<FillSlider>& type);

protected:
    void Show(float share) override;

private:
    Ref<Image> fillImage;
    Vec2 fillBorders{0, 1};
};

/// Divides a layout row between a filled part and an empty part.
class PartedSlider final : public Slider {
public:
    static void Describe(TypeBuilder<PartedSlider>& type);

protected:
    void Show(float share) override;

private:
    Ref<LayoutItem> fillPart, emptyPart;
};

/// Scales a rectangle.
class ScaleSlider final : public Slider {
public:
    static void Describe(TypeBuilder<ScaleSlider>& type);

protected:
    void Show(float share) override;

private:
    Ref<Rect> fillRect;
};

/// Moves a handle along its track, by default the parent's rectangle.
class ShiftSlider final : public Slider {
public:
    static void Describe(TypeBuilder<ShiftSlider>& type);

protected:
    void Show(float share) override;

private:
    float left = 0, right = 0;  // margins of the track
    Ref<Rect> slider, space;
};

/// Sets the width of a rectangle, by default its own. The initial width is the full width; a stretched rectangle takes
/// it from its parent.
class SizeSlider final : public Slider {
public:
    static void Describe(TypeBuilder<SizeSlider>& type);

    void OnEnable() override;
    void OnDisable() override;

protected:
    void Show(float share) override;

private:
    Rect& Bar();
    void ShowAgain() { Show(Slider::Value()); }

    Ref<Rect> image;
    bool invertSlider = false, useSafeWidth = true;
    float safeWidthPart = 0.1f;  // minimum width, to keep the image's rounded ends intact
    float width = 0;
};

/// Resizes a sprite in the world.
class SpriteSlider final : public Slider {
public:
    static void Describe(TypeBuilder<SpriteSlider>& type);

protected:
    void Show(float share) override;

private:
    Ref<SpriteView> targetSprite;
    Vec2 minSize, maxSize;
};

}  // namespace Tolvar::SDK
