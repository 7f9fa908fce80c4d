#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

/// The names of the layers on which scene objects lie. The game lists its own at the start; what cameras see and rays
/// meet is a mask with one bit for each.
class Layers {
public:
    static constexpr int Most = 32;

    /// In order of their numbers; the first is that of objects that don't name theirs.
    static void SetNames(std::vector<std::string> newNames) { names = std::move(newNames); }
    static std::optional<int> Find(std::string_view name);

private:
    static inline std::vector<std::string> names{"Default"};
};

}  // namespace Engine
