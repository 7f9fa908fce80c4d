#pragma once

#include <functional>
#include <vector>

#include "engine/events/Event.h"
#include "engine/types/Enumeration.h"
#include "world/map/IMapObject.h"

namespace Tolvar::SDK {

/// One cell of the map: what ground it has, and which objects cover it.
class Node {
public:
    /// Saves and scenes hold the numbers.
    enum class Tag : int {
        Normal = 0,
        Blocked = 1,
        Road = 2,
        Path = 3,
        Sidewalk = 4,
        Border = 5,
        CutsceneOnly = 6,
        LowObstacle = 7
    };
    /// That an object covers the cell, on the ground (priority 0) or by its picture.
    struct NodeElement {
        Ref<IMapObject> Object;
        int Priority = 0;
        /// Whether a tap at a point of the ground hits the object; all do without one.
        std::function<bool(Vec3)> CollisionChecker;

        bool IsGroundLevel() const { return Priority == 0; }
    };

    /// Once the map is built.
    static StaticEvent<Node&> OnTagChanged;

    Cell Position;

    Tag Tags() const { return tags; }
    void SetTags(Tag tag);
    /// What becomes of the ground when something is built on it.
    static Tag TagsMerge(Tag source, Tag applied);
    bool Walkable() const;
    Vec3 WorldPosition() const;
    int NodeInGridIndex() const;

    /// The highest priority first, then the oldest.
    const std::vector<NodeElement>& Objects() const { return objects; }
    int Count() const { return static_cast<int>(objects.size()); }
    void Add(IMapObject& object, int priority, std::function<bool(Vec3)> collisionChecker = {});
    bool Remove(const IMapObject& object);
    /// Whom a tap at this point means, from this place of the list on; null when nobody.
    IMapObject* GetObject(Vec3 point, int depth) const;
    std::vector<IMapObject*> GetObjects(Vec3 point, int depth, bool checkCollisions = true) const;
    /// Who stands on the ground here.
    IMapObject* GetObject() const;
    bool Contains(const IMapObject& object, bool groundLevelOnly) const;
    /// Whether nobody else stands here.
    bool IsFree(const IMapObject* object) const;

private:
    friend class Map;

    std::vector<NodeElement> objects;
    Tag tags = Tag::Normal;
};

}  // namespace Tolvar::SDK
