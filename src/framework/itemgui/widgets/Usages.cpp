/*
 * Answers which database records refer to a record, or are referred to by it, by collecting the
 * results of the configured collectors.
 */
#include "itemgui/widgets/Usages.h"

namespace Tolvar::SDK {

void Usages::Describe(TypeBuilder<Usages>& type) {
    type.Name("Usages").Base<Asset>().Field("collectors", &Usages::collectors);
}

// Without a loaded instance the list is empty, and so are the search results.
std::vector<Ref<UsageCollector>> Usages::Collectors() {
    return Instance() ? Instance()->collectors : std::vector<Ref<UsageCollector>>();
}

// Results follow the collector order, and duplicates aren't removed.
UsageCollector::Records Usages::FindReferencing(const DatabaseEntry& record) {
    UsageCollector::Records results;
    for (const Ref<UsageCollector>& collector : Collectors()) collector->FindReferencing(record, results);
    return results;
}

UsageCollector::Records Usages::FindReferenced(const DatabaseEntry& record) {
    UsageCollector::Records results;
    for (const Ref<UsageCollector>& collector : Collectors()) collector->FindReferenced(record, results);
    return results;
}

}  // namespace Tolvar::SDK
