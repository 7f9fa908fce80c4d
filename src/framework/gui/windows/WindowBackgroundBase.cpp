/*
 * Translates a window's settings into background mode flags and applies such flags to the optional
 * panels. GetMode chooses the flags, ShowPanels shows or hides each panel by its own flag, and
 * PutBelow moves the background object to just before its target. The shared instance is also
 * defined here.
 */
#include "gui/windows/WindowBackgroundBase.h"

#include "core/enums/ExEnum.h"
#include "engine/input/PressGuard.h"

namespace Tolvar::SDK {

constinit Ref<WindowBackgroundBase> WindowBackgroundBase::instance;

std::optional<WindowBackgroundBase::Mode> WindowBackgroundBase::GetMode(const WindowBase& window) {
    const bool isClickable = !window.Has(WindowSettings::HideDarkBack);
    const bool hasVignette = window.Has(WindowSettings::UseVignetteBack);
    const bool hasStripes = window.Has(WindowSettings::StripesShadow);
    // Popup (7) contains HideDarkBack (4), so a popup with neither vignette nor stripes ends here.
    if (!isClickable && !hasVignette && !hasStripes) return std::nullopt;
    Mode mode = Mode::Transparent;
    if (isClickable) mode = mode | Mode::Clickable;
    // With no settings the result is Clickable and Solid, 4 | 1 = 5; adding UseTransparentBack
    // leaves 4.
    if (isClickable && !hasVignette && !window.Has(WindowSettings::UseTransparentBack)) mode = mode | Mode::Solid;
    if (hasVignette) mode = mode | Mode::Vignette;
    if (hasStripes) mode = mode | Mode::StripesShadow;
    return mode;
}

void WindowBackgroundPanels::ShowPanels(WindowBackgroundBase::Mode mode) const {
    using enum WindowBackgroundBase::Mode;
    if (solidBackground) solidBackground->SetVisible(ExEnum::HasAllFlags(mode, Solid), speed);
    if (vignetteBackground) vignetteBackground->SetVisible(ExEnum::HasAllFlags(mode, Vignette), speed);
    if (stripesBackground) stripesBackground->SetVisible(ExEnum::HasAllFlags(mode, StripesShadow), speed);
    if (clickArea) clickArea->SetEnabled(ExEnum::HasAllFlags(mode, Clickable));
}

void WindowBackgroundPanels::PutBelow(SceneObject& object, const SceneObject& target, SceneObject::Keep keep) {
    if (object.Parent() != target.Parent()) object.SetParent(target.Parent(), keep);
    const int place = target.SiblingIndex();
    // Taking the object out from before the target moves the target down by one. From 1 with the
    // target at 4, the object goes to 3; from 6 it goes to 4 and pushes the target to 5.
    object.SetSiblingIndex(object.SiblingIndex() < place ? place - 1 : place);
    PressGuard::NoteAppearance(object);
}

}  // namespace Tolvar::SDK
