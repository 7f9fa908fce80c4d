/*
 * Splits type names in three steps, each method building on the one before: first the namespace,
 * then the enclosing classes, then the module.
 */
#include "core/data/CSUtilities.h"

#include <algorithm>

#include "engine/text/Split.h"

namespace Tolvar::SDK {

CSUtilities::TypeName CSUtilities::SeparateFullName(std::string_view fullName) {
    const size_t point = fullName.rfind('.');
    TypeName name;
    // Without a point, `point` is npos and adding 1 wraps to 0, so the whole name becomes the
    // type.
    name.type = fullName.substr(point + 1);
    if (point != std::string_view::npos) name.nameSpace = fullName.substr(0, point);
    return name;
}

CSUtilities::TypeName CSUtilities::SeparateFullNameWithHierarchy(std::string_view fullName) {
    TypeName name = SeparateFullName(fullName);
    // Each round moves the part before the first "+" to `enclosing`: "Shop+Tab" leaves "Tab" as
    // the type and "Shop" as its enclosing class.
    for (size_t plus; (plus = name.type.find('+')) != std::string::npos; name.type.erase(0, plus + 1)) {
        name.enclosing.push_back(name.type.substr(0, plus));
    }
    return name;
}

CSUtilities::TypeName CSUtilities::SeparateAssemblyQualifiedName(std::string_view qualifiedName) {
    if (std::ranges::count(qualifiedName, ',') != 4) return SeparateFullNameWithHierarchy(qualifiedName);
    const auto [fullName, rest] = SplitAt(qualifiedName, ',');
    TypeName name = SeparateFullNameWithHierarchy(fullName);
    name.module = SplitAt(rest, ',').first;
    return name;
}

}  // namespace Tolvar::SDK
