#pragma once

#include <functional>
#include <map>
#include <string>

namespace Tolvar::SDK {

/// A whole profile as it is stored: plain texts for the player's own values, and one JSON text for each section.
using ProfileDictionary = std::map<std::string, std::string, std::less<>>;

}  // namespace Tolvar::SDK
