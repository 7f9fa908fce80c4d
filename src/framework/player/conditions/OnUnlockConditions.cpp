/*
 * Keeps an object switched off until its unlock condition holds, then switches it on and raises
 * the configured action. Deactivate runs before a profile load and Init after it, and Init either
 * activates at once or waits for the condition's event. Activate and Deactivate both end that
 * waiting first, so calling either from outside also cancels it.
 */
#include "player/conditions/OnUnlockConditions.h"

#include "player/profile/Player.h"

namespace Tolvar::SDK {

void OnUnlockConditions::Describe(TypeBuilder<OnUnlockConditions>& type) {
    type.Name("Tolvar.SDK.OnUnlockConditions")
        .Base<Component>()
        .Field("condition", &OnUnlockConditions::condition)
        .Field("activate", &OnUnlockConditions::activate)
        .Field("action", &OnUnlockConditions::action)
        .Operation("Activate", &OnUnlockConditions::Activate)
        .Operation("Deactivate", &OnUnlockConditions::Deactivate);
}

void OnUnlockConditions::OnCreate() {
    Player::OnBeforeLoad.Add<&OnUnlockConditions::Deactivate>(this);
    Player::OnAfterLoaded.Add<&OnUnlockConditions::Init>(this);
    const Ref<Player>& player = Player::Active();
    if (!player || player->LoadingPhase() <= Player::LoadPhase::NotLoaded) return;
    // When created during or after a load, the component has missed events, so it repeats their
    // handlers here: Deactivate for a load that has begun, and Init too once the phase is past
    // Load.
    Deactivate();
    if (player->LoadingPhase() > Player::LoadPhase::Load) Init(*player);
}

void OnUnlockConditions::Init(Player& player) {
    if (!condition) return Activate();
    condition->Init(&player);
    if (condition->IsUnlocked()) return Activate();
    // Removing first prevents a double subscription when Init runs again.
    condition->OnUnlocked().Remove<&OnUnlockConditions::TryActivate>(this);
    condition->OnUnlocked().Add<&OnUnlockConditions::TryActivate>(this);
    SetActive(false);
}

void OnUnlockConditions::DeInit() {
    if (!condition) return;
    condition->OnUnlocked().Remove<&OnUnlockConditions::TryActivate>(this);
    condition->Unsubscribe();
}

void OnUnlockConditions::TryActivate() {
    if (condition->IsUnlocked()) Activate();
}

void OnUnlockConditions::Activate() {
    DeInit();
    SetActive(true);
}

void OnUnlockConditions::Deactivate() {
    DeInit();
    SetActive(false);
}

void OnUnlockConditions::SetActive(bool isActive) {
    // With `activate` off the object's state is left alone and only the action is raised. The
    // action is raised on every activation, even a repeated one.
    if (activate) GetObject().SetActive(isActive);
    if (isActive) action.Raise();
}

}  // namespace Tolvar::SDK
