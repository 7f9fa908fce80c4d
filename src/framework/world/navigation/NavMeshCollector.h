#pragma once

#include <vector>

#include "core/Core.h"
#include "engine/events/Event.h"
#include "engine/navigation/Navigation.h"
#include "engine/scene/Component.h"

namespace Engine {
class NavSurface;
}

namespace Tolvar::SDK {

/// A component that adds boxes to each build of the navigation mesh while it is enabled. Later boxes win, and the map's
/// own boxes come first. Overrides of the hooks must call the base.
class NavMeshCollector : public Component {
public:
    static void Describe(TypeBuilder<NavMeshCollector>& type);

    Event<NavMeshCollector&> OnModified;

    /// Returns the enabled collectors, in the order in which they were enabled.
    static const std::vector<Ref<NavMeshCollector>>& activeModifiers();

    virtual void Collect(const NavSurface& surface, std::vector<NavBox>& sources) = 0;
    bool AffectsAgentType(int agentType) const;
    /// Reports that `Collect` would now add other boxes. The mesh is rebuilt soon if rebuilds are allowed.
    void CallModified() { OnModified.Raise(*this); }

    void OnEnable() override;
    void OnDisable() override;

private:
    std::vector<int> affectedAgents{-1};  // A first entry of -1 means all agent types.
};

}  // namespace Tolvar::SDK
