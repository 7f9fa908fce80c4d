#pragma once

#include <array>

#include "core/config/Bundle.h"
#include "core/enums/CustomIndex.h"
#include "engine/objects/Owned.h"
#include "engine/scene/Component.h"
#include "network/social/SocialWrapper.h"

namespace Tolvar::SDK::Network {

using SocialFactory = Owned<SocialWrapper> (*)();

/// Names a kind of SocialWrapper in data files.
class SocialTag final : public CustomIndex<SocialTag, SocialFactory> {
public:
    static std::array<std::pair<std::string_view, SocialFactory>, 1> Members();
};

/// The social networks of one build, in the order in which they are registered.
class SocialsWrapperConfig final : public BundleData {
public:
    static void Describe(TypeBuilder<SocialsWrapperConfig>& type);

    std::vector<SocialTag> socialWrappers;
};

/// The game's identity in the platform's game services.
class BundleDataGPGS final : public BundleData {
public:
    static void Describe(TypeBuilder<BundleDataGPGS>& type);

    static constexpr bool autoConnect = true;
    std::string GPGSId;
};

/// Says what the game may post on social networks.
class SocialSettings final : public Asset {
public:
    static void Describe(TypeBuilder<SocialSettings>& type);

    bool usePostingToFriends = true, usePostingToSelf = true;
};

/// Creates and owns the wrappers of the build's social networks, and answers for the SocialManager facade. Content
/// calls it "SocialManager".
class SocialNetworks final : public Component, public ISocialProvider {
public:
    static void Describe(TypeBuilder<SocialNetworks>& type);

    static constexpr const char* GPGSKey = "gpgs";
    static inline StaticEvent<SocialWrapper&> OnSocialRegister;
    static const Ref<SocialNetworks>& Instance() { return instance; }

    const std::vector<Owned<SocialWrapper>>& Socials() const { return socials; }
    void Register(Owned<SocialWrapper> wrapper);
    /// Always true, so that widgets stay visible even if no network offers their function.
    bool IsSupported(SocialFunction) const override { return true; }
    bool CallFunction(SocialFunction function, const std::string& message) override;

    void OnCreate() override;
    void OnDestroy() override { socials.clear(); }

private:
    static inline Ref<SocialNetworks> instance;
    std::vector<Owned<SocialWrapper>> socials;
};

/// Sends the player's friends on a network to the game server after each sign-in.
class SocialManagerController {
public:
    /// Start-up hook, after the first scene.
    static void Init();
};

/// Deactivates its object unless a social function is available.
class ShowIf final : public Component {
public:
    static void Describe(TypeBuilder<ShowIf>& type);

    void OnEnable() override;

private:
    // Only `androidFunction` is used.
    SocialFunction webFunction{}, androidFunction{}, iosFunction{};
};

/// Calls a social function when the button on its object is clicked.
class RunSocial final : public Component {
public:
    static void Describe(TypeBuilder<RunSocial>& type);

    void OnStart() override;

private:
    SocialFunction socialFunction{};
};

}  // namespace Tolvar::SDK::Network
