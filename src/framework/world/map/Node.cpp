/*
 * Keeps the list of objects on a cell sorted by priority and answers who covers it, who is hit by
 * a tap and whether it is free. Add maintains the order on which the searches rely. Ground changes
 * are announced through OnTagChanged, while walkability and positions are looked up in MapSettings
 * and the map instance.
 */
#include "world/map/Node.h"

#include "world/map/Map.h"
#include "world/map/MapSettings.h"

namespace Tolvar::SDK {

constinit StaticEvent<Node&> Node::OnTagChanged;

void Node::SetTags(Tag tag) {
    if (tags == tag) return;
    // The new tag is stored before the event, so listeners already read it from the node.
    tags = tag;
    if (Map::IsInitialized()) OnTagChanged.Raise(*this);
}

// The order of the tests matters: Blocked beats everything, then an applied Border wins. Road and
// Path together give Sidewalk. Otherwise an existing Road or Path stays, so Normal on Road gives
// Road, while LowObstacle on Normal gives LowObstacle.
Node::Tag Node::TagsMerge(Tag source, Tag applied) {
    using enum Tag;
    if (source == Blocked || applied == Blocked) return Blocked;
    if (applied == Border) return Border;
    if ((source == Path && applied == Road) || (source == Road && applied == Path)) return Sidewalk;
    return source == Road || source == Path ? source : applied;
}

bool Node::Walkable() const { return MapSettings::IsWalkable(tags); }
Vec3 Node::WorldPosition() const { return Map::Instance()->Map2World(Position); }
int Node::NodeInGridIndex() const { return Map::Instance()->Map2Index(Position); }

void Node::Add(IMapObject& object, int priority, std::function<bool(Vec3)> collisionChecker) {
    // Inserting before the first lower priority puts equals in order of arrival: in 5, 0, 0 a new
    // 3 goes to index 1 and a new 0 to the end.
    const auto place = std::ranges::find_if(objects, [&](const NodeElement& e) { return e.Priority < priority; });
    objects.insert(place, {&object, priority, std::move(collisionChecker)});
}

bool Node::Remove(const IMapObject& object) {
    // Searches from the back and removes one entry per call, so an object listed with both
    // footprint and sprite loses the lower priority first.
    for (size_t i = objects.size(); i-- > 0;) {
        if (objects[i].Object.Get() != &object) continue;
        objects.erase(objects.begin() + static_cast<std::ptrdiff_t>(i));
        return true;
    }
    return false;
}

IMapObject* Node::GetObject(Vec3 point, int depth) const {
    // `depth` counts list entries, including those that are skipped below, not hits.
    for (size_t i = static_cast<size_t>(depth); i < objects.size(); ++i) {
        const NodeElement& element = objects[i];
        if (!element.Object || !element.Object->IsClickable()) continue;
        if (!element.CollisionChecker || element.CollisionChecker(point)) return element.Object.Get();
    }
    return nullptr;
}

std::vector<IMapObject*> Node::GetObjects(Vec3 point, int depth, bool checkCollisions) const {
    std::vector<IMapObject*> found;
    for (size_t i = static_cast<size_t>(depth); i < objects.size(); ++i) {
        const NodeElement& element = objects[i];
        if (!element.Object || !element.Object->IsClickable()) continue;
        const bool isHit = !checkCollisions || !element.CollisionChecker || element.CollisionChecker(point);
        if (isHit) found.push_back(element.Object.Get());
    }
    return found;
}

IMapObject* Node::GetObject() const {
    for (const NodeElement& element : objects) {
        if (element.IsGroundLevel() && element.Object) return element.Object.Get();
    }
    return nullptr;
}

bool Node::Contains(const IMapObject& object, bool groundLevelOnly) const {
    return std::ranges::any_of(objects, [&](const NodeElement& element) {
        return element.Object.Get() == &object && (!groundLevelOnly || element.IsGroundLevel());
    });
}

// Sprites that merely overlap the cell don't occupy it. With a null `object`, any footprint does.
bool Node::IsFree(const IMapObject* object) const {
    return std::ranges::none_of(objects, [&](const NodeElement& element) {
        return element.IsGroundLevel() && element.Object && element.Object.Get() != object;
    });
}

}  // namespace Tolvar::SDK
