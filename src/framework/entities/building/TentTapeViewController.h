#pragma once

#include <vector>

#include "core/Core.h"
#include "engine/math/Math.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

/// A part of a tent, such as a tape or a rope, that keeps its width when the tent is scaled.
class TentTapeViewController final : public Component {
public:
    static void Describe(TypeBuilder<TentTapeViewController>& type);

    /// Compensates for the parent being scaled to `tentSize`.
    void SetScale(Vec3 tentSize);

private:
    enum class Axis { X, Y, Z };
    struct ScalePair {
        static void Describe(TypeBuilder<ScalePair>& type);

        Axis scaleAxis = Axis::X;  // The axis of the tent.
        Axis forAxis = Axis::X;    // The corresponding axis of the tape.
    };

    float defaultScale = 2;
    std::vector<ScalePair> scalePair;
    bool fixScale = false;  // Also preserves the aspect ratio.
};

}  // namespace Tolvar::SDK
