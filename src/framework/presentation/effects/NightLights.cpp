/*
 * Broadcasts one darkness value, from which each light works out its own brightness.
 */
#include "presentation/effects/NightLights.h"

#include <cmath>

#include "engine/drawing/SpriteView.h"
#include "engine/scene/SceneObject.h"

namespace Tolvar::SDK {

constinit StaticEvent<float> Darkness::OnChanged;

void Darkness::Describe(TypeBuilder<Darkness>& type) { type.Base<Component>().Field("share", &Darkness::share); }

void Darkness::Set(float darkness) {
    // The new value is stored before the event is raised, so Current already agrees with it in the
    // handlers.
    if (std::exchange(current, darkness) != darkness) OnChanged.Raise(darkness);
}

void NightLight::OnEnable() {
    light = Find<SpriteView>();
    Darkness::OnChanged.Add<&NightLight::Follow>(this);
    // The event comes only on a change, so a light enabled in a steady night must read the present
    // value itself.
    Follow(Darkness::Current());
}

void NightLight::OnDisable() { Darkness::OnChanged.Remove<&NightLight::Follow>(this); }

void NightLight::Follow(float darkness) {
    constexpr float First = 0.3f, Last = 0.8f, Fade = 0.15f;
    if (!light) return;
    // Each light has a moment of its own, which comes from its place.
    const Vec3 place = GetObject().Position();
    const float moment = std::abs(std::sin(place.x * 12.9f + place.z * 78.2f));
    // A moment of 0.5 starts the light at darkness 0.55, and at 0.625 it is half faded in. From
    // 0.95 on, every light is full.
    const float share = Clamp01((darkness - Lerp(First, Last, moment)) / Fade);
    light->SetEnabled(share > 0);
    light->SetColor(light->GetColor().WithAlpha(share));
}

}  // namespace Tolvar::SDK
