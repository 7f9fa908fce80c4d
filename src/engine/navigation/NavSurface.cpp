#include "engine/navigation/NavSurface.h"

#include <limits>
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

const NavMesh* NavSurface::LiveMesh(int agentType) {
    for (const NavSurface* surface : live | std::views::reverse) {
        if (surface->agentType == agentType && surface->data) return surface->data.Get();
    }
    return nullptr;
}

Shared<NavMesh> NavSurface::Build(std::span<const NavBox> boxes) const {
    auto mesh = MakeShared<NavMesh>(boxes, NavMesh::Settings{agentRadius, areaCosts});
    mesh->BuildTiles(std::numeric_limits<int>::max());
    return mesh;
}

Routine<Shared<NavMesh>> NavSurface::BuildGradually(std::vector<NavBox> boxes) {
    const auto mesh = MakeShared<NavMesh>(boxes, NavMesh::Settings{agentRadius, areaCosts});
    do {
        co_await Frame();
    } while (!mesh->BuildTiles(TilesPerFrame));
    co_return mesh;
}

void NavSurface::OnLateUpdate() {
    if (data) data->BuildTiles(TilesPerFrame);
}

}  // namespace Engine
