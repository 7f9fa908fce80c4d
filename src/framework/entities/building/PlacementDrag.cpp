#include "entities/building/PlacementDrag.h"

#include "core/extensions/ExVectors.h"
#include "core/runtime/Delay.h"
#include "engine/input/Input.h"
#include "entities/map/ComponentMapObject.h"
#include "world/camera/GameCamera.h"
#include "world/map/Map.h"

namespace Tolvar::SDK {

Vec3 PlacementDrag::PlaceUnderPointer(const EntityData& record) {
    const Vec3 size = ExVectors::CeilXZ(ComponentMapObject::GetSize(record).value_or(Vec3{1, 1, 1}));
    return Map::SnapToNavGrid(GameCamera::PointMouse(), size, false);
}

bool PlacementDrag::Start(EntityBase& entity, Drop drop, Action<> confirm, Action<> cancel) {
    const Ref<MapObject> object = entity.GetData<ComponentMapObjectData>()->GetMapObject();
    if (!object) return false;
    const auto drag = MakeShared<PlacementDrag>();
    drag->hooks.Add(Map::BeforeDragCancel, drag.Get(),
                    [](bool& isAllowed, bool failed) { TryCancel(isAllowed, failed); });
    if (drop == Drop::Stays) {
        drag->hooks.Add(Map::OnDragEnd, drag.Get(), [](IMapObject& dropped, bool& asks) { NoConfirm(dropped, asks); });
    }
    const auto endWith = [&drag](Action<> last) {
        return Action<>(drag.Get(), [drag, last] {
            drag->hooks.Clear();
            drag->hasEnded = true;
            last();
        });
    };
    object->StartDrag(endWith(std::move(confirm)), endWith(std::move(cancel)));
    // If no pointer is pressed, the drag may have ended already.
    if (drag->hasEnded || (object && Map::DraggedObject() == object.Get())) return true;
    drag->hooks.Clear();
    return false;
}

// A drag that the player didn't end, such as one cut off by another window, mustn't buy anything by itself.
void PlacementDrag::NoConfirm(IMapObject&, bool& asks) { asks = Input::WasCancelled(); }

// Dropping on an occupied position doesn't cancel the purchase; the player can choose another position.
void PlacementDrag::TryCancel(bool& isAllowed, bool failedToAccept) {
    if (GameCamera::IsRestricted(Restrictions::UI)) {
        isAllowed = false;
    } else if (Delay::CheckQueueValid()) {
        isAllowed = true;
    }
    if (failedToAccept) isAllowed = false;
}

}  // namespace Tolvar::SDK
