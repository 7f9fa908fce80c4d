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

/// Moves the right anchor of a rectangle, by default of its own.
class AnchorSlider final : public Slider {
public:
    static void Describe(TypeBuilder<AnchorSlider>& type);

protected:
    void Show(float share) override;

private:
    Ref<Rect> image;
};

/// Fills a picture, between two amounts.
class FillSlider final : public Slider {
public:
    static void Describe(TypeBuilder<FillSlider>& type);

protected:
    void Show(float share) override;

private:
    Ref<Image> fillImage;
    Vec2 fillBorders{0, 1};
};

/// Divides the room of a row between a full part and an empty one.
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

/// Makes a rectangle wider, by default its own. What it is in the scene is its full width; one that is stretched
/// follows its parent.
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
    float safeWidthPart = 0.1f;  // a stub stays, for the round ends of the picture
    float width = 0;
};

/// Makes a sprite in the world larger.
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
