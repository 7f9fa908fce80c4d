/*
 * Keeps scene objects in step with one effect of the player. Both components subscribe to the same
 * three events through Observe and then work out their state afresh in Refresh. The events fire
 * for other effects too, so Refresh takes nothing from them and asks its own bonus instead.
 */
#include "player/effects/EffectObserver.h"

#include "engine/scene/SceneObject.h"
#include "player/effects/PlayerEffects.h"
#include "player/profile/Player.h"
#include "presentation/modes/ModeSwitcher.h"

namespace Tolvar::SDK {

namespace {

template<auto Refresh, class T>
void Observe(T* component) {
    PlayerEffects::OnEffectStart.Add<Refresh>(component);
    PlayerEffects::OnEffectFinish.Add<Refresh>(component);
    Player::OnLoaded.Add<Refresh>(component);
}

}  // namespace

void EffectObserver::Describe(TypeBuilder<EffectObserver>& type) {
    type.Name("Tolvar.SDK.EffectObserver")
        .Base<Component>()
        .Field("bonus", &EffectObserver::bonus)
        .Field("inverted", &EffectObserver::inverted);
}

void EffectObserver::OnCreate() {
    // Subscribes on creation, as Refresh may deactivate this very object and must still be called
    // to show it again.
    Observe<&EffectObserver::Refresh>(this);
    Refresh();
}

void EffectObserver::Refresh() {
    // The comparison flips the result when inverted is set. An inverted observer therefore shows
    // its object during a visit and when no bonus is assigned.
    GetObject().SetActive((Player::IsAtHome() && bonus && bonus->IsActive()) != inverted);
}

void EffectSwitcher::Describe(TypeBuilder<EffectSwitcher>& type) {
    type.Name("Tolvar.SDK.EffectSwitcher")
        .Base<Component>()
        .Field("bonus", &EffectSwitcher::bonus)
        .Field("swither", &EffectSwitcher::swither);
}

void EffectSwitcher::OnCreate() { Observe<&EffectSwitcher::Refresh>(this); }

void EffectSwitcher::Refresh() {
    swither->SetMode(Player::IsAtHome() && bonus && bonus->IsActive() ? 1 : 0);
    swither->Refresh();
}

}  // namespace Tolvar::SDK
