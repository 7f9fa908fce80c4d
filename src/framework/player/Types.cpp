/*
 * Makes the player module known to the engine. A single function registers the module's types,
 * after those of the presentation module, and then hands static functions to the engine's hooks
 * for the time before the first scene, after it, and for a reset. Nothing subscribes or resets
 * during the call itself, as the functions are only passed on.
 */
#include "player/Types.h"

#include "engine/frame/Hooks.h"
#include "engine/types/Type.h"
#include "player/conditions/ConditionPlayer.h"
#include "player/conditions/OnUnlockConditions.h"
#include "player/conditions/PlayerEvents.h"
#include "player/conditions/PlayerLevelUpActionTrigger.h"
#include "player/conditions/UnlockConditionPlayer.h"
#include "player/content/DeliverableDownloader.h"
#include "player/content/DeliverableKeyResolver.h"
#include "player/content/DeliverablePreDownloader.h"
#include "player/content/DependencyResolver.h"
#include "player/content/DownloadRequestWindow.h"
#include "player/content/PlayerDependencies.h"
#include "player/content/TextureSwapper.h"
#include "player/effects/EffectData.h"
#include "player/effects/EffectObserver.h"
#include "player/effects/PlayerEffects.h"
#include "player/profile/Player.h"
#include "player/profile/PlayerData.h"
#include "player/profile/PlayerProfileLocal.h"
#include "player/profile/SaveVault.h"
#include "player/scenes/PlayerSceneManager.h"
#include "player/scenes/SceneAtlasLoader.h"
#include "player/scenes/SceneConnections.h"
#include "presentation/Types.h"

namespace Tolvar::SDK {

void RegisterPlayerTypes() {
    // The presentation types come first, so they are already registered when the player types
    // follow.
    RegisterPresentationTypes();
    // The list is alphabetical, with a nested type such as PlayerDependencies::DependencyData just
    // before its owner. A new type needs its header above and a line here.
    Type::Register<ConditionLevel>();
    Type::Register<ConditionSession>();
    Type::Register<DefaultDependenciesProvider>();
    Type::Register<DeliverableKeyResolver>();
    Type::Register<DeliverablePreDownloader::Content>();
    Type::Register<DeliverablePreDownloader>();
    Type::Register<DependencyResolver>();
    Type::Register<DownloadRequestWindow>();
    Type::Register<EffectData>();
    Type::Register<EffectDatabase>();
    Type::Register<EffectObserver>();
    Type::Register<EffectSwitcher>();
    Type::Register<OnUnlockConditions>();
    Type::Register<Player>();
    Type::Register<PlayerData>();
    Type::Register<PlayerDependencies::DependencyData>();
    Type::Register<PlayerDependencies>();
    Type::Register<PlayerDependenciesProvider>();
    Type::Register<PlayerEffects>();
    Type::Register<PlayerLevelUpActionTrigger>();
    Type::Register<PlayerProfileLocal>();
    Type::Register<PlayerSceneManager>();
    Type::Register<SaveVault>();
    Type::Register<SceneAtlasLoader>();
    Type::Register<SceneAtlasLoaderAwaiter>();
    Type::Register<SceneConnectionData>();
    Type::Register<SceneConnectionSettings>();
    Type::Register<SceneKeyResolver>();
    Type::Register<TextureSwapper>();
    Type::Register<UiPlayerLevelUpActionTriggerDrawer>();
    Type::Register<UnlockConditionList>();

    // Hooks receive plain functions without an object, so whatever is passed here must be a static
    // member.
    Hooks::BeforeFirstScene(Player::ResetQuitFlag);
    Hooks::BeforeFirstScene(DeliverableKeyResolver::InitializeOnLoad);
    Hooks::BeforeFirstScene(PlayerDependencies::SubscribeEvents);
    Hooks::BeforeFirstScene(SceneAtlasLoader::SubscribeEvents);
    Hooks::AfterFirstScene(PlayerEvents::SubscribeEvents);
    // These functions belong to classes with static state, which no object's destructor would
    // clear. PlayerDependencies and SceneAtlasLoader appear both here and among the subscriptions
    // above, so a change to what one of them subscribes to may need a matching change in its reset
    // function.
    Hooks::Reset(DeliverableDownloader::ClearDownloadedLabels);
    Hooks::Reset(DependencyResolver::Reset);
    Hooks::Reset(DownloadRequestWindow::Reset);
    Hooks::Reset(PlayerData::Reset);
    Hooks::Reset(PlayerDependencies::Reset);
    Hooks::Reset(SceneAtlasLoader::CleanUp);
    Hooks::Reset(TextureSwapUtility::Reset);
}

}  // namespace Tolvar::SDK
