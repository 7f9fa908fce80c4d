/*
 * Looks up a layer's number, the position of its name; unknown names give none.
 */
#include "engine/scene/Layers.h"

#include <algorithm>

namespace Engine {

std::optional<int> Layers::Find(std::string_view name) {
    const auto found = std::ranges::find(names, name);
    return found != names.end() ? std::optional(static_cast<int>(found - names.begin())) : std::nullopt;
}

}  // namespace Engine
