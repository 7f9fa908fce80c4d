#pragma once

#include <vector>

#include "core/Core.h"
#include "engine/math/Math.h"
#include "engine/scene/Component.h"

namespace Engine {
class SpriteView;
}

namespace Tolvar::SDK {

/// Moves a whole object, such as a lid or a balloon, like a particle. It fades out in the last quarter of its life and
/// is then destroyed.
class ObjectParticle final : public Component {
public:
    static void Describe(TypeBuilder<ObjectParticle>& type);

    float Life = 0;          // in seconds; with 0 it moves until it rests and isn't destroyed
    Vec3 AngleSpeed, Speed;  // degrees and units a second
    Vec3 Gravity;
    Vec3 Drag{1, 1, 1};  // multiplies the velocity in each frame
    bool UseBounce = false;
    Vec3 BounseKoef{0.9f, -0.5f, 0.9f};  // multiplies the velocity at a bounce
    float FloorLevel = 0;                // the height of the floor; the start height is used if it is lower

    void OnCreate() override;
    void OnStart() override;
    void OnUpdate() override;

private:
    bool Bounce();

    std::vector<Ref<SpriteView>> sprites;
    float time = 0;
};

}  // namespace Tolvar::SDK
