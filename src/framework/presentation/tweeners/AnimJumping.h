#pragma once

#include <optional>

#include "presentation/tweeners/PopOnEnable.h"

namespace Tolvar::SDK {

/// Makes an object pop up and then jump periodically.
class AnimJumping : public PopOnEnable {
public:
    static void Describe(TypeBuilder<AnimJumping>& type);

    /// After a short delay, squashes the object, makes it jump by `offset` and lands it softly. The base scale defaults
    /// to the object's scale at that time.
    static Routine<> JumpAnimation(Ref<SceneObject> object, Vec3 offset, bool isLooped,
                                   std::optional<Vec3> baseScale = {});

    void OnCreate() override { baseScale = Target().LocalScale(); }
    void OnEnable() override;

protected:
    /// Starts the endless jumping of the target.
    void StartJumping();

    float jumpHeight = 0.8f;
    bool jumpInLocalSpace = true;
    Vec3 baseScale;
};

}  // namespace Tolvar::SDK
