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

/// What many kinds of things have in common, whatever they are: the camera, arrows and lists ask for no more.
namespace Tolvar::SDK {

class IPositionDefine {
public:
    virtual ~IPositionDefine() = default;
    /// In the world.
    virtual Vec3 Position() const = 0;
};

class ISizeDefine {
public:
    virtual ~ISizeDefine() = default;
    /// In the world: width, height, depth.
    virtual Vec3 Size() const = 0;
};

/// Something that a scene object may stand for.
class IObjectGetter {
public:
    virtual ~IObjectGetter() = default;
    /// None while nothing shows it.
    virtual Ref<SceneObject> GetGameObject() const = 0;
    /// Raised when another object has taken its place, or none.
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

/// Needs assets that are delivered.
class IAssetReferenceContainer {
public:
    virtual ~IAssetReferenceContainer() = default;
    /// Their ids, as Delivery::Load takes them.
    virtual std::vector<std::string> GetAssetReferences() const = 0;
};

/// A delivered asset that makes itself known to the game while it is loaded.
class IRegistrable {
public:
    virtual ~IRegistrable() = default;
    virtual void Register() = 0;
    virtual void Unregister() = 0;
    virtual DelayPriority GetRegisterPriority() const { return DelayPriority::Normal; }
};

}  // namespace Tolvar::SDK
