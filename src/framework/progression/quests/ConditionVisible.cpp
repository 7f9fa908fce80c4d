/*
 * Switches an object on or off according to an unlock condition, in step with the loading of the
 * player's profile. Before a load the object is hidden; afterwards Init either applies the
 * unlocked state at once or subscribes and shows the opposite state. Init, Activate and Deactivate
 * all begin with Deinit, so repeated loads don't pile up subscriptions.
 */
#include "progression/quests/ConditionVisible.h"

#include "core/runtime/Effects.h"
#include "engine/canvas/Rect.h"
#include "engine/pools/Pool.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

void ConditionVisible::Describe(TypeBuilder<ConditionVisible>& type) {
    type.Base<Component>()
        .Field("showIf", &ConditionVisible::showIf)
        .Field("Conditions", &ConditionVisible::Conditions)
        .Field("EffectOnEnable", &ConditionVisible::EffectOnEnable);
}

void ConditionVisible::OnCreate() {
    Player::OnBeforeLoad.Add<&ConditionVisible::Deactivate>(this);
    Player::OnAfterLoaded.Add<&ConditionVisible::Init>(this);
    // A component created during or after a load has missed the events above, so it catches up
    // from the current phase.
    const auto phase = Player::Active() ? Player::Active()->LoadingPhase() : Player::LoadPhase::NotLoaded;
    if (phase >= Player::LoadPhase::AfterLoad) {
        Init();
    } else if (phase >= Player::LoadPhase::BeforeLoad) {
        Deactivate();
    }
}

void ConditionVisible::Init() {
    Deinit();
    if (Conditions->Init(Ref<Tracked>(Player::Current()))) return Activate();
    Conditions->OnUnlocked().Add<&ConditionVisible::Activate>(this);
    GetObject().SetActive(!showIf);
}

void ConditionVisible::Activate() {
    // After the unlock the condition is no longer observed, until Init runs again.
    Deinit();
    GetObject().SetActive(showIf);
    if (!EffectOnEnable.empty()) PlayEffect();
}

void ConditionVisible::Deactivate() {
    Deinit();
    GetObject().SetActive(false);
}

void ConditionVisible::Deinit() {
    Conditions->OnUnlocked().Remove<&ConditionVisible::Activate>(this);
    Conditions->Unsubscribe();
}

void ConditionVisible::PlayEffect() const {
    constexpr double EffectSeconds = 2;
    const Ref<Rect> rect = Find<Rect>();
    if (!rect) return;
    const Vec2 centre = rect->Area().Center();
    // The centre of the rectangle is in local coordinates, while the effect needs a world
    // position.
    const Vec3 position = GetObject().ToWorld().Point({centre.x, centre.y, 0});
    if (const Ref<SceneObject> effect = Effects::PlayPuff(position, EffectOnEnable)) {
        Pool::Find("particles")->Return(*effect, EffectSeconds);
    }
}

}  // namespace Tolvar::SDK
