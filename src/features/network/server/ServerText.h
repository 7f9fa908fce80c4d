#pragma once

#include <string>
#include <string_view>

#include "engine/values/Json.h"
#include "engine/values/ValueMap.h"

/// Helpers for texts that come from a server and can't be trusted.
namespace Tolvar::SDK::Network::ServerText {

/// Returns whether `name` may become part of a path and of an address. Such a name can't refer to another folder.
inline bool IsSafeFileName(std::string_view name) {
    constexpr std::string_view Allowed = "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789_-.";
    return !name.empty() && name.find_first_not_of(Allowed) == name.npos && name.find("..") == name.npos;
}

/// Replaces each "{0}" in `pattern` with `name`. Other braces have no meaning.
inline std::string FillAddress(std::string pattern, std::string_view name) {
    constexpr std::string_view Mark = "{0}";
    for (size_t at = pattern.find(Mark); at != pattern.npos; at = pattern.find(Mark, at + name.size()))
        pattern.replace(at, Mark.size(), name);
    return pattern;
}

/// Returns none unless `text` is a complete JSON object.
inline Shared<ValueMap> ReadObject(std::string_view text) {
    try {
        return ValueMap::FromJson(text);
    } catch (const JsonError&) {
        return {};
    }
}

}  // namespace Tolvar::SDK::Network::ServerText
