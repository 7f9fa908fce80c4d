#pragma once

#include "engine/events/Subscriptions.h"
#include "entities/base/EntityBase.h"

namespace Tolvar::SDK {

class IMapObject;

/// The drag with which the player chooses the place of a new entity. Its hooks on the map last exactly as long as the
/// drag does.
class PlacementDrag final : public Counted {
public:
    /// Whether the player must confirm the place after letting go.
    enum class Drop { Asks, Stays };

    /// Returns the grid position under the pointer for an entity of `record`.
    static Vec3 PlaceUnderPointer(const EntityData& record);
    /// Starts dragging the entity's view; `confirm` or `cancel` is called when the drag ends. Returns false if the map
    /// refuses the drag, in which case neither is called.
    static bool Start(EntityBase& entity, Drop drop, Action<> confirm, Action<> cancel);

private:
    static void NoConfirm(IMapObject& object, bool& asks);
    static void TryCancel(bool& isAllowed, bool failedToAccept);

    Subscriptions hooks;
    bool hasEnded = false;
};

}  // namespace Tolvar::SDK
