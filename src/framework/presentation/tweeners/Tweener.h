#pragma once

#include "core/Core.h"
#include "engine/events/Event.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

/// The base of tweens that advance one step per frame until they reach an end. They can be reversed midway.
class Tweener : public Component {
public:
    static void Describe(TypeBuilder<Tweener>& type);

    void PlayForward() { Play(true); }
    void PlayReverse() { Play(false); }
    void Stop();
    /// Stops and rewinds to the beginning.
    virtual void ResetToBeginning();
    /// Stops and jumps to the forward end.
    virtual void SetToFinished();

    /// Returns whether it isn't running, which includes having been disabled midway.
    bool done() const { return !run.IsRunning(); }
    /// Returns true if the current or last run was forward.
    bool direction() const { return isForward; }
    /// Raised with the direction on reaching an end. A handler may start the reverse run.
    Event<bool> onFinished;

protected:
    // Advances one step. Returns true when the end is reached.

    virtual bool TweenForward() = 0;
    virtual bool TweenReverse() = 0;

private:
    void Play(bool forward);
    Routine<> TweenRoutine();

    RoutineRef<> run;
    bool isForward = false;
};

}  // namespace Tolvar::SDK
