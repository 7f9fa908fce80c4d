/*
 * Fades an image by letting a tweener drive its alpha through ShowAlpha. Showing enables the image
 * before the fade, while hiding disables it only in Vanish, when the fade has finished. OnCreate
 * has to run first, because it finds both components and records the alpha to return to.
 */
#include "gui/controls/ShowHidePanel.h"

#include "engine/canvas/Image.h"
#include "presentation/tweeners/FloatLinearTweener.h"

namespace Tolvar::SDK {

void ShowHidePanel::Describe(TypeBuilder<ShowHidePanel>& type) {
    type.Name("ShowHidePanel")
        .Base<Component>()
        .Companion<Image>()
        .Companion<FloatLinearTweener>()
        .Field("Image", &ShowHidePanel::image)
        .Field("Alpha", &ShowHidePanel::alpha);
}

void ShowHidePanel::OnCreate() {
    if (!image) image = Find<Image>();
    if (!alpha) alpha = Find<FloatLinearTweener>();
    // Read before ShowAlpha(0) below can overwrite it.
    visibleAlpha = image->GetColor().a;
    if (!image->IsEnabled()) ShowAlpha(0);
}

void ShowHidePanel::SetVisible(bool visible, float speed) {
    if (visible) {
        DoShow(speed);
    } else {
        DoHide(speed);
    }
}

void ShowHidePanel::DoShow(float speed) {
    image->SetEnabled(true);
    Fade(visibleAlpha, speed, {});
}

void ShowHidePanel::DoHide(float speed) { Fade(0, speed, Bind<&ShowHidePanel::Vanish>(this)); }

// The second case is a fade to 0 whose tweener has stopped.
bool ShowHidePanel::IsHidden() const { return !image->IsEnabled() || (alpha->to == 0 && !alpha->IsActiveAndEnabled()); }

void ShowHidePanel::Fade(float target, float speed, const Action<bool>& finished) {
    // Starting from the current alpha lets a reversed fade continue without a jump.
    const float now = image->GetColor().a;
    alpha->Set(now, now, target, speed, speed, Bind<&ShowHidePanel::ShowAlpha>(this), finished);
    alpha->PlayForward();
}

void ShowHidePanel::ShowAlpha(float newAlpha) { image->SetColor(image->GetColor().WithAlpha(newAlpha)); }

void ShowHidePanel::Vanish() {
    image->SetEnabled(false);
    OnHidden.Raise();
}

}  // namespace Tolvar::SDK
