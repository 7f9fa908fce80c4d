#pragma once

#include <vector>

#include "engine/scene/Component.h"

namespace Engine {

/// The base of components that are advanced in the animation step of each frame while they are enabled.
class Animated : public Component {
public:
    void OnEnable() override;
    void OnDisable() override;

    /// Advances all enabled components: state machines, clips, sequences, then tweens, each kind in order of enabling.
    static void AnimateAll();

protected:
    enum class Turn { StateMachines, Clips, Sequences, Tweens };

    explicit Animated(Turn turnInStep) : turn(turnInStep) {}
    /// Advances the animation by `seconds`.
    virtual void Animate(double seconds) = 0;
    /// Makes the current frame count as 0 seconds, so that the first pose is shown however long the frame takes.
    void NoteBeginning();

private:
    static inline std::vector<Animated*> running[4];

    Turn turn;
    uint64_t frameOfBeginning = 0;
};

}  // namespace Engine
