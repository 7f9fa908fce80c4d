#pragma once

#include "core/Core.h"
#include "engine/events/Event.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

/// Moves something by a step a frame until it has come to either end. Told to turn round on its way, it does so where
/// it is.
class Tweener : public Component {
public:
    static void Describe(TypeBuilder<Tweener>& type);

    void PlayForward() { Play(true); }
    void PlayReverse() { Play(false); }
    void Stop();
    /// Stops, back at the beginning.
    virtual void ResetToBeginning();
    /// Stops, at the end of the way forward.
    virtual void SetToFinished();

    /// Whether it rests, also because it was switched off on its way.
    bool done() const { return !run.IsRunning(); }
    /// Whether it goes forward, or did the last time.
    bool direction() const { return isForward; }
    /// Raised with the direction when it has come to that end. A handler may let it turn round.
    Event<bool> onFinished;

protected:
    // One step; true at the end.

    virtual bool TweenForward() = 0;
    virtual bool TweenReverse() = 0;

private:
    void Play(bool forward);
    Routine<> TweenRoutine();

    RoutineRef<> run;
    bool isForward = false;
};

}  // namespace Tolvar::SDK
