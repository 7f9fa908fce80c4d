#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "core/Core.h"

namespace Tolvar::SDK {

/// String encodings for servers, archives and links.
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

    /// Formats a price with spaces between groups of digits: "3 004 050".
    static std::string formatPrice(int32_t price);
};

}  // namespace Tolvar::SDK
