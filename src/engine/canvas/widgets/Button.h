#pragma once

#include "engine/canvas/Image.h"
#include "engine/input/PointerEvent.h"
#include "engine/types/DesignerEvent.h"

namespace Engine {

/// Does something when it is tapped. It gives way under the finger, and may look different while it is pressed and
/// while it can't be.
class Button : public Component, public IPointerPress, public IPointerClick {
public:
    /// What an image shows for a while instead of its own sprite, and by what its colour is multiplied.
    struct Look {
        static void Describe(TypeBuilder<Look>& type) {
            type.Field("color", &Look::color).Field("sprite", &Look::sprite);
        }

        Color color = {};
        Ref<Sprite> sprite = {};
    };

    static void Describe(TypeBuilder<Button>& type);

    /// Raised after what designers have wired up, which `Clear` leaves alone.
    Event<> OnClick;
    /// As a tap does it.
    void Click();

    /// One that can't be used still covers what is behind it.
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
    Ref<Image> image;  // none: the one beside it
    Look pressedLook, unusableLook{.color = {1, 1, 1, 0.5f}};
    float pressedScale = 0.9f;

    bool pressed = false;
    const Look* shownLook = nullptr;
    Look ownLook;  // the image's, while another one shows
    RoutineRef<> givingWay;
    float squeeze = 1;
    Vec3 ownScale, shownScale;  // the object's, and what the squeeze has made of it
};

}  // namespace Engine
