#pragma once

#include <map>
#include <optional>

#include "engine/navigation/NavSurface.h"
#include "world/map/Node.h"
#include "world/navigation/NavMeshCollector.h"

namespace Tolvar::SDK {

/// Builds the mesh of the `NavSurface` on its object from the tags of the map's cells: once when the map has built its
/// grid, and again on request.
class MapNavigation final : public NavMeshCollector {
public:
    static void Describe(TypeBuilder<MapNavigation>& type);

    /// Asks for the world boxes of all plots of land, open or not. Listeners append theirs.
    static StaticEvent<std::vector<Bounds>&> OnFindAreas;

    static bool AllowRuntimeRecalculation() { return instance && instance->allowRuntimeRecalculation; }
    static bool IsRecalculating() { return instance && instance->rebuild.IsRunning(); }
    /// Rebuilds the mesh over the next frames, while queries go on using the old one. `onComplete` gets true once the
    /// new mesh is in place, and false if the rebuild is refused or cut off. A request during a rebuild is refused.
    static void Recalculate(Action<bool> onComplete = {});

    /// Returns the navigation area of a tag, which is 0 unless listed. A tag with a negative area adds no boxes.
    std::optional<int> GetNavigationTag(Node::Tag tag) const;
    void Collect(const NavSurface& target, std::vector<NavBox>& sources) override;

    void OnCreate() override;
    void OnStart() override;
    void OnUpdate() override;
    void OnDisable() override;
    void OnDestroy() override;

private:
    /// Returns the boxes of all collectors.
    std::vector<NavBox> GatherSources();
    void Bake();
    Routine<> Rebuild();
    void Report(bool succeeded);
    void NoteModified() { isModified = true; }

    static constinit Ref<MapNavigation> instance;

    std::map<Node::Tag, int> tags;
    bool allowRuntimeRecalculation = false;
    bool markAreas = false;  // If set, the plots of land get the area of `areasTag`.
    Node::Tag areasTag = Node::Tag::Normal;

    Ref<NavSurface> surface;
    Shared<NavMesh> sourceNavMesh;  // The first mesh, which the surface gets back when this component is destroyed.
    RoutineRef<> rebuild;
    Action<bool> onRebuilt;
    bool isModified = false;
};

}  // namespace Tolvar::SDK
