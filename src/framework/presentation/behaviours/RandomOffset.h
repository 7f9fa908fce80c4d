#pragma once

#include "core/Core.h"
#include "engine/math/Math.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

/// Moves its object by a random offset when it is created, so that copies don't line up exactly.
class RandomOffset final : public Component {
public:
    static void Describe(TypeBuilder<RandomOffset>& type);

    void OnCreate() override;

private:
    Vec3 maxOffset;  // to either side
};

}  // namespace Tolvar::SDK
