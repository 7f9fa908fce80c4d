#pragma once

#include <vector>

#include "core/Core.h"
#include "engine/math/Math.h"
#include "engine/scene/Component.h"

namespace Engine {
class SpriteView;
}

namespace Tolvar::SDK {

/// Lets a whole object fly off, spin and fall: a lid, a balloon. It fades in the last quarter of its life and is then
/// destroyed.
class ObjectParticle final : public Component {
public:
    static void Describe(TypeBuilder<ObjectParticle>& type);

    float Life = 0;          // in seconds; 0: until it lies still, and there it stays
    Vec3 AngleSpeed, Speed;  // degrees and units a second
    Vec3 Gravity;
    Vec3 Drag{1, 1, 1};  // what remains of the speed each frame
    bool UseBounce = false;
    Vec3 BounseKoef{0.9f, -0.5f, 0.9f};  // what becomes of the speed on the ground
    float FloorLevel = 0;                // where that is, or where it starts if that is deeper

    void OnCreate() override;
    void OnStart() override;
    void OnUpdate() override;

private:
    bool Bounce();

    std::vector<Ref<SpriteView>> sprites;
    float time = 0;
};

}  // namespace Tolvar::SDK
