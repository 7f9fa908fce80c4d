#pragma once

#include <vector>

#include "engine/scene/Component.h"

namespace Engine {

/// A component that moves something in the animation step of each frame, as long as it is on.
class Animated : public Component {
public:
    void OnEnable() override;
    void OnDisable() override;

    /// Animates all that are on: state machines, clips, sequences, then tweens, each kind in order of enabling.
    static void AnimateAll();

protected:
    enum class Turn { StateMachines, Clips, Sequences, Tweens };

    explicit Animated(Turn turnInStep) : turn(turnInStep) {}
    /// So many seconds further.
    virtual void Animate(double seconds) = 0;
    /// Something begins now, so this frame passes in 0 seconds: the beginning is seen too, however long the frame is.
    void NoteBeginning();

private:
    static inline std::vector<Animated*> running[4];

    Turn turn;
    uint64_t frameOfBeginning = 0;
};

}  // namespace Engine
