#pragma once

#include <array>

#include "world/bubbles/Bubble.h"

namespace Engine {
class Sprite;
class SpriteView;
}  // namespace Engine

namespace Tolvar::SDK {

/// A balloon that rises from its group, and on and on.
class BalloonBubble final : public Bubble {
public:
    static void Describe(TypeBuilder<BalloonBubble>& type);

    /// Another one, from the beginning.
    void Reset();
    /// It stays where it is, as a mere picture.
    void StopBaloon();

private:
    Routine<> Rise();

    std::array<Ref<Sprite>, 3> sprite;
    Ref<SpriteView> image;
    RoutineRef<> rise;
};

}  // namespace Tolvar::SDK
