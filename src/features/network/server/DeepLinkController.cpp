/*
 * Builds signed links into the game and checks them when they come back. MakeDeeplink puts the
 * data and its signature into an inner link, escapes that as a whole and wraps it in an address of
 * the link service. CheckDeepLink takes the inner link, already unwrapped and unescaped, and
 * returns its data only if the signature fits. Both rely on SignQuery, so they must hash exactly
 * the same text.
 */
#include "network/server/DeepLinkController.h"

#include "core/data/StringUtils.h"
#include "engine/log/Log.h"
#include "engine/text/Split.h"
#include "network/server/NetworkConfig.h"

namespace Tolvar::SDK::Network {
namespace {

/// Returns the link service's parameter for a preview key, or an empty string for any other key.
std::string_view PreviewParameter(std::string_view key) {
    using Key = DeepLinkController::DeepLinkKey;
    if (Key::SocialTitle == key) return "st";
    if (Key::SocialDescription == key) return "sd";
    if (Key::SocialIconUrl == key) return "si";
    return {};
}

bool IsBlankSetting(std::string_view text) { return text.find_first_not_of(" \t\r\n") == std::string_view::npos; }

std::string SignQuery(std::string_view query) { return StringUtils::Md5Sum(query, NetworkConfig::DeeplinkSalt()); }

}  // namespace

std::string DeepLinkController::MakeDeeplink(const std::vector<std::pair<std::string, std::string>>& data) {
    std::string query, preview;
    for (const auto& [key, value] : data) {
        if (const std::string_view parameter = PreviewParameter(key); !parameter.empty()) {
            // Preview values stand directly in the outer link and are escaped here. The other
            // values are escaped later, together with the inner link.
            preview += fmt::format("&{}={}", parameter, StringUtils::EscapeURL(value));
        } else {
            query += fmt::format("{}{}={}", query.empty() ? "" : "&", key, value);
        }
    }
    // The signature is the last item and has no key: the data "invite=42" gives "invite=42&" and
    // then the signature.
    const std::string inner = fmt::format("{}?{}&{}", NetworkConfig::DeeplinkTarget(), query, SignQuery(query));
    std::string link = fmt::format("{0}/?link={1}&apn={2}&ibi={2}", NetworkConfig::DeeplinkBase(),
                                   StringUtils::EscapeURL(inner), NetworkConfig::MainBundleName());
    const std::string &desktop = NetworkConfig::DeeplinkDesktopTarget(), &version = NetworkConfig::DeeplinkMinVersion();
    if (!IsBlankSetting(desktop)) link += "&ofl=" + desktop;
    if (!IsBlankSetting(version)) link += fmt::format("&amv={0}&imv={0}", version);
    // The preview stays outside the inner link, so it is neither signed nor seen by CheckDeepLink.
    return link + preview;
}

std::optional<DeepLinkController::LinkData> DeepLinkController::CheckDeepLink(std::string_view deeplink) {
    const auto refuse = [&](std::string_view what) {
        Log::Error("[NetworkController] Wrong Deeplink {} {}", what, deeplink);
        return std::nullopt;
    };
    const auto [target, afterTarget] = SplitAt(deeplink, '?');
    if (target != NetworkConfig::DeeplinkTarget()) return refuse("request scheme");
    const std::string_view query = SplitAt(afterTarget, '?').first;
    // The last "&" separates the data from the signature. For "invite=42&" plus a signature it is
    // at 9; the only item moves `start` to 10, which ends the loop before the signature.
    const size_t signedLength = query.rfind('&');
    if (signedLength == std::string_view::npos) return refuse("request");

    LinkData data;
    for (size_t start = 0; start <= signedLength;) {
        const std::string_view item = SplitAt(query.substr(start), '&').first;
        // This also refuses a link without data, whose first item is empty.
        if (item.find('=') == std::string_view::npos) return refuse("request data");
        const auto [key, value] = SplitAt(item, '=');
        // If a key occurs twice, the first value stays.
        data.emplace(key, SplitAt(value, '=').first);
        start += item.size() + 1;
    }
    if (query.substr(signedLength + 1) != SignQuery(query.substr(0, signedLength))) return refuse("security data");
    return data;
}

}  // namespace Tolvar::SDK::Network
