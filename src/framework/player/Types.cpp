#include "player/Types.h"

#include "engine/frame/Hooks.h"
#include "engine/types/Type.h"
#include "player/conditions/ConditionPlayer.h"
#include "player/conditions/OnUnlockConditions.h"
#include "player/conditions/PlayerEvents.h"
#include "player/conditions/PlayerLevelUpActionTrigger.h"
#include "player/conditions/UnlockConditionPlayer.h"
#include "player/effects/EffectData.h"
#include "player/effects/EffectObserver.h"
#include "player/effects/PlayerEffects.h"
#include "player/profile/Player.h"
#include "player/profile/PlayerData.h"
#include "player/profile/PlayerProfileLocal.h"
#include "player/profile/SaveVault.h"
#include "player/scenes/PlayerSceneManager.h"
#include "presentation/Types.h"

namespace Tolvar::SDK {

void RegisterPlayerTypes() {
    RegisterPresentationTypes();
    Type::Register<ConditionLevel>();
    Type::Register<ConditionSession>();
    Type::Register<EffectData>();
    Type::Register<EffectDatabase>();
    Type::Register<EffectObserver>();
    Type::Register<EffectSwitcher>();
    Type::Register<OnUnlockConditions>();
    Type::Register<Player>();
    Type::Register<PlayerData>();
    Type::Register<PlayerEffects>();
    Type::Register<PlayerLevelUpActionTrigger>();
    Type::Register<PlayerProfileLocal>();
    Type::Register<PlayerSceneManager>();
    Type::Register<SaveVault>();
    Type::Register<UiPlayerLevelUpActionTriggerDrawer>();
    Type::Register<UnlockConditionList>();

    Hooks::BeforeFirstScene(Player::ResetQuitFlag);
    Hooks::AfterFirstScene(PlayerEvents::SubscribeEvents);
    Hooks::Reset(PlayerData::Reset);
}

}  // namespace Tolvar::SDK
