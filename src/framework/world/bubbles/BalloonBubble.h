#pragma once

#include <array>

#include "world/bubbles/Bubble.h"

namespace Engine {
class Sprite;
class SpriteView;
}  // namespace Engine

namespace Tolvar::SDK {

/// A balloon that repeatedly rises from its group.
class BalloonBubble final : public Bubble {
public:
    static void Describe(TypeBuilder<BalloonBubble>& type);

    /// Restarts the balloon's rise.
    void Reset();
    /// Stops the balloon at its current position.
    void StopBaloon();

private:
    Routine<> Rise();

    std::array<Ref<Sprite>, 3> sprite;
    Ref<SpriteView> image;
    RoutineRef<> rise;
};

}  // namespace Tolvar::SDK
