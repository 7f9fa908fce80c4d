#pragma once

#include <optional>

#include "presentation/tweeners/PopOnEnable.h"

namespace Tolvar::SDK {

/// Lets something pop up and then jump for joy, now and again.
class AnimJumping : public PopOnEnable {
public:
    static void Describe(TypeBuilder<AnimJumping>& type);

    /// After a short while it gathers itself, jumps as far as the offset and lands softly. By default its scale is the
    /// one that it has then.
    static Routine<> JumpAnimation(Ref<SceneObject> object, Vec3 offset, bool isLooped,
                                   std::optional<Vec3> baseScale = {});

    void OnCreate() override { baseScale = Target().LocalScale(); }
    void OnEnable() override;

private:
    float jumpHeight = 0.8f;
    bool jumpInLocalSpace = true;
    Vec3 baseScale;
};

}  // namespace Tolvar::SDK
