#pragma once

#include "core/Core.h"
#include "engine/scene/SceneObject.h"

namespace Tolvar::SDK {

class MazeBorder;

/// Draws a temporary help path around the walls of a MazeBorder.
class DiggerPathHelper final : public Component {
public:
    static void Describe(TypeBuilder<DiggerPathHelper>& type);

    /// Replaces the current help path. Returns false, showing none, if there is no way.
    bool DrawPath(Vec3 startPoint, Vec3 targetPoint);

private:
    /// For designers: draws the path from `start` to an object.
    void DrawPathTo(SceneObject& target);

    Ref<MazeBorder> mazeBorder;
    Ref<SceneObject> start;  // Defaults to the helper's own object.
};

}  // namespace Tolvar::SDK
