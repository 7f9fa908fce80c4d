/*
 * Finds a base class that several types share, and strips the clone marker from object names.
 */
#include "core/data/ExType.h"

#include "engine/text/Utf8.h"

namespace Tolvar::SDK {

const Type* ExType::GetParentType(std::span<const Type* const> types) {
    const Type* common = types.empty() ? nullptr : types.front();
    // Climbs from the first type until the candidate fits each type. Unrelated types leave null,
    // which also skips the search below.
    for (const Type* type : types) {
        while (common != nullptr && !type->Is(*common)) common = common->Base();
    }
    for (const Type* base = common; base != nullptr; base = base->Base()) {
        if (base->IsAbstract()) return base;
    }
    return common;
}

std::string_view ExType::GetPrefabName(const Object& object) {
    const std::string_view name = object.Name();
    const size_t marker = name.rfind("(Clone)");
    // A name that starts with its only marker is kept whole, as cutting it would leave nothing.
    return marker != std::string_view::npos && marker > 0 ? Utf8::Trim(name.substr(0, marker)) : name;
}

}  // namespace Tolvar::SDK
