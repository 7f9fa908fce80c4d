#include "game/Types.h"

#include "collections/Types.h"
#include "engine/scene/Layers.h"
#include "engine/types/Type.h"
#include "exploring/Types.h"
#include "game/boot/InstantViewObjectsLoading.h"
#include "game/boot/PreloadCharactersController.h"
#include "game/boot/Preloader.h"
#include "game/levelup/UILevelUpInterface.h"
#include "game/scenery/Shoreline.h"
#include "game/scenery/Stroller.h"
#include "game/settings/LanguageButton.h"
#include "game/travel/SceneDownload.h"
#include "game/travel/TravelButton.h"
#include "game/travel/UILoadingScreen.h"
#include "game/travel/UISceneTransferButton.h"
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
    Engine::Layers::SetNames({"Default", "UI", "Clickable", "Area", "Clicker"});
    Engine::Type::Register<Tolvar::SDK::InstantViewObjectsLoading>();
    Engine::Type::Register<LanguageButton>();
    Engine::Type::Register<Tolvar::SDK::PreloadCharactersController>();
    Engine::Type::Register<Tolvar::SDK::Preloader>();
    Engine::Type::Register<SceneDownload>();
    Engine::Type::Register<Shoreline>();
    Engine::Type::Register<Stroller>();
    Engine::Type::Register<TravelButton>();
    Engine::Type::Register<Tolvar::SDK::UILevelUpInterface>();
    Engine::Type::Register<Tolvar::SDK::UILoadingScreen>();
    Engine::Type::Register<Tolvar::SDK::UISceneTransferButton>();
}

}  // namespace Game
