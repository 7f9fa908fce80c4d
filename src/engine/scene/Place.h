#pragma once

#include <optional>

#include "engine/scene/SceneObject.h"

namespace Engine {

/// Where to put a new object. Omitted values keep the template's, relative to the parent.
struct Place {
    SceneObject* parent = nullptr;
    std::optional<Vec3> position = {};  // in the world
    std::optional<Quaternion> rotation = {};

    void Put(SceneObject& object) const {
        if (position) object.SetPosition(*position);
        if (rotation) object.SetRotation(*rotation);
    }
};

}  // namespace Engine
