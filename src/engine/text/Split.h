#pragma once

#include <algorithm>
#include <string_view>
#include <utility>

namespace Engine {

/// What stands before the first such sign, and what follows it: all and nothing when there is none.
constexpr std::pair<std::string_view, std::string_view> SplitAt(std::string_view text, char sign) {
    const size_t place = std::min(text.find(sign), text.size());
    return {text.substr(0, place), text.substr(std::min(place + 1, text.size()))};
}

}  // namespace Engine
