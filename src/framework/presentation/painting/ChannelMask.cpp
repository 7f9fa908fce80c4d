/*
 * Treats a mask as four bits, with channel 0 (red) the lowest, and turns it into counts and
 * factors of 0 or 1. The matrix is built from the vector, and the vector from Contains.
 */
#include "presentation/painting/ChannelMask.h"

#include <bit>

#include "engine/types/Enumeration.h"

namespace Tolvar::SDK::ExChannelMask {

// R and B together are 5: channel 2 gives 5 >> 2 = 1, so it is in; channel 1 gives 2, whose lowest
// bit is 0.
bool Contains(ChannelMask mask, int channel) { return static_cast<unsigned>(mask) >> channel & 1; }

int GetChannelsUsed(ChannelMask mask) {
    // Bits above alpha don't count.
    return std::popcount(static_cast<unsigned>(mask) & static_cast<unsigned>(ChannelMask::RGBA));
}

const std::vector<std::string_view>& Names() {
    static const std::vector<std::string_view> names = [] {
        std::vector<std::string_view> all;
        for (const auto& [name, number] : Enumeration::Of<ChannelMask>().Members()) all.push_back(name);
        return all;
    }();
    return names;
}

std::string_view GetChannelName(int index) {
    return index >= 0 && std::cmp_less(index, Names().size()) ? Names()[static_cast<size_t>(index)] : "?";
}

Color GetVectorMask(ChannelMask mask, bool inversed) {
    // The comparison flips the answer if inversed: R and B then yield 0, 1, 0, 1.
    const auto share = [&](int channel) { return Contains(mask, channel) != inversed ? 1.0f : 0.0f; };
    return {share(0), share(1), share(2), share(3)};
}

Matrix4 GetMatrixMask(ChannelMask mask, bool inversed) {
    const Color chosen = GetVectorMask(mask, inversed);
    return {{chosen.r, 0, 0, 0, 0, chosen.g, 0, 0, 0, 0, chosen.b, 0, 0, 0, 0, chosen.a}};
}

}  // namespace Tolvar::SDK::ExChannelMask
