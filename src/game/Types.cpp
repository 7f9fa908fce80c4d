/*
 * Fills the type list before the first scene loads: the libraries first, then the layers, then
 * this folder's own classes, and last the hooks. Run's constructor calls it after claiming the
 * store, but before it sets the content folders, seeds the shared random numbers or hands the
 * store to PlayerPrefs. Code added here therefore can't count on assets, saved values or the run's
 * seed. It also runs when the store is already in use, because Run refuses only later.
 */
#include "game/Types.h"

#include "collections/Types.h"
#include "engine/frame/Hooks.h"
#include "engine/scene/Layers.h"
#include "engine/types/Type.h"
#include "exploring/Types.h"
#include "game/boot/InstantViewObjectsLoading.h"
#include "game/boot/PreloadCharactersController.h"
#include "game/boot/Preloader.h"
#include "game/levelup/UILevelUpInterface.h"
#include "game/levelup/UILevelUpVideoButton.h"
#include "game/migrations/SaveConverters.h"
#include "game/migrations/TownReactors.h"
#include "game/migrations/VCForceUpdate.h"
#include "game/migrations/VCRoads.h"
#include "game/migrations/VCTrainRewards.h"
#include "game/prompts/ProfileAlerts.h"
#include "game/prompts/QuitWindow.h"
#include "game/prompts/UIReturnRewardWindow.h"
#include "game/prompts/UIVoteInterface.h"
#include "game/scenery/Shoreline.h"
#include "game/scenery/Stroller.h"
#include "game/settings/UILanguageSelect.h"
#include "game/settings/UISettingsInterface.h"
#include "game/travel/EntitySceneTeleport.h"
#include "game/travel/PlaceName.h"
#include "game/travel/SceneDependantObject.h"
#include "game/travel/SceneDownload.h"
#include "game/travel/UILoadingScreen.h"
#include "game/travel/UISceneTransferButton.h"
#include "game/travel/UIWorldMap.h"
#include "game/travel/UIWorldMapLocation.h"
#include "game/travel/UIWorldMapTrack.h"
#include "interior/Types.h"
#include "itemgui/Types.h"
#include "network/Types.h"
#include "offers/Types.h"
#include "progression/Types.h"
#include "services/Types.h"
#include "town/Types.h"
#include "tutorial/Types.h"

namespace Game {

void RegisterGameTypes() {
    // Scenes and data files can name a class only once it is registered, so a new library needs
    // its call here and not at its first use.
    Tolvar::SDK::RegisterProgressionTypes();
    Tolvar::SDK::RegisterItemGuiTypes();
    Tolvar::SDK::RegisterNetworkTypes();
    Tolvar::SDK::RegisterTownTypes();
    Tolvar::SDK::RegisterExploringTypes();
    Tolvar::SDK::RegisterCollectionsTypes();
    Tolvar::SDK::RegisterOffersTypes();
    Tolvar::SDK::RegisterInteriorTypes();
    Tolvar::SDK::RegisterTutorialTypes();
    Tolvar::SDK::RegisterServicesTypes();
    // Content refers to layers by these names, so a changed spelling here has to be matched in the
    // data.
    Engine::Layers::SetNames({"Default", "UI", "Clickable", "Area", "Clicker"});
    // The name that content uses comes from the class's Describe, not from C++:
    // UILevelUpInterface, for instance, goes by Hollowmere.UI.LevelUp.UILevelUpInterface. Renaming
    // a class in C++ leaves the data valid as long as that string stays. Some classes, such as
    // FPSSetButton, have no header of their own name and come in with one of the headers above.
    Engine::Type::Register<Tolvar::SDK::FPSSetButton>();
    Engine::Type::Register<Tolvar::SDK::InstantViewObjectsLoading>();
    Engine::Type::Register<Tolvar::SDK::LanguageToggleButton>();
    Engine::Type::Register<Tolvar::SDK::LegacyMorpher>();
    Engine::Type::Register<Tolvar::SDK::PreloadCharactersController>();
    Engine::Type::Register<Tolvar::SDK::Preloader>();
    Engine::Type::Register<Tolvar::SDK::QuitWindow>();
    Engine::Type::Register<SceneDownload>();
    Engine::Type::Register<Shoreline>();
    Engine::Type::Register<Stroller>();
    Engine::Type::Register<Tolvar::SDK::UILanguageSelect>();
    Engine::Type::Register<Tolvar::SDK::UILanguageSelectButton>();
    Engine::Type::Register<PlaceName>();
    Engine::Type::Register<Tolvar::SDK::EntitySceneTeleport>();
    Engine::Type::Register<Tolvar::SDK::SceneDependantObject>();
    Engine::Type::Register<Tolvar::SDK::UIWorldMap>();
    Engine::Type::Register<Tolvar::SDK::UIWorldMapAwaiter>();
    Engine::Type::Register<Tolvar::SDK::UIWorldMapLocation>();
    Engine::Type::Register<Tolvar::SDK::UIWorldMapMark>();
    Engine::Type::Register<Tolvar::SDK::UIWorldMapTrack>();
    Engine::Type::Register<Tolvar::SDK::UILevelUpInterface>();
    Engine::Type::Register<Tolvar::SDK::UILevelUpVideoButton>();
    Engine::Type::Register<Tolvar::SDK::UILoadingScreen>();
    Engine::Type::Register<Tolvar::SDK::UIReturnRewardWindow>();
    Engine::Type::Register<Tolvar::SDK::UISceneTransferButton>();
    Engine::Type::Register<Tolvar::SDK::UISettingsInterface>();
    Engine::Type::Register<Tolvar::SDK::UISystemInfo>();
    Engine::Type::Register<Tolvar::SDK::UIVoteInterface>();
    Engine::Type::Register<Tolvar::SDK::VCCompleteStateFix>();
    Engine::Type::Register<Tolvar::SDK::VCRoads>();
    Engine::Type::Register<Tolvar::SDK::VCConvertID>();
    Engine::Type::Register<Tolvar::SDK::VCForceUpdate>();
    Engine::Type::Register<Tolvar::SDK::VCGarbage>();
    Engine::Type::Register<Tolvar::SDK::VCMineUpdate>();
    Engine::Type::Register<Tolvar::SDK::VCRewardForUpdate>();
    Engine::Type::Register<Tolvar::SDK::VCStorageFixBylevelUp>();
    Engine::Type::Register<Tolvar::SDK::VCTrainRewards>();
    Engine::Type::Register<Tolvar::SDK::VCValidateAreas>();
    Engine::Type::Register<Tolvar::SDK::WebGLGateway>();

    // Only the function is handed over here. Run triggers it later through
    // Hooks::RunBeforeFirstScene, when the preferences are in use, the server is chosen and the
    // catalogue is open, but before it loads a scene.
    Engine::Hooks::BeforeFirstScene(Tolvar::SDK::ProfileAlerts::SubscribeEvents);
    Engine::Hooks::BeforeFirstScene(Tolvar::SDK::StartOldProfilesAtHome);
    Engine::Hooks::Reset(Tolvar::SDK::ProfileAlerts::Reset);
}

}  // namespace Game
