#pragma once

#include <string>
#include <vector>

#include "core/runtime/DelayPriority.h"
#include "engine/events/Event.h"
#include "engine/math/Math.h"
#include "engine/objects/Ref.h"

namespace Engine {
class SceneObject;
}

namespace Tolvar::SDK {

/// Something with a world position, which the camera or an arrow can target.
class IPositionDefine {
public:
    virtual ~IPositionDefine() = default;
    /// Returns the position in world space.
    virtual Vec3 Position() const = 0;
};

class ISizeDefine {
public:
    virtual ~ISizeDefine() = default;
    /// Returns the width, height and depth in world units.
    virtual Vec3 Size() const = 0;
};

/// Something that may be represented by a scene object.
class IObjectGetter {
public:
    virtual ~IObjectGetter() = default;
    /// Returns the scene object, or none while there isn't one.
    virtual Ref<SceneObject> GetGameObject() const = 0;
    /// Raised when the scene object is replaced or removed.
    virtual Event<>& OnGameObjectChanged() = 0;
};

class IGotID {
public:
    virtual ~IGotID() = default;
    virtual int ID() const = 0;
};

class ILeveled {
public:
    virtual ~ILeveled() = default;
    virtual int Level() const = 0;
};

/// Something that depends on deliverable assets.
class IAssetReferenceContainer {
public:
    virtual ~IAssetReferenceContainer() = default;
    /// Returns the asset ids to pass to Delivery::Load.
    virtual std::vector<std::string> GetAssetReferences() const = 0;
};

/// A delivered asset that registers itself with the game while it is loaded.
class IRegistrable {
public:
    virtual ~IRegistrable() = default;
    virtual void Register() = 0;
    virtual void Unregister() = 0;
    virtual DelayPriority GetRegisterPriority() const { return DelayPriority::Normal; }
};

}  // namespace Tolvar::SDK
