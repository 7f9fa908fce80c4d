#pragma once

#include <string>

namespace Engine {

/// Demangles a name returned by typeid.
std::string ReadableName(const char* typeidName);

}  // namespace Engine
