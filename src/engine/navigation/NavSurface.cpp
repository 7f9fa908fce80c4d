/*
 * Creates meshes from a surface's settings, spreads their building over frames and picks the mesh
 * that queries use. A mesh starts without polygons; OnLateUpdate builds tiles of the assigned one,
 * and BuildGradually does so for one that isn't assigned yet.
 */
#include "engine/navigation/NavSurface.h"

#include <ranges>

namespace Engine {

void NavSurface::Describe(TypeBuilder<NavSurface>& type) {
    type.Name("NavSurface")
        .Base<Component>()
        .Field("agentType", &NavSurface::agentType)
        .Field("defaultArea", &NavSurface::defaultArea)
        .Field("agentRadius", &NavSurface::agentRadius)
        .Field("areaCosts", &NavSurface::areaCosts);
}

NavMesh* NavSurface::LiveMesh(int agentType) {
    // OnEnable appends, so the reverse order meets the latest surface first; one without a mesh is
    // passed over.
    for (const NavSurface* surface : live | std::views::reverse) {
        if (surface->agentType == agentType && surface->data) return surface->data.Get();
    }
    return nullptr;
}

Shared<NavMesh> NavSurface::Build(std::span<const NavBox> boxes) const {
    return MakeShared<NavMesh>(boxes, NavMesh::Settings{agentRadius, areaCosts});
}

Routine<Shared<NavMesh>> NavSurface::BuildGradually(std::vector<NavBox> boxes) {
    const Shared<NavMesh> mesh = Build(boxes);
    do {
        co_await Frame();
    } while (!mesh->BuildTiles(TilesPerFrame));
    co_return mesh;
}

void NavSurface::OnLateUpdate() {
    if (data) data->BuildTiles(TilesPerFrame);
}

}  // namespace Engine
