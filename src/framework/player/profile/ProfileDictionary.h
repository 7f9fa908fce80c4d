#pragma once

#include <functional>
#include <map>
#include <string>

namespace Tolvar::SDK {

/// A stored profile: plain strings for the player's basic values, and one JSON string per section.
using ProfileDictionary = std::map<std::string, std::string, std::less<>>;

}  // namespace Tolvar::SDK
