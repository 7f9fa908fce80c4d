#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "core/Core.h"

namespace Tolvar::SDK {

/// Splits qualified type names, such as "Town.Shop+Tab, Game, Version=1, Culture=neutral, Key=null".
class CSUtilities {
public:
    struct TypeName {
        std::string type, nameSpace;
        std::vector<std::string> enclosing;  // outermost first
        std::string module;
    };

    /// Splits off the namespace at the last point.
    static TypeName SeparateFullName(std::string_view fullName);
    /// Also splits off the enclosing classes at "+".
    static TypeName SeparateFullNameWithHierarchy(std::string_view fullName);
    /// Also splits off the module, with its leading space, if the name has exactly five comma-separated parts.
    static TypeName SeparateAssemblyQualifiedName(std::string_view qualifiedName);
};

}  // namespace Tolvar::SDK
