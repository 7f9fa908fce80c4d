/*
 * Turns typeid names into readable ones with the demangler of the C++ ABI.
 */
#include "engine/objects/TypeName.h"

#include <cxxabi.h>

#include <cstdlib>
#include <memory>

namespace Engine {

std::string ReadableName(const char* typeidName) {
    int status = 0;
    // The demangler allocates its result with malloc, so it must be released with free.
    std::unique_ptr<char, decltype(&std::free)> name(abi::__cxa_demangle(typeidName, nullptr, nullptr, &status),
                                                     &std::free);
    return status == 0 ? name.get() : typeidName;
}

}  // namespace Engine
