#pragma once

#include <vector>

#include "core/Core.h"
#include "engine/math/Math.h"
#include "engine/objects/Shared.h"

namespace Engine {
class SceneObject;
}

/// The interface through which the map and the camera access objects on the map.
namespace Tolvar::SDK {

class Node;

class IIsClickable {
public:
    virtual ~IIsClickable() = default;
    virtual bool IsClickable() const = 0;
};

class IMapObject : public IIsClickable {
public:
    virtual SceneObject& GetObject() const = 0;
    /// Returns the size in cells along x and z, with the height in y. `applyFlip` takes the object's flip into account.
    virtual Vec3 GetSize(bool applyFlip) const = 0;
    virtual bool IsFlipped() const = 0;
    virtual void SetFlipped(bool flipped) = 0;
    virtual bool IsFlipable() const = 0;
    /// Returns whether the object moves around. Dynamic objects occupy no cells.
    virtual bool IsDynamic() const = 0;
    /// Returns true if taps on the object's cells should not reach it.
    virtual bool UnclickableByNode() const = 0;
};

class IClickable {
public:
    virtual ~IClickable() = default;
    virtual void OnTap() = 0;
};

class IClickChargeable {
public:
    virtual ~IClickChargeable() = default;
    virtual SceneObject& GetObject() const = 0;
    /// Called when a long press completes.
    virtual void OnTapCharged() = 0;
};

class IMapObjectSelectable {
public:
    virtual ~IMapObjectSelectable() = default;
    virtual void Select() = 0;
    virtual void Deselect() = 0;
};

/// A rule for which cells an object may be placed on.
class INodeChecker {
public:
    virtual ~INodeChecker() = default;
    virtual bool IsAvailable(const IMapObject& object, const Node& node) const = 0;
};

class IMapObjectDraggable {
public:
    virtual ~IMapObjectDraggable() = default;
    virtual std::vector<const INodeChecker*> GetNodeCheckers() const = 0;
    virtual bool Draggable() const = 0;
    virtual void OnDragStart() = 0;
    virtual void OnDragEnd() = 0;
};

/// A map object with a safety zone that keeps other objects at a distance.
class IMapObjectSafety {
public:
    virtual ~IMapObjectSafety() = default;
    virtual bool UseSafety() const = 0;
};

}  // namespace Tolvar::SDK
