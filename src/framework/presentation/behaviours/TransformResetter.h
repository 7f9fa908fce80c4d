#pragma once

#include "core/Core.h"
#include "engine/math/Math.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

/// Restores its object's initial transform whenever it is enabled, undoing what animations left behind.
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
