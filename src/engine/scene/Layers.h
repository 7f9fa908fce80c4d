#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

/// The names of the scene object layers, which the game sets at start-up. Cameras and rays filter by a mask with one
/// bit per layer.
class Layers {
public:
    static constexpr int Most = 32;

    /// Sets the names in order of layer number. The first is the default layer.
    static void SetNames(std::vector<std::string> newNames) { names = std::move(newNames); }
    static std::optional<int> Find(std::string_view name);

private:
    static inline std::vector<std::string> names{"Default"};
};

}  // namespace Engine
