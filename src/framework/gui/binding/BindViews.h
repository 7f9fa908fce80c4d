#pragma once

#include "engine/canvas/Image.h"
#include "engine/canvas/TextureImage.h"
#include "engine/canvas/widgets/Button.h"
#include "engine/drawing/SpriteView.h"
#include "gui/binding/BindLabel.h"
#include "gui/lists/IBindableViewModel.h"
#include "gui/sliders/UIValueSlider.h"
#include "presentation/modes/ModeSwitcher.h"

namespace Tolvar::SDK {

class BindImage final : public BindLabel<Ref<Sprite>, Image> {
public:
    static void Describe(TypeBuilder<BindImage>& type) { type.Base<BindLabel>(); }

private:
    void Render() override { target->SetSprite(Value()); }
};

/// Shows a texture. The image is disabled while there is none.
class BindRawImage final : public BindLabel<Ref<Texture>, TextureImage> {
public:
    static void Describe(TypeBuilder<BindRawImage>& type) { type.Base<BindLabel>(); }

private:
    void Render() override;
};

class BindSpriteRenderer final : public BindLabel<Ref<Sprite>, SpriteView> {
public:
    static void Describe(TypeBuilder<BindSpriteRenderer>& type) { type.Base<BindLabel>(); }

private:
    void Render() override { target->SetSprite(Value()); }
};

/// Colours a graphic, and gives its outline and shadow the matching colour from FontColorSettings.
class BindColor final : public BindLabel<Color, Graphic> {
public:
    static void Describe(TypeBuilder<BindColor>& type);

    void ExtendedChangeColor(Color color);

private:
    void Render() override { ExtendedChangeColor(Value()); }

    bool recolorOutlines = true;
};

/// Activates a scene object or enables a component. Put it on another object than its target: once its own object is
/// inactive, it no longer listens.
class BindActiveStatus final : public BindLabel<bool, Object> {
public:
    static void Describe(TypeBuilder<BindActiveStatus>& type) { type.Base<BindLabel>(); }

private:
    void Render() override;
};

/// Makes a button run the bound action. The button is unusable while there is none.
class BindButton final : public BindLabel<Action<>, Button> {
public:
    static void Describe(TypeBuilder<BindButton>& type) { type.Base<BindLabel>(); }

    void OnDisable() override;

private:
    void Render() override;
    void RunAction();
};

/// Selects a mode by its index (numbers, flags and enumerations) or by its name (strings). An unknown mode is ignored.
class BindModeSwitcher final : public BindLabel<std::variant<int, std::string>, ModeSwitcher> {
public:
    static void Describe(TypeBuilder<BindModeSwitcher>& type) { type.Base<BindLabel>(); }

    /// Returns the index of the bound mode, or nothing if the target has no such mode.
    std::optional<int> GetMode();

private:
    void RenderValues(bool isModified) override;
};

/// Shows a value and its maximum on a bar. Without a path for `max`, the bar is full and shows only the value.
class BindSlider final : public BindLabelBase<UIValueSlider> {
public:
    static void Describe(TypeBuilder<BindSlider>& type);

private:
    std::vector<IBoundValue*> GetDefinedValues() override;
    void RenderValues(bool isModified) override;

    BoundValue<double> value, max;
    bool instant = true;
};

/// Shows a value on a bar with a fixed maximum.
class BindValueSlider final : public BindLabel<float, UIValueSlider> {
public:
    static void Describe(TypeBuilder<BindValueSlider>& type);

private:
    void Render() override;

    float valueMultiplier = 1, maxValue = 1;
    bool instant = true;
};

/// Passes the value to another view model, such as an item card, as its data context.
class BindViewModel final : public BindLabel<Engine::Value, IBindableViewModel> {
public:
    static void Describe(TypeBuilder<BindViewModel>& type) { type.Base<BindLabel>(); }

private:
    void Render() override { target->SetDataContext(Value()); }
};

}  // namespace Tolvar::SDK
