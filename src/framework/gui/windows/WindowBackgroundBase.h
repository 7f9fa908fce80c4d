#pragma once

#include "engine/canvas/Graphic.h"
#include "engine/types/Enumeration.h"
#include "gui/controls/ShowHidePanel.h"
#include "gui/windows/WindowBase.h"

namespace Tolvar::SDK {

/// Base of the backgrounds behind open windows, which dim the screen and close the top window when clicked. A scene
/// contains one subclass.
class WindowBackgroundBase : public Component {
public:
    /// Bit flags.
    enum class Mode {
        Transparent = 0,
        Solid = 1,
        Vignette = 2,
        Clickable = 4,
        SolidClickable = 5,
        VignetteClickable = 6,
        StripesShadow = 32
    };

    static const Ref<WindowBackgroundBase>& Instance() { return instance; }

    /// If `window` is null, the background keeps its position.
    static void Show(const Ref<WindowBase>& window, Mode mode) {
        if (instance) instance->DoShow(window, mode);
    }
    static void Hide(const Ref<WindowBase>& window) {
        if (instance) instance->DoHide(window);
    }
    /// Returns the background mode that `window` needs, or nothing if it needs no background.
    static std::optional<Mode> GetMode(const WindowBase& window);

    void OnEnable() override { instance = this; }

protected:
    virtual void DoShow(const Ref<WindowBase>& window, Mode mode) = 0;
    virtual void DoHide(const Ref<WindowBase>& window) = 0;

private:
    static constinit Ref<WindowBackgroundBase> instance;
};

constexpr WindowBackgroundBase::Mode operator|(WindowBackgroundBase::Mode a, WindowBackgroundBase::Mode b) {
    return static_cast<WindowBackgroundBase::Mode>(static_cast<int>(a) | static_cast<int>(b));
}

/// The panels that make up a window background. Each is optional.
class WindowBackgroundPanels {
protected:
    template<class T>
    static void DescribeFields(TypeBuilder<T>& type) {
        type.Field("solidBackground", &WindowBackgroundPanels::solidBackground)
            .Field("vignetteBackground", &WindowBackgroundPanels::vignetteBackground)
            .Field("stripesBackground", &WindowBackgroundPanels::stripesBackground)
            .Field("clickArea", &WindowBackgroundPanels::clickArea)
            .Field("speed", &WindowBackgroundPanels::speed);
    }

    void ShowPanels(WindowBackgroundBase::Mode mode) const;
    /// Moves `object` in the hierarchy so that it is drawn just before `target`.
    static void PutBelow(SceneObject& object, const SceneObject& target, SceneObject::Keep keep);

    Ref<ShowHidePanel> solidBackground, vignetteBackground, stripesBackground;
    Ref<Graphic> clickArea;
    float speed = 3;
};

}  // namespace Tolvar::SDK
