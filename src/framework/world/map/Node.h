#pragma once

#include <functional>
#include <vector>

#include "engine/events/Event.h"
#include "engine/types/Enumeration.h"
#include "world/map/IMapObject.h"

namespace Tolvar::SDK {

/// One cell of the map, with its kind of ground and the objects that cover it.
class Node {
public:
    /// The kind of ground. Saves and scenes store these numbers, so don't change them.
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
    /// Records that an object covers the cell, with its footprint (priority 0) or with its sprite.
    struct NodeElement {
        Ref<IMapObject> Object;
        int Priority = 0;
        /// Tests whether a tap at a ground point hits the object. If empty, every tap hits.
        std::function<bool(Vec3)> CollisionChecker;

        bool IsGroundLevel() const { return Priority == 0; }
    };

    /// Raised only after the map has been built.
    static StaticEvent<Node&> OnTagChanged;

    Cell Position;

    Tag Tags() const { return tags; }
    void SetTags(Tag tag);
    /// Returns the ground that results from building `applied` on `source`.
    static Tag TagsMerge(Tag source, Tag applied);
    bool Walkable() const;
    Vec3 WorldPosition() const;
    int NodeInGridIndex() const;

    /// Returns the objects by descending priority, oldest first within a priority.
    const std::vector<NodeElement>& Objects() const { return objects; }
    int Count() const { return static_cast<int>(objects.size()); }
    void Add(IMapObject& object, int priority, std::function<bool(Vec3)> collisionChecker = {});
    bool Remove(const IMapObject& object);
    /// Returns the object hit by a tap at `point`, searching from index `depth`, or null.
    IMapObject* GetObject(Vec3 point, int depth) const;
    std::vector<IMapObject*> GetObjects(Vec3 point, int depth, bool checkCollisions = true) const;
    /// Returns the object whose footprint covers this cell.
    IMapObject* GetObject() const;
    bool Contains(const IMapObject& object, bool groundLevelOnly) const;
    /// Returns whether no object other than `object` stands on this cell.
    bool IsFree(const IMapObject* object) const;

private:
    friend class Map;

    std::vector<NodeElement> objects;
    Tag tags = Tag::Normal;
};

}  // namespace Tolvar::SDK
