/*
 * Builds the lists behind a type picker from the registered types. Get keeps one list for each
 * base and filter, and has GetOnce build it again when the number of registered types has changed.
 * Subtypes, Names and NamesFlat run in parallel, so one index serves all three.
 */
#include "core/data/ScriptInfo.h"

#include <algorithm>
#include <map>

#include "core/extensions/ExList.h"
#include "engine/text/TextOrder.h"

namespace Tolvar::SDK {

namespace {

// `type` must be `base` or derive from it. If C derives from B and B from the base, C gives "B/C";
// the base gives its own name.
std::string InheritancePath(const Type* type, const Type& base) {
    std::string path(type->ShortName());
    while (type != &base && (type = type->Base()) != &base) path.insert(0, std::string(type->ShortName()) + '/');
    return path;
}

}  // namespace

const ScriptInfo& ScriptInfo::Get(const Type& base, Filter filter) {
    static std::map<std::pair<const Type*, Filter>, ScriptInfo> cache;
    ScriptInfo& info = cache[{&base, filter}];
    // A rebuild overwrites the entry in place, so references from earlier calls then show the new
    // list.
    if (info.BaseClass == nullptr || info.registeredCount != Type::All().size()) info = GetOnce(base, filter);
    return info;
}

ScriptInfo ScriptInfo::GetOnce(const Type& base, Filter filter) {
    std::vector<const Type*> types = base.ConcreteHeirs();
    std::erase(types, &base);
    if (filter.IncludeBase && (filter.IncludeAbstract || !base.IsAbstract())) types.push_back(&base);
    std::ranges::stable_sort(types, TextBefore, [&](const Type* type) { return InheritancePath(type, base); });

    ScriptInfo info;
    info.BaseClass = &base;
    info.registeredCount = Type::All().size();
    if (filter.IncludeNull) {
        info.Subtypes = {nullptr};
        info.Names = info.NamesFlat = {"noone"};
    }
    for (const Type* type : types) {
        // Classes named A.B.Door and A.C.Door become "Door (from A.B)" and "Door (from A.C)".
        const bool isAmbiguous = std::ranges::count(types, type->ShortName(), &Type::ShortName) > 1;
        const std::string suffix = isAmbiguous ? " (from " + type->Name().substr(0, type->Name().rfind('.')) + ')' : "";
        info.Subtypes.push_back(type);
        info.Names.push_back(InheritancePath(type, base) + suffix);
        info.NamesFlat.push_back(std::string(type->ShortName()) + suffix);
    }
    return info;
}

const Type* ScriptInfo::operator[](int index) const { return ExList::Get(Subtypes, index); }

int ScriptInfo::FindIndex(const Type* type) const { return ExList::IndexOf(Subtypes, type); }

}  // namespace Tolvar::SDK
