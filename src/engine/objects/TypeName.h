#pragma once

#include <string>

namespace Engine {

/// The name of a C++ type as it is written in code, from what typeid gives.
std::string ReadableName(const char* typeidName);

}  // namespace Engine
