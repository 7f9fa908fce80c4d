#include "network/Types.h"

#include "core/Types.h"
#include "engine/frame/Hooks.h"
#include "engine/types/Type.h"
#include "network/server/DeepLinkController.h"
#include "network/server/NetworkConfig.h"
#include "network/server/NetworkController.h"

namespace Tolvar::SDK {

void RegisterNetworkTypes() {
    RegisterCoreTypes();
    Type::Register<Network::BackDoor>();
    Type::Register<Network::DeepLinkController>();
    Type::Register<Network::NetworkConfig>();

    Hooks::AfterFirstScene(Network::NetworkController::Init);
    Hooks::Reset(Network::NetworkController::Reset);
}

}  // namespace Tolvar::SDK
