#pragma once

#include <algorithm>
#include <string_view>
#include <utility>

namespace Engine {

/// Splits `text` at the first `sign`. If there is none, returns the whole text and an empty string.
constexpr std::pair<std::string_view, std::string_view> SplitAt(std::string_view text, char sign) {
    const size_t place = std::min(text.find(sign), text.size());
    return {text.substr(0, place), text.substr(std::min(place + 1, text.size()))};
}

}  // namespace Engine
