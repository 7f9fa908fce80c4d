#pragma once

#include <string>
#include <vector>

#include "core/Core.h"
#include "engine/types/Type.h"

namespace Tolvar::SDK {

/// The registered concrete subclasses of a class, sorted by their inheritance path, with labels for a type picker.
class ScriptInfo {
public:
    struct Filter {
        bool IncludeBase = false;
        bool IncludeNull = false;     // begins the list with a null entry
        bool IncludeAbstract = true;  // matters only for an abstract base

        auto operator<=>(const Filter&) const = default;
    };

    /// Returns the cached list, which is rebuilt only if classes were registered since.
    static const ScriptInfo& Get(const Type& base, Filter filter);
    static ScriptInfo GetOnce(const Type& base, Filter filter);

    const Type* BaseClass = nullptr;
    std::vector<const Type*> Subtypes;
    /// One label for each subtype: its path below the base ("Parent/Child"), and its short name.
    std::vector<std::string> Names, NamesFlat;

    /// Returns null for an index outside the list.
    const Type* operator[](int index) const;
    /// Returns -1 if the type isn't listed.
    int FindIndex(const Type* type) const;

private:
    size_t registeredCount = 0;
};

}  // namespace Tolvar::SDK
