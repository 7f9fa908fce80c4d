#pragma once

#include "core/Core.h"
#include "engine/math/Math.h"
#include "engine/objects/Ref.h"

namespace Engine {
class NavObstacle;
class SceneObject;
class Shape;
}  // namespace Engine

namespace Tolvar::SDK {

/// A component that adapts when the bounds of the object that it is part of change.
class IEditableBounds {
public:
    /// How the root object carries out a flip, if it does so itself.
    enum class RootFlipMode { None, Scale, Rotate };

    struct SizeInfo {
        Vec3 Center = {};  // of the bottom face
        Vec3 Size = {};
        bool IsFlipped = false;
        Ref<SceneObject> Root = {};
        RootFlipMode RootFlip = RootFlipMode::None;

        /// Returns the size in the root's own axes, which a flip by rotation exchanges.
        Vec3 LocalSize() const {
            return IsFlipped && RootFlip == RootFlipMode::Rotate ? Vec3{Size.z, Size.y, Size.x} : Size;
        }
    };

    virtual ~IEditableBounds() = default;
    virtual void SetSize(const SizeInfo& info) = 0;

    static void ApplySize(IEditableBounds& editable, const SizeInfo& info) { editable.SetSize(info); }
    /// Resizes the shape and stands it on `info.Center`.
    static void ApplySize(Shape& shape, const SizeInfo& info);
    /// Resizes the obstacle to a height of at least 0.1 and stands it on `info.Center`.
    static void ApplySize(NavObstacle& obstacle, const SizeInfo& info);
    /// Resizes everything in the hierarchy of `info.Root` except `exclude`, inactive objects included.
    static void ApplyToChildren(const SizeInfo& info, const IEditableBounds* exclude = nullptr);
    /// Returns whether the hierarchy holds an active shape or obstacle, or any editable bounds other than `exclude`.
    static bool GotChildren(const SceneObject& root, const IEditableBounds* exclude = nullptr);
};

}  // namespace Tolvar::SDK
