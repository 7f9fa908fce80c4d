#pragma once

#include "core/Core.h"
#include "engine/math/Math.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

/// Puts its object back as it was made, whenever that is enabled: animations leave things where they ended.
class TransformResetter final : public Component {
public:
    static void Describe(TypeBuilder<TransformResetter>& type);

    void OnCreate() override;
    void OnEnable() override;

private:
    bool resetPosition = false, resetRotation = false, resetScale = false;
    Vec3 startPosition, startScale;
    Quaternion startRotation;
};

}  // namespace Tolvar::SDK
