#pragma once

#include "engine/scene/SceneObject.h"
#include "presentation/tweeners/TweenScale.h"

namespace Tolvar::SDK {

/// Lets something pop up whenever it is enabled.
class PopOnEnable : public Component {
public:
    static void Describe(TypeBuilder<PopOnEnable>& type);

    /// From a fifth of its size to all of it.
    static Ref<TweenScaleMulti> DoScaling(const Ref<SceneObject>& target);
    /// Through sizes of so much of its width and height. A picture that faces the camera keeps its own size as the
    /// whole; anything else has a scale of 1 then. None without a target or without sizes.
    static Ref<TweenScaleMulti> DoScaling(const Ref<SceneObject>& target, float seconds, std::span<const Vec2> sizes);

    void OnEnable() override { DoScaling(&Target()); }

protected:
    SceneObject& Target() const { return transformTarget ? *transformTarget : GetObject(); }

private:
    Ref<SceneObject> transformTarget;
};

}  // namespace Tolvar::SDK
