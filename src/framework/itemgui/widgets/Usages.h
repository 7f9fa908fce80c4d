#pragma once

#include <vector>

#include "core/config/DataManager.h"
#include "core/database/DatabaseEntry.h"

namespace Tolvar::SDK {

/// Knows one way in which database records refer to each other, such as through recipes.
class UsageCollector : public Asset {
public:
    static void Describe(TypeBuilder<UsageCollector>& type) { type.Name("UsageCollector").Base<Asset>(); }

    using Records = std::vector<Ref<DatabaseEntry>>;

    /// These append the records that refer to `record`, and the records that it refers to, respectively.
    virtual void FindReferencing(const DatabaseEntry& record, Records& results) const = 0;
    virtual void FindReferenced(const DatabaseEntry& record, Records& results) const = 0;
};

/// The data asset that lists all usage collectors. Its searches ask each of them in turn.
class Usages final : public DataAssetInstance<Usages> {
public:
    static void Describe(TypeBuilder<Usages>& type);

    static UsageCollector::Records FindReferencing(const DatabaseEntry& record);
    static UsageCollector::Records FindReferenced(const DatabaseEntry& record);

private:
    static std::vector<Ref<UsageCollector>> Collectors();

    std::vector<Ref<UsageCollector>> collectors;
};

}  // namespace Tolvar::SDK
