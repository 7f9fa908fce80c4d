#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "core/Core.h"
#include "engine/math/Math.h"

namespace Tolvar::SDK {

/// String encodings for servers, archives, links and markup.
class StringUtils {
public:
    /// Returns the MD5 digest of `text` followed by `salt`, as 32 lower-case hexadecimal digits.
    static std::string Md5Sum(std::string_view text, std::string_view salt);

    /// Encodes bytes as Base64.
    static std::string Encode(std::string_view bytes);
    /// Decodes Base64, skipping invalid characters such as the line breaks that mail programs insert.
    static std::string Decode(std::string_view base64);

    /// Percent-encodes everything except letters, digits and -._~.
    static std::string EscapeURL(std::string_view text);
    /// Replaces every backslash with "/".
    static std::string FixSlashes(std::string path);

    /// Returns the colour as the six hexadecimal digits of a tag such as <color=#FF8000>. Its opacity is left out.
    static std::string ColorDigits(Color color);
    /// Formats a price with spaces between groups of digits: "3 004 050".
    static std::string formatPrice(int32_t price);
    /// Replaces escapes of the form "backslash, u, four hexadecimal digits" with the characters that they stand for.
    static std::string UnicodeToCharacter(std::string_view text);
    /// Returns the local time as the digits of the seconds since the start of year 1.
    static std::string time();
};

}  // namespace Tolvar::SDK
