#include "entities/building/EntityBuilder.h"

namespace Tolvar::SDK {

constinit StaticEvent<EntityBase&> EntityBuilder::OnGlobalPlaced, EntityBuilder::OnGlobalPurchased,
    EntityBuilder::OnGlobalUnpack;
constinit StaticEvent<bool(const EntityData&, Vec3)> EntityBuilder::OnStartBuild;
constinit StaticEvent<EntityBase&, bool> EntityBuilder::OnGlobalConfirm, EntityBuilder::OnGlobalBuilt;

}  // namespace Tolvar::SDK
