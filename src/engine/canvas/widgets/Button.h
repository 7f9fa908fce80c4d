#pragma once

#include "engine/canvas/Image.h"
#include "engine/input/PointerEvent.h"
#include "engine/types/DesignerEvent.h"

namespace Engine {

/// A tappable button. It shrinks while pressed and can have separate pressed and unusable looks.
class Button : public Component, public IPointerPress, public IPointerClick {
public:
    /// A sprite override and a tint for one state of the button.
    struct Look {
        static void Describe(TypeBuilder<Look>& type) {
            type.Field("color", &Look::color).Field("sprite", &Look::sprite);
        }

        Color color = {};
        Ref<Sprite> sprite = {};
    };

    static void Describe(TypeBuilder<Button>& type);

    /// Raised on a click, after the designer's click event. Clearing it doesn't affect that event.
    Event<> OnClick;
    /// Clicks the button as a tap would.
    void Click();

    /// An unusable button still blocks touches to whatever is behind it.
    bool IsUsable() const { return usable; }
    void SetUsable(bool isUsable);
    bool IsPressed() const { return pressed; }

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnPointerClick(PointerEvent& event) override;

    void OnEnable() override { ShowLook(); }
    void OnDisable() override;

private:
    void ShowLook();
    Routine<> GiveWay();
    void Squeeze(float newSqueeze);

    bool usable = true;
    DesignerEvent click;
    Ref<Image> image;  // defaults to the Image on the same object
    Look pressedLook, unusableLook{.color = {1, 1, 1, 0.5f}};
    float pressedScale = 0.9f;

    bool pressed = false;
    const Look* shownLook = nullptr;
    Look ownLook;  // the image's normal look, saved while it is overridden
    RoutineRef<> givingWay;
    float squeeze = 1;
    Vec3 ownScale, shownScale;  // the object's normal scale and its scale while pressed
};

}  // namespace Engine
