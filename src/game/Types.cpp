#include "game/Types.h"

#include "engine/types/Type.h"
#include "game/boot/InstantViewObjectsLoading.h"
#include "game/boot/Preloader.h"
#include "game/levelup/UILevelUpInterface.h"
#include "game/meadow/Ground.h"
#include "game/meadow/LanguageButton.h"
#include "game/meadow/Movable.h"
#include "game/meadow/Plot.h"
#include "game/meadow/PuffButton.h"
#include "game/meadow/Stroller.h"
#include "game/meadow/Woods.h"
#include "game/samples/DialogDesk.h"
#include "game/samples/Farmyard.h"
#include "game/samples/ItemShelf.h"
#include "game/samples/OrderBoard.h"
#include "game/storage/UICustomStorage.h"
#include "game/storage/UISaleItem.h"
#include "game/travel/TravelButton.h"
#include "game/travel/UILoadingScreen.h"
#include "game/travel/UISceneTransferButton.h"
#include "itemgui/Types.h"

namespace Game {

void RegisterGameTypes() {
    Tolvar::SDK::RegisterItemGuiTypes();
    Engine::Type::Register<DialogDesk>();
    Engine::Type::Register<Farmyard>();
    Engine::Type::Register<Ground>();
    Engine::Type::Register<Tolvar::SDK::InstantViewObjectsLoading>();
    Engine::Type::Register<ItemShelf>();
    Engine::Type::Register<LanguageButton>();
    Engine::Type::Register<Movable>();
    Engine::Type::Register<OrderBoard>();
    Engine::Type::Register<OrderRow>();
    Engine::Type::Register<Plot>();
    Engine::Type::Register<Tolvar::SDK::Preloader>();
    Engine::Type::Register<PuffButton>();
    Engine::Type::Register<Stroller>();
    Engine::Type::Register<TravelButton>();
    Engine::Type::Register<Tolvar::SDK::UICustomStorage>();
    Engine::Type::Register<Tolvar::SDK::UILevelUpInterface>();
    Engine::Type::Register<Tolvar::SDK::UILoadingScreen>();
    Engine::Type::Register<Tolvar::SDK::UISaleItem>();
    Engine::Type::Register<Tolvar::SDK::UISceneTransferButton>();
    Engine::Type::Register<Woods>();
}

}  // namespace Game
