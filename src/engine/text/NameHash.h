#pragma once

#include <cstdint>
#include <string_view>

namespace Engine {

/// The number that stands for a name: an animation state, a category, a tool. Lists are sorted by it and files hold it,
/// so it never changes. 0 and -1 mean "none" to callers, so no name gets them.
constexpr int32_t NameHash(std::string_view name) {
    uint32_t hash = 2166136261;
    for (const char letter : name) hash = (hash ^ static_cast<unsigned char>(letter)) * 16777619;
    const auto result = static_cast<int32_t>(hash);
    return result == 0 || result == -1 ? 1 : result;
}

}  // namespace Engine
