#pragma once

#include "engine/math/Math.h"
#include "itemgui/shop/ShoppingController.h"

namespace Tolvar::SDK {

struct EntityBuildData;

/// Takes over from the shop when the player buys a building that has a construction site.
class ConstructionSiteShoppingController {
public:
    using Source = ShoppingController::Source;

    /// Start-up hook, after the first scene.
    static void RunInit();

    /// Replaces the entity that the shop has placed by a site with the same position and flip, and charges for it.
    /// Returns false if the entity has no site.
    static bool TryBuild(EntityBase& placed, bool takeMoney);
    /// Creates a site for the player to drag, without the shop. Returns null if the drag doesn't start.
    static Ref<EntityBase> CreateDraggable(const Ref<EntityData>& record, Source source, ShoppingController::Drop drop);
    static bool IsFree(const EntityBuildData* pack);
    /// Removes a site that hasn't been paid for.
    static void PayDecline(EntityBase& entity);

private:
    static EntityBase& CreateTemporary(const Ref<EntityData>& record, Vec3 position, bool isFlipped);
    static void Confirm(EntityBase& entity, Source source);
};

}  // namespace Tolvar::SDK
