#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "core/Core.h"

namespace Tolvar::SDK {

/// Texts as servers, archives and links want them.
class StringUtils {
public:
    /// The MD5 digest of the text with the salt behind it, as 32 lower-case hexadecimal digits.
    static std::string Md5Sum(std::string_view text, std::string_view salt);

    /// Bytes as Base64 text.
    static std::string Encode(std::string_view bytes);
    /// Passes over what doesn't belong there: players send such texts by mail, which breaks their lines.
    static std::string Decode(std::string_view base64);

    /// For a part of a link: everything but letters, digits and -._~ becomes %20 and the like.
    static std::string EscapeURL(std::string_view text);
    /// With every backslash turned to "/".
    static std::string FixSlashes(std::string path);

    /// "3 004 050".
    static std::string formatPrice(int32_t price);
};

}  // namespace Tolvar::SDK
