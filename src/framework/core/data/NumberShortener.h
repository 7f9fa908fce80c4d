#pragma once

#include <string>

#include "core/Core.h"

namespace Tolvar::SDK {

/// Formats a count or price for display: "999 999", or from General's threshold on (a million by default) three digits
/// with a suffix: "1.23M", "45.6B", "789aa".
std::string ShortenNumber(double count);
inline std::string ToStringShortened(double count) { return ShortenNumber(count); }
/// Formats the full number with thousands separators. Negative numbers are shown as 0.
std::string SpacedNumber(double count);

}  // namespace Tolvar::SDK
