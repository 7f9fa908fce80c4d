/*
 * Creates the social wrappers that the build's configuration names and connects them to the scene
 * and the game server. SocialNetworks registers them on creation and passes pauses and function
 * calls on to them. Once a sign-in has been answered by the server, SearchFriendsOn reloads that
 * network's friends and hands them to ProfileController. ShowIf and RunSocial work through the
 * SocialManager facade and don't know the wrappers.
 */
#include "network/social/SocialNetworks.h"

#include "core/config/BundleManager.h"
#include "engine/canvas/widgets/Button.h"
#include "engine/frame/Application.h"
#include "engine/log/Log.h"
#include "network/profiles/ProfileController.h"

namespace Tolvar::SDK::Network {

namespace {

void SearchFriendsOn(const std::string& key) {
    if (const Ref<SocialNetworks> manager = SocialNetworks::Instance()) {
        for (const Owned<SocialWrapper>& social : manager->Socials()) {
            if (social->GetKey() != key) continue;
            SocialWrapper* const wrapper = social.Get();
            // The list is read in the callback, since LoadFriends replaces it only when its result
            // arrives.
            return wrapper->LoadFriends(Action<>(
                wrapper, [wrapper, key] { ProfileController::SearchLegacyFriends(wrapper->GetFriends(), key); }));
        }
    }
    // Reached if there is no SocialNetworks as well as if none of its wrappers has the key.
    Log::Error("[SocialManagerController] GetSocial запросил незарегистрированную соцсеть \"{}\"", key);
}

}  // namespace

std::array<std::pair<std::string_view, SocialFactory>, 1> SocialTag::Members() {
    // Data files use this name, which differs from the server key "gpgs" that the wrapper's GetKey
    // returns. Another network also needs a larger array size, here and in the header.
    return {{{"GPGS", []() -> Owned<SocialWrapper> { return MakeOwned<GPGSSocialWrapper>(); }}}};
}

void SocialsWrapperConfig::Describe(TypeBuilder<SocialsWrapperConfig>& type) {
    type.Base<BundleData>().Field("socialWrappers", &SocialsWrapperConfig::socialWrappers);
}

void BundleDataGPGS::Describe(TypeBuilder<BundleDataGPGS>& type) {
    type.Base<BundleData>().Field("GPGSId", &BundleDataGPGS::GPGSId);
}

void SocialSettings::Describe(TypeBuilder<SocialSettings>& type) {
    type.Base<Asset>()
        .Field("usePostingToFriends", &SocialSettings::usePostingToFriends)
        .Field("usePostingToSelf", &SocialSettings::usePostingToSelf);
}

void SocialNetworks::Describe(TypeBuilder<SocialNetworks>& type) {
    type.Name("Tolvar.SDK.SocialManager").Base<Component>();
}

void SocialNetworks::OnCreate() {
    // Set before the wrappers are registered, so that a subscriber of OnSocialRegister can already
    // reach the manager.
    instance = this;
    SocialManager::Install(this);
    Application::OnPause.Add(this, [this](bool isPaused) {
        for (const Owned<SocialWrapper>& social : socials) social->OnApplicationPause(isPaused);
    });
    const Ref<SocialsWrapperConfig> config = BundleManager::GetData<SocialsWrapperConfig>();
    // Without a configuration there are no wrappers, but the manager stays installed and Register
    // still works.
    if (!config) return;
    for (const SocialTag& tag : config->socialWrappers) {
        if (const SocialFactory make = tag.Get()) {
            Register(make());
        } else {
            Log::Warning("Social manager: wrapper not found.");
        }
    }
}

void SocialNetworks::Register(Owned<SocialWrapper> wrapper) {
    // Init runs before the wrapper is in the list, so it can't find itself through Socials() yet.
    wrapper->Init();
    // Refers to the wrapper itself, not to its Owned in the vector, so it stays valid when the
    // vector grows.
    SocialWrapper& registered = *socials.emplace_back(std::move(wrapper));
    OnSocialRegister.RaiseAndLog("error while OnSocialRegister ", registered);
}

bool SocialNetworks::CallFunction(SocialFunction function, const std::string& message) {
    // Asks in the order of registration and stops at the first wrapper that returns true. Without
    // wrappers the result is false.
    return std::ranges::any_of(socials, [&](const auto& social) { return social->CallFunction(function, message); });
}

void SocialManagerController::Init() { ProfileController::OnSocialProfileLoaded.Add<&SearchFriendsOn>(); }

void ShowIf::Describe(TypeBuilder<ShowIf>& type) {
    type.Base<Component>()
        .Field("webFunction", &ShowIf::webFunction)
        .Field("androidFunction", &ShowIf::androidFunction)
        .Field("iosFunction", &ShowIf::iosFunction);
}

void ShowIf::OnEnable() {
    if (androidFunction == SocialFunction::ShowAlways) return;
    // SocialNetworks reports each function as supported, so with it behind the facade only Hide
    // deactivates the object.
    if (androidFunction == SocialFunction::Hide || !SocialManager::IsSupported(androidFunction)) {
        GetObject().SetActive(false);
    }
}

void RunSocial::Describe(TypeBuilder<RunSocial>& type) {
    type.Base<Component>().Field("socialFunction", &RunSocial::socialFunction);
}

void RunSocial::OnStart() {
    if (const Ref<Button> button = Find<Button>()) {
        // The function is read at the click, not when the handler is added.
        button->OnClick.Add(this, [this] { SocialManager::CallFunction(socialFunction); });
    }
}

}  // namespace Tolvar::SDK::Network
