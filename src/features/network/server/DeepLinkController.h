#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "core/enums/CustomEnum.h"
#include "engine/events/Event.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK::Network {

/// The keys of the data that deep links carry.
class DeepLinkTag final : public CustomEnum<DeepLinkTag> {
public:
    using CustomEnum::CustomEnum;

    /// The value is the inviting player's user id.
    static constexpr EnumMember InviteFriend{"InviteFriend", "invite"};
    static constexpr EnumMember Members[] = {InviteFriend};
};

/// Makes and checks signed links into the game, such as invitations. The feature is switched off: nothing delivers
/// incoming links yet.
class DeepLinkController final : public Component {
public:
    static void Describe(TypeBuilder<DeepLinkController>& type) { type.Base<Component>(); }

    /// The keys whose values describe the link's preview and are not delivered to the game.
    class DeepLinkKey final : public CustomEnum<DeepLinkKey> {
    public:
        using CustomEnum::CustomEnum;

        static constexpr EnumMember SocialTitle{"SocialTitle"}, SocialDescription{"SocialDescription"},
            SocialIconUrl{"SocialIconUrl"};
        static constexpr EnumMember Members[] = {SocialTitle, SocialDescription, SocialIconUrl};
    };
    using LinkData = std::map<std::string, std::string, std::less<>>;

    /// The receiver of an incoming link raises this with the result of CheckDeepLink.
    static inline StaticEvent<const LinkData&> OnDeepLink;
    static inline Ref<DeepLinkController> Instance;

    static bool IsAvailable() { return false; }
    /// Returns the signed link, wrapped for the link service. Data is not escaped, so it must not contain "&" or "=".
    static std::string MakeDeeplink(const std::vector<std::pair<std::string, std::string>>& data);
    /// Returns the data of an unwrapped link. If the link is invalid, logs an error and returns nothing.
    static std::optional<LinkData> CheckDeepLink(std::string_view deeplink);
};

/// A component without data or behaviour that scenes may name.
class BackDoor final : public Component {
public:
    static void Describe(TypeBuilder<BackDoor>& type) { type.Base<Component>(); }
};

}  // namespace Tolvar::SDK::Network
