/*
 * Turns the cells of a road into one flat mesh and keeps the map navigation in step with it. A
 * rebuild computes the cell types, writes the node tags, fills the mesh and then marks the
 * navigation as outdated. That mark and the queue key are shared by all roads, so rebuilds in
 * quick succession can share one recalculation, which waits in the queue for its conditions.
 */
#include <algorithm>
#include <array>

#include "core/extensions/ExSprites.h"
#include "engine/drawing/MeshView.h"
#include "player/profile/Player.h"
#include "town/roads/RoadBase.h"
#include "world/navigation/MapNavigation.h"
#include "world/queue/ExQueueConditions.h"

namespace Tolvar::SDK {

namespace {

constexpr const char* RoadsUpdateNavigationKey = "roads-navigation";

/// Returns the corners counter-clockwise, beginning at the lower left.
std::array<Vec2, 4> CornersOf(const Rectangle& area) {
    return {Vec2{area.Left(), area.Bottom()}, Vec2{area.Right(), area.Bottom()}, Vec2{area.Right(), area.Top()},
            Vec2{area.Left(), area.Top()}};
}

std::array<Vec2, 4> PieceUVs(const RoadPointSettings& piece) {
    std::array<Vec2, 4> uvs = CornersOf(ExSprites::UVs(piece.sprite, Vec2{0.5f, 0.5f}));
    // Shifting by 3 gives the corners the UVs 3, 0, 1, 2, and shifting by 1 gives 1, 2, 3, 0. If
    // both flags are set, rotateRight wins.
    if (piece.rotateRight || piece.rotateLeft) std::ranges::rotate(uvs, uvs.begin() + (piece.rotateRight ? 3 : 1));
    if (piece.flipX) uvs = {uvs[1], uvs[0], uvs[3], uvs[2]};
    if (piece.flipY) std::ranges::reverse(uvs);
    return uvs;
}

}  // namespace

void RoadBase::ReBuild(const std::vector<RoadPointSettings>& settings) {
    Settings = settings;
    ReBuild();
}

void RoadBase::ReBuild() {
    // This must come first, because Path drops its absorbed cells here, and they must then be
    // neither tagged nor drawn.
    ReCalPointTypes();
    SetAllTags();
    FillMesh();
    if (!MapNavigation::AllowRuntimeRecalculation()) return;
    isRoadsDirty = true;
    if (Player::Current() && Player::Current()->IsLoaded()) QueueNavigation();
}

void RoadBase::FillMesh() {
    if (!mesh) {
        mesh = MakeOwned<Mesh>();
        GetObject().FindOrAdd<MeshView>().SetMesh(mesh.Get());
    }
    std::vector<Gpu::MeshVertex> vertices;
    std::vector<std::vector<uint32_t>> parts(1);
    vertices.reserve(points.size() * 4);
    parts[0].reserve(points.size() * 6);
    for (const Shared<RoadPoint>& point : points) {
        if (!IsDrawn(*point)) continue;
        const RoadPointSettings* piece = point->GetPointSetting(Settings);
        const std::array<Vec2, 4> uvs = piece != nullptr ? PieceUVs(*piece) : std::array<Vec2, 4>();
        const std::array<Vec2, 4> corners = CornersOf(point->GetPointRect());
        // Cells that are not drawn add no vertices, so the offset comes from the vector and not
        // from the loop. The second drawn cell starts at 4 and gets the indices 6, 5, 4, 4, 7, 6.
        const auto first = static_cast<uint32_t>(vertices.size());
        for (size_t i = 0; i < corners.size(); ++i) {
            vertices.push_back({.position = {corners[i].x, 0, corners[i].y}, .uv = uvs[i], .normal = Up});
        }
        parts[0].insert(parts[0].end(), {first + 2, first + 1, first, first, first + 3, first + 2});
    }
    mesh->Fill(std::move(vertices), std::move(parts));
}

void RoadBase::QueueNavigation() {
    if (!Delay::Queue() || Delay::Queue()->IsQueued(RoadsUpdateNavigationKey)) return;
    ExQueueConditions::CallInQueue(Bind<&RoadBase::UpdateNavigation>(),
                                   QueueConditions::Windows | QueueConditions::NoDragging, RoadsUpdateNavigationKey);
}

void RoadBase::UpdateNavigation() {
    if (!isRoadsDirty) return;
    if (MapNavigation::IsRecalculating()) {
        // The running rebuild has read the old tags and would refuse another request.
        Delay::CallIn(Bind<&RoadBase::QueueNavigation>(), 0.5, RoadsUpdateNavigationKey);
        return;
    }
    // The mark is cleared only here, so a retry after a running rebuild still finds it set.
    isRoadsDirty = false;
    if (MapNavigation::AllowRuntimeRecalculation()) MapNavigation::Recalculate();
}

}  // namespace Tolvar::SDK
