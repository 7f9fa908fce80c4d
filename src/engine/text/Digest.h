#pragma once

#include <string>
#include <string_view>

namespace Engine {

/// The SHA-256 digest as 64 lower-case hexadecimal digits.
std::string Sha256(std::string_view bytes);

}  // namespace Engine
