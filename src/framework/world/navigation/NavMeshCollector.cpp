/*
 * Keeps the list of enabled collectors, which each one joins in `OnEnable` and leaves in
 * `OnDisable`, and tells whether a collector counts for an agent type.
 */
#include "world/navigation/NavMeshCollector.h"

#include <algorithm>

namespace Tolvar::SDK {

namespace {

constinit std::vector<Ref<NavMeshCollector>> enabledCollectors;

}  // namespace

void NavMeshCollector::Describe(TypeBuilder<NavMeshCollector>& type) {
    type.Name("Tolvar.SDK.World.NavMeshCollector")
        .Base<Component>()
        .Field("m_AffectedAgents", &NavMeshCollector::affectedAgents);
}

const std::vector<Ref<NavMeshCollector>>& NavMeshCollector::activeModifiers() { return enabledCollectors; }

bool NavMeshCollector::AffectsAgentType(int agentType) const {
    if (affectedAgents.empty()) return false;
    // The position of -1 matters: {-1, 3} matches every type, but {3, -1} matches only 3 and -1
    // itself. An empty list matches none.
    return affectedAgents[0] == -1 || std::ranges::find(affectedAgents, agentType) != affectedAgents.end();
}

void NavMeshCollector::OnEnable() { enabledCollectors.emplace_back(this); }

void NavMeshCollector::OnDisable() { std::erase(enabledCollectors, Ref<NavMeshCollector>(this)); }

}  // namespace Tolvar::SDK
