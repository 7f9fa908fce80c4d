#pragma once

#include "core/Core.h"
#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"

namespace Engine {
class SpriteView;
}  // namespace Engine

namespace Tolvar::SDK {

/// One marker of a PathIndicator's trail. It springs up when it is enabled.
class PathIndicatorNode final : public Component {
public:
    static void Describe(TypeBuilder<PathIndicatorNode>& type);

    /// Returns the opacity of the sprite, or 1 without one.
    float Alpha() const;
    void SetAlpha(float alpha);

    /// Destroys the marker's object after `seconds`. It shrinks away during the last half second.
    void DestroyIn(float seconds);
    /// Stops the scale animation, at its final scale if `complete` is set.
    void KillTween(bool complete);

    void OnEnable() override;
    void OnDisable() override { KillTween(false); }

private:
    Routine<> Scale(Vec3 from, float seconds, float (*ease)(float));
    Routine<> ShrinkAfter(float seconds);

    Ref<SpriteView> sprite;

    RoutineRef<> scaleTween;
    Vec3 finalScale;
};

}  // namespace Tolvar::SDK
