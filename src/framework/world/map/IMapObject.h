#pragma once

#include <vector>

#include "core/Core.h"
#include "engine/math/Math.h"
#include "engine/objects/Shared.h"

namespace Engine {
class SceneObject;
}

/// What the map and the camera know of the things that stand on the map.
namespace Tolvar::SDK {

class Node;

class IMapObject {
public:
    virtual ~IMapObject() = default;
    virtual SceneObject& GetObject() const = 0;
    /// In cells along x and z, and its height. Turned with the object when asked to.
    virtual Vec3 GetSize(bool applyFlip) const = 0;
    virtual bool IsFlipped() const = 0;
    virtual void SetFlipped(bool flipped) = 0;
    virtual bool IsFlipable() const = 0;
    virtual bool IsClickable() const = 0;
    /// It moves about, so it takes no cells.
    virtual bool IsDynamic() const = 0;
    /// Its cells don't pass taps on to it.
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
    /// A long press is complete.
    virtual void OnTapCharged() = 0;
};

class IMapObjectSelectable {
public:
    virtual ~IMapObjectSelectable() = default;
    virtual void Select() = 0;
    virtual void Deselect() = 0;
};

/// One rule about the cells that an object may stand on.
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

/// Keeps others at a distance.
class IMapObjectSafety {
public:
    virtual ~IMapObjectSafety() = default;
    virtual bool UseSafety() const = 0;
};

}  // namespace Tolvar::SDK
