#include "network/Types.h"

#include "core/Types.h"
#include "engine/frame/Hooks.h"
#include "engine/types/Type.h"
#include "network/promotion/BannerButtons.h"
#include "network/promotion/BannerReward.h"
#include "network/promotion/BannerRouter.h"
#include "network/promotion/BannerWindows.h"
#include "network/server/DeepLinkController.h"
#include "network/server/NetworkConfig.h"
#include "network/server/NetworkController.h"

namespace Tolvar::SDK {

namespace {

void RegisterPromotionTypes() {
    Type::Register<BannerButton>();
    Type::Register<BannerRotatingButton>();
    Type::Register<BannerRouter>();
    Type::Register<BannerRouterButton>();
    Type::Register<InviteWindow>();
    Type::Register<UISuperFriendly>();

    Hooks::AfterFirstScene(BannerEvents::SubscribeEvents);
    Hooks::Reset(BannerRouter::Reset);
}

}  // namespace

void RegisterNetworkTypes() {
    RegisterCoreTypes();
    Type::Register<Network::BackDoor>();
    Type::Register<Network::DeepLinkController>();
    Type::Register<Network::NetworkConfig>();

    Hooks::AfterFirstScene(Network::NetworkController::Init);
    Hooks::Reset(Network::NetworkController::Reset);
    RegisterPromotionTypes();
}

}  // namespace Tolvar::SDK
