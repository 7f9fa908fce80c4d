#pragma once

#include "engine/scene/SceneObject.h"
#include "presentation/tweeners/TweenScale.h"

namespace Tolvar::SDK {

/// Plays a pop-up scale animation whenever it is enabled.
class PopOnEnable : public Component {
public:
    static void Describe(TypeBuilder<PopOnEnable>& type);

    /// Scales the target from a fifth of its size to its full size.
    static Ref<TweenScaleMulti> DoScaling(const Ref<SceneObject>& target);
    /// Animates the target's width and height through the factors in `sizes`. They are relative to a billboard's own
    /// scale, and to a scale of 1 for other objects. Returns none without a target or sizes.
    static Ref<TweenScaleMulti> DoScaling(const Ref<SceneObject>& target, float seconds, std::span<const Vec2> sizes);

    void OnEnable() override { DoScaling(&Target()); }

protected:
    SceneObject& Target() const { return transformTarget ? *transformTarget : GetObject(); }

private:
    Ref<SceneObject> transformTarget;
};

}  // namespace Tolvar::SDK
