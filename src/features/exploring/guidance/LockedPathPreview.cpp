/*
 * Turns taps on the map into ExShow requests. It listens to Map::OnClick only while it is enabled,
 * and ignores taps that hit an object or aren't allowed, as well as scenes without MapLocking.
 */
#include "exploring/guidance/LockedPathPreview.h"

#include "engine/types/TypeBuilder.h"
#include "entities/map/ExShow.h"
#include "land/locking/MapLocking.h"
#include "world/camera/GameCamera.h"
#include "world/map/Map.h"

namespace Tolvar::SDK {

void LockedPathPreview::Describe(TypeBuilder<LockedPathPreview>& type) {
    type.Name("Tolvar.SDK.LockedPathPreview").Base<Component>();
}

void LockedPathPreview::OnEnable() { Map::OnClick.Add<&LockedPathPreview::OnMapTap>(this); }
void LockedPathPreview::OnDisable() { Map::OnClick.Remove<&LockedPathPreview::OnMapTap>(this); }

void LockedPathPreview::OnMapTap(Ref<SceneObject> target, bool clicksAllowed) {
    if (target || !clicksAllowed || !MapLocking::Instance()) return;
    const Vec3 point = GameCamera::PointMouse();
    MapLocking::INode* const cell = MapLocking::Instance()->GetNodeInfo(Map::Instance()->World2Map(point));
    // The tap may hit no cell of the lock grid. A cell with any obstacle flag gets no answer, even
    // if it is visible.
    if (cell == nullptr || cell->IsAvailable() || !cell->IsVisible() || cell->ObstacleFlags != NodeFlags::None) return;
    ExShow::ShowObject(point, this, {});
}

}  // namespace Tolvar::SDK
