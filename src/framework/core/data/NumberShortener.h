#pragma once

#include <string>

#include "core/Core.h"

namespace Tolvar::SDK {

/// Counts and prices as players see them: "999 999", and from a million on, or what General says, three digits with a
/// suffix: "1.23M", "45.6B", "789aa".
std::string ToStringShortened(double count);
/// In full, with the groups of digits apart; negative numbers show as 0.
std::string SpacedNumber(double count);

}  // namespace Tolvar::SDK
