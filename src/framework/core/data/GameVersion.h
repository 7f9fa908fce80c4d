#pragma once

#include <compare>
#include <string>
#include <string_view>

#include "core/Core.h"
#include "engine/values/Value.h"

namespace Tolvar::SDK {

/// A two-part game version, compared numerically: 1.9 is before 1.10.
struct GameVersion {
    int Major = 0, Minor = 0;

    GameVersion() = default;
    GameVersion(int major, int minor) : Major(major), Minor(minor) {}
    /// "1.12", "1,12" and "1.12.3" are 1.12; "3" is 3.0. Throws when one of the two parts is no number.
    explicit GameVersion(std::string_view text);

    /// Returns the version of the running build.
    static GameVersion Current();

    bool IsDefined() const { return Major + Minor > 0; }
    std::string ToString() const;

    auto operator<=>(const GameVersion&) const = default;
    bool operator==(const GameVersion&) const = default;
    /// Compares with the version read as a decimal number: 2.25 equals 2.25f.
    bool operator==(float number) const;
};

/// Data files store the version as a string.
const char* FromValue(GameVersion& version, const Value& value);
inline Value ToValue(const GameVersion& version) { return version.ToString(); }

}  // namespace Tolvar::SDK
