/*
 * Works out points around an entity from its view position, size and entrance offsets, and turns
 * its placement into JSON and back. Saving leaves out a position, rotation or flip that equals its
 * default, so loading fills absent keys from the entity's current or default state. Loading sets
 * size and flip before position, because the check against the map's borders needs both.
 */
#include "core/data/JSONHelper.h"
#include "core/extensions/ExVectors.h"
#include "engine/chance/Random.h"
#include "engine/log/Log.h"
#include "entities/base/EntityBase.h"
#include "entities/map/ComponentMapObject.h"
#include "entities/registry/PlayerEntities.h"
#include "player/profile/Player.h"
#include "world/map/Map.h"

/// The parts of ComponentMapObjectData that deal with an entity's position, its surroundings and saving.
namespace Tolvar::SDK {

namespace {

/// Different angles may mean the same rotation.
bool IsSameRotation(Vec3 a, Vec3 b) {
    // The quaternion that leads from a to b has w = cos(angle / 2): 1 for no turn and -1 for a
    // full one, which is the same rotation, hence the absolute value. The tolerance accepts
    // differences up to about 0.16 degrees.
    const Quaternion way = Quaternion::Euler(a).Inverse() * Quaternion::Euler(b);
    return std::abs(way.w) > 1 - 1e-6f;
}

bool IsFinite(Vec3 v) { return std::isfinite(v.x) && std::isfinite(v.y) && std::isfinite(v.z); }

}  // namespace

// Surroundings --------------------------------------------------------------------------------------------------------

Vec3 ComponentMapObjectData::EntrancePosition(Vec3 position, Vec3 entrancePosition, bool isFlipped) {
    // The offset belongs to the unflipped footprint, so it must be flipped along with the entity
    // before it is added.
    return position + ExVectors::FlipXZ(entrancePosition, isFlipped);
}

Vec3 ComponentMapObjectData::EntrancePosition() const {
    return EntrancePosition(Entity()->ViewObjectPosition(), entrancePosition, isFlipped);
}

Vec3 ComponentMapObjectData::PreEntrancePosition() const {
    return EntrancePosition(Entity()->ViewObjectPosition(), preEntrancePosition, isFlipped);
}

Vec3 ComponentMapObjectData::RandomBorderPosition(bool forceFront, float offset) const {
    Random& random = Random::Shared();
    // The offset widens the footprint on both sides, hence the factor 2. A 4 by 2 footprint with
    // an offset of 1 gives a reach of 6 by 4, so half of it in x is 3, one unit beyond the edge at
    // 2.
    const Vec3 reach = MapSize() + Vec3{2, 0, 2} * offset;
    // With forceFront the sign is fixed, so the point lies on the positive x or the positive z
    // edge.
    const float side = forceFront || random.Unit() > 0.5f ? 0.5f : -0.5f;
    const float along = random.Between(-0.5f, 0.5f);
    const bool isOnSide = random.Unit() >= 0.5f;
    const Vec3 share = isOnSide ? Vec3{side, 0, along} : Vec3{along, 0, side};
    return Entity()->ViewObjectPosition() + reach * share;
}

Vec3 ComponentMapObjectData::RandomInsidePosition() const {
    return Entity()->ViewObjectPosition() + ExVectors::RandomXZ(MapSize(), -0.5f, 0.5f);
}

std::vector<Node*> ComponentMapObjectData::GetAvailiableNodesAround() const {
    if (!Map::IsInitialized() || !mapObject) return {};
    std::vector<Node*> nodes = Map::Instance()->GetNodesAroundArea(mapObject->BoundingBox());
    std::erase_if(nodes, [](const Node* node) { return node->GetObject() != nullptr || !node->Walkable(); });
    return nodes;
}

// Saving --------------------------------------------------------------------------------------------------------------

Shared<JsonObject> ComponentMapObjectData::Serialize() const {
    const auto saved = MakeShared<JsonObject>();
    // The three components are written together, since Deserialize() looks only for x to tell
    // whether a size was saved.
    if (customMapSize) {
        saved->Set("x", customMapSize->x);
        saved->Set("y", customMapSize->y);
        saved->Set("z", customMapSize->z);
    }
    const EntityDefaultCache* const defaults = PlayerEntities::GetDefaults(Entity()->GetEntityID());
    // The position of an object that is being dragged is provisional and must not be saved.
    const bool isCarried = mapObject && Map::DraggedObject() == mapObject.Get();
    // The drag's origin is converted to the parent's space, because px and pz are read back as a
    // view position, not a world position.
    const Vec3 position = isCarried
                              ? mapObject->GetObject().Parent()->ToLocal().Point(Map::DraggedObjectPositionOrigin())
                              : Entity()->ViewObjectPosition();
    if (defaults == nullptr || position != defaults->Position) {
        saved->Set("px", position.x);
        saved->Set("pz", position.z);
    }
    const Vec3 rotation = Entity()->ViewObjectRotation();
    if (!IsSameRotation(rotation, defaults != nullptr ? defaults->Rotation : Vec3())) {
        // A missing angle is read as the default entity's angle, so zero angles must be written too.
        const bool writesAll = defaults != nullptr;
        if (writesAll || rotation.x != 0) saved->Set("rx", rotation.x);
        if (writesAll || rotation.y != 0) saved->Set("ry", rotation.y);
        if (writesAll || rotation.z != 0) saved->Set("rz", rotation.z);
    }
    if (isFlipped != isFlippedDefault) saved->Set("f", isFlipped);
    // Null means that there is nothing to save; Deserialize() accepts it and changes nothing.
    return saved->Count() > 0 ? saved : nullptr;
}

void ComponentMapObjectData::Deserialize(const Shared<JsonObject>& saved) {
    if (!saved) return;
    if (saved->Find("x") != nullptr) ReadSize(ExVectors::DeserializeAsVector3(*saved));
    SetFlipped(JSONHelper::Get(saved, "f", isFlippedDefault));

    EntityBase& entity = *Entity();
    Vec3 position = entity.ViewObjectPosition();
    JSONHelper::TryGet(saved, "px", position.x);
    JSONHelper::TryGet(saved, "pz", position.z);
    // Older versions saved the position at the top level of the entity's JSON.
    if (entity.Player() && entity.Player()->IsVersionChanged()) {
        // Read after px and pz, so these older keys win where they exist.
        JSONHelper::TryGet(entity.JSONData(), "x", position.x);
        JSONHelper::TryGet(entity.JSONData(), "z", position.z);
    }
    ReadPosition(position);

    Vec3 rotation = entity.ViewObjectRotation();
    JSONHelper::TryGet(saved, "rx", rotation.x);
    JSONHelper::TryGet(saved, "ry", rotation.y);
    JSONHelper::TryGet(saved, "rz", rotation.z);
    if (IsFinite(rotation)) entity.SetViewObjectRotation(rotation);
}

void ComponentMapObjectData::ReadSize(Vec3 saved) {
    constexpr float Largest = 100;
    // A NaN fails these comparisons and is refused too. A size of 3 x 0 x 2 passes, as the height
    // may be zero, but 0 x 1 x 2 and 101 x 1 x 2 do not.
    if (saved.x > 0 && saved.z > 0 && saved.y >= 0 && std::max({saved.x, saved.y, saved.z}) <= Largest) {
        SetMapSize(saved);
    } else {
        Log::Warning("{} was saved with a size of {} x {} cells: it has its usual one", Entity()->ToString(), saved.x,
                     saved.z);
    }
}

// An entity that occupies cells is kept within the map.
void ComponentMapObjectData::ReadPosition(Vec3 saved) {
    if (!IsFinite(saved)) return Log::Warning("{} was saved at no place at all", Entity()->ToString());
    // Set before the border check, which needs the world position that results from it.
    Entity()->SetViewObjectPosition(saved);
    if (IsDynamic || !Map::IsInitialized()) return;
    const Vec3 place = Entity()->ViewObjectWorldPosition();
    if (Map::IsWithinMapBorders(place, GetSize(false), isFlipped)) return;
    Log::Warning("{} was saved outside of the map, at {}, {}: it stands at the border now", Entity()->ToString(),
                 saved.x, saved.z);
    Entity()->SetViewObjectWorldPosition(Map::SnapToNavGrid(place, GetSize(false), isFlipped));
}

}  // namespace Tolvar::SDK
