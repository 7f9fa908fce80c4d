#pragma once

#include <cstdint>
#include <string_view>

namespace Engine {

/// Hashes a name (FNV-1a). Files store the result and lists are sorted by it, so the algorithm must never change. It
/// never returns 0 or -1, which callers use for "none".
constexpr int32_t NameHash(std::string_view name) {
    uint32_t hash = 2166136261;
    for (const char letter : name) hash = (hash ^ static_cast<unsigned char>(letter)) * 16777619;
    const auto result = static_cast<int32_t>(hash);
    return result == 0 || result == -1 ? 1 : result;
}

}  // namespace Engine
