#include "engine/device/Device.h"

#include <algorithm>
#include <array>
#include <string_view>
#include <utility>

#include "engine/log/Log.h"

namespace Engine {

Device::Device(ApplicationInfo info) : application(std::move(info)), covered(std::exchange(current, this)) {}

bool Device::OpenLink(const std::string& link) {
    static constexpr std::array<std::string_view, 9> Schemes = {"http",      "https",  "mailto", "market", "amzn",
                                                                "itms-apps", "bazaar", "fb",     "fblite"};
    // Linux limits one argument of a program to 128 KiB, and starting a browser or mail program fails unnoticed above
    // that. The margin is for the scripts that pass the link on.
    constexpr size_t LongestLink = 100'000;
    if (link.size() > LongestLink) return false;

    std::string scheme = link.substr(0, link.find(':'));
    std::ranges::transform(scheme, scheme.begin(), [](char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; });
    if (scheme.size() < link.size() && std::ranges::find(Schemes, scheme) != Schemes.end()) return Launch(link);
    Log::Warning("Not a web, mail, store or social link, so it isn't opened: {}", link);
    return false;
}

}  // namespace Engine
