/*
 * Turns pointer events into a pressed state, a tint and sprite override on an image, and a squeeze
 * of the object's scale. The handlers set the flags, ShowLook brings the image in line with them,
 * and the GiveWay routine watches `pressed` from frame to frame to know when to spring back. Image
 * look and scale are borrowed: the normal value is saved before an override and put back
 * afterwards.
 */
#include "engine/canvas/widgets/Button.h"

#include <algorithm>

#include "engine/time/Time.h"

namespace Engine {

void Button::Describe(TypeBuilder<Button>& type) {
    type.Name("Button")
        .Base<Component>()
        .Field("usable", &Button::usable)
        .Field("click", &Button::click)
        .Field("image", &Button::image)
        .Field("pressed", &Button::pressedLook)
        .Field("unusable", &Button::unusableLook)
        .Field("pressedScale", &Button::pressedScale)
        .Operation("Click", &Button::Click);
}

void Button::Click() {
    click.Raise();
    OnClick.Raise();
}

void Button::SetUsable(bool isUsable) {
    usable = isUsable;
    ShowLook();
}

void Button::OnPointerDown(PointerEvent&) {
    if (!usable) return;
    pressed = true;
    ShowLook();
    Restart(givingWay, GiveWay());
}

void Button::OnPointerUp(PointerEvent&) {
    pressed = false;
    ShowLook();
}

void Button::OnPointerClick(PointerEvent&) {
    if (usable) Click();
}

void Button::OnDisable() {
    pressed = false;
    ShowLook();
    Squeeze(1);
}

// How it looks --------------------------------------------------------------------------------------------------------

void Button::ShowLook() {
    const Look* look = !usable ? &unusableLook : pressed ? &pressedLook : nullptr;
    Image* picture = image ? image.Get() : GetObject().Find<Image>().Get();
    // Without an image shownLook stays as it is, so a later call can still apply the look.
    if (look == shownLook || picture == nullptr) return;
    // Restoring comes before saving, so a direct change from pressed to unusable doesn't store the
    // pressed tint as the normal one.
    if (shownLook != nullptr) {
        // Keep values that other code has set in the meantime.
        if (picture->GetColor() == ownLook.color * shownLook->color) picture->SetColor(ownLook.color);
        if (shownLook->sprite && picture->GetSprite() == shownLook->sprite) picture->SetSprite(ownLook.sprite);
    }
    shownLook = look;
    if (look == nullptr) return;
    ownLook = {picture->GetColor(), picture->GetSprite()};
    picture->SetColor(ownLook.color * look->color);
    if (look->sprite) picture->SetSprite(look->sprite);
}

Routine<> Button::GiveWay() {
    constexpr double In = 0.06, Out = 0.15;
    // A press during the release animation continues from the current scale instead of jumping.
    const float before = squeeze;
    // Make even the shortest tap visible.
    for (double time = Time::RealDelta(); pressed || time < In; time += Time::RealDelta()) {
        Squeeze(Lerp(before, pressedScale, static_cast<float>(std::min(time / In, 1.0))));
        co_await Frame();
    }
    for (double time = Time::RealDelta(); time < Out; time += Time::RealDelta()) {
        const float left = 1 - static_cast<float>(time / Out);
        // With a pressedScale of 0.9, `left` = 1 gives 0.9, 0.5 gives about 1.009 and 0 gives 1.
        Squeeze(Lerp(1, pressedScale, left * left * (2.7f * left - 1.7f)));  // overshoots, then settles
        co_await Frame();
    }
    Squeeze(1);
}

void Button::Squeeze(float newSqueeze) {
    if (squeeze == newSqueeze) return;
    SceneObject& object = GetObject();
    // Other code may scale it at the same time.
    if (squeeze == 1 || object.LocalScale() != shownScale) ownScale = object.LocalScale();
    squeeze = newSqueeze;
    shownScale = ownScale * Vec3{squeeze, squeeze, 1};
    object.SetLocalScale(shownScale);
}

}  // namespace Engine
