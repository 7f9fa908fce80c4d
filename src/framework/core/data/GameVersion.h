#pragma once

#include <compare>
#include <string>
#include <string_view>

#include "core/Core.h"
#include "engine/values/Value.h"

namespace Tolvar::SDK {

/// The version of the game in two parts: 1.9 is before 1.10.
struct GameVersion {
    int Major = 0, Minor = 0;

    GameVersion() = default;
    GameVersion(int major, int minor) : Major(major), Minor(minor) {}
    /// "1.12", "1,12" and "1.12.3" are 1.12; "3" is 3.0. Throws when one of the two parts is no number.
    explicit GameVersion(std::string_view text);

    /// Of the running build.
    static GameVersion Current();

    bool IsDefined() const { return Major + Minor > 0; }
    std::string ToString() const;

    auto operator<=>(const GameVersion&) const = default;
    /// The parts read as one decimal number: 2.25 is 2.25f.
    bool operator==(float number) const;
};

/// In data files it is its text.
const char* FromValue(GameVersion& version, const Value& value);
inline Value ToValue(const GameVersion& version) { return version.ToString(); }

}  // namespace Tolvar::SDK
