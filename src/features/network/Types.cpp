/*
 * Makes the network feature known to the engine: its classes go to the type registry, its start-up
 * and reset functions to the hooks. RegisterNetworkTypes is the entry point and calls one helper
 * each for promotion, profiles and social functions. The start-up and reset functions aren't
 * called here. They are only handed over and run when their hook does, Account's start-up before
 * the first scene and the others after it.
 */
#include "network/Types.h"

#include "engine/frame/Hooks.h"
#include "engine/types/Type.h"
#include "network/profiles/Account.h"
#include "network/profiles/AvatarsController.h"
#include "network/profiles/ProfileController.h"
#include "network/profiles/ProfileDispatcher.h"
#include "network/profiles/ProfileItems.h"
#include "network/profiles/SaveDataWrapper.h"
#include "network/profiles/UIAvatarShop.h"
#include "network/profiles/UIProfilePanel.h"
#include "network/profiles/UIProfiles.h"
#include "network/profiles/UnlockConditionGameProfile.h"
#include "network/promotion/BannerButtons.h"
#include "network/promotion/BannerReward.h"
#include "network/promotion/BannerRouter.h"
#include "network/promotion/BannerWindows.h"
#include "network/server/BundleDataServer.h"
#include "network/server/DeepLinkController.h"
#include "network/server/NetworkConfig.h"
#include "network/server/NetworkController.h"
#include "network/social/AchievementConditionFriend.h"
#include "network/social/NativeShareController.h"
#include "network/social/SignInService.h"
#include "network/social/SocialNetworks.h"
#include "network/social/UIFriendPanel.h"
#include "network/social/UIProfileCard.h"
#include "network/social/UISocialPanel.h"
#include "progression/Types.h"

namespace Tolvar::SDK {

namespace {

// These classes are found in Tolvar::SDK itself, so this function does without the using directive
// for Network that the next two need.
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

void RegisterProfileTypes() {
    using namespace Network;
    Type::Register<AvatarPrefab>();
    Type::Register<HotLoadController>();
    Type::Register<ProfileUIItem>();
    Type::Register<SaveUIItem>();
    Type::Register<UIAvatarShop>();
    Type::Register<UIHotLoad>();
    Type::Register<UIInfoItems>();
    Type::Register<UIProfilePanel>();
    Type::Register<UIProfiles>();
    Type::Register<UnlockConditionGameProfile>();
    Type::Register<UploadSaveFromClipboard>();

    Hooks::AfterFirstScene(ProfileDispatcher::Init);
    Hooks::AfterFirstScene(ProfileController::Init);
    // This one uses the earlier hook. Account's constructor subscribes to events such as
    // Player::OnAfterLoaded and makes its first connection from there, so it has to be listening
    // before the first town has loaded.
    Hooks::BeforeFirstScene(Account::Init);
    Hooks::AfterFirstScene(SaveDataWrapper::Init);
    Hooks::AfterFirstScene(AvatarsController::Init);
    Hooks::AfterFirstScene(Network::AdEvents::SubscribeEvents);
    // Resets are registered separately from start-up functions. ProfileController and AdEvents
    // have only a start-up hook here.
    Hooks::Reset(ProfileDispatcher::Reset);
    Hooks::Reset(Account::Reset);
    Hooks::Reset(SaveDataWrapper::Reset);
    Hooks::Reset(AvatarsController::Reset);
}

void RegisterSocialTypes() {
    using namespace Network;
    Type::Register<AchievementConditionFriend>();
    Type::Register<BundleDataGPGS>();
    Type::Register<DesktopShareSheet>();
    Type::Register<FriendUIItem>();
    Type::Register<NativeShareData>();
    Type::Register<RunSocial>();
    Type::Register<ShowIf>();
    Type::Register<SocialNetworks>();
    Type::Register<SocialSettings>();
    Type::Register<SocialsWrapperConfig>();
    Type::Register<StandInSignIn>();
    Type::Register<AccountFileHelp>();
    Type::Register<SuperfriendlyButton>();
    Type::Register<UIFriendPanel>();
    Type::Register<UIFriends>();
    Type::Register<UIItemSocialButton>();
    Type::Register<UIOfflineButton>();
    Type::Register<UIProfileCard>();
    Type::Register<UISocialPanel>();

    Hooks::AfterFirstScene(SocialManagerController::Init);
}

}  // namespace

void RegisterNetworkTypes() {
    // Whoever calls this function gets the progression types too, ahead of those of this feature.
    // Registering them elsewhere as well would do it twice.
    RegisterProgressionTypes();
    Type::Register<Network::BackDoor>();
    Type::Register<Network::BundleDataServer>();
    Type::Register<Network::DeepLinkController>();
    Type::Register<Network::NetworkConfig>();

    // Account::Init is on the earlier hook, so it can't count on this function having run.
    Hooks::AfterFirstScene(Network::NetworkController::Init);
    Hooks::Reset(Network::NetworkController::Reset);
    RegisterPromotionTypes();
    RegisterProfileTypes();
    RegisterSocialTypes();
}

}  // namespace Tolvar::SDK
