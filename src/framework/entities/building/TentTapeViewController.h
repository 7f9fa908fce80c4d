#pragma once

#include <vector>

#include "core/Core.h"
#include "engine/math/Math.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

/// A part of a tent that keeps its width, however large the tent is: a tape, a rope.
class TentTapeViewController final : public Component {
public:
    static void Describe(TypeBuilder<TentTapeViewController>& type);

    /// For a tent of this size, by which its parent is scaled.
    void SetScale(Vec3 tentSize);

private:
    enum class Axis { X, Y, Z };
    struct ScalePair {
        static void Describe(TypeBuilder<ScalePair>& type);

        Axis scaleAxis = Axis::X;  // of the tent
        Axis forAxis = Axis::X;    // of the tape
    };

    float defaultScale = 2;
    std::vector<ScalePair> scalePair;
    bool fixScale = false;  // keeps its shape, too
};

}  // namespace Tolvar::SDK
