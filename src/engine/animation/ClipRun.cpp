/*
 * Moves clips along in time and collects the events that they pass, to be fired in a separate
 * step. Advance adds to `passed` for one run after another, and Call works through that list.
 * Fired entries stay in it until the first Advance of a later frame, which is how a repeat within
 * the frame is recognised.
 */
#include "engine/animation/ClipRun.h"

#include <algorithm>

#include "engine/log/Log.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"
#include "engine/types/Operation.h"

namespace Engine {

float ClipRun::TimeInClip() const {
    if (!clip) return 0;
    const double length = clip->Length();
    // At 5 seconds in a clip of 2, a looping run is at 1 and any other stays at 2. A looping clip
    // of length 0 takes the second branch, because fmod by 0 is NaN.
    return static_cast<float>(Loops() && length > 0 ? std::fmod(time, length) : std::min(time, length));
}

void ClipEvents::Advance(ClipRun& run, double seconds) {
    if (frame != Time::FrameNumber()) {
        passed.erase(passed.begin(), passed.begin() + static_cast<std::ptrdiff_t>(called));
        called = 0;
        frame = Time::FrameNumber();
    }
    const double from = run.time;
    const float start = run.TimeInClip();
    run.time += seconds;
    const bool wasFresh = std::exchange(run.isFresh, false);
    if (!run.clip) return;

    const std::vector<AnimationClip::Event>& events = run.clip->Events();
    const double length = run.clip->Length();
    // A fresh run includes an event exactly at its start; a later run has already passed it.
    const auto first = wasFresh ? std::ranges::lower_bound(events, start, {}, &AnimationClip::Event::time)
                                : std::ranges::upper_bound(events, start, {}, &AnimationClip::Event::time);
    for (size_t n = 0; n < events.size(); ++n) {
        // Visit the events in playback order: the rest of this loop, then the next one.
        const size_t i = (n + static_cast<size_t>(first - events.begin())) % events.size();
        const double time = events[i].time;
        // Count the event's occurrences up to now and up to the last frame with the same formula, so that none is lost
        // or doubled.
        const auto count = [&](double now) {
            // When a loop of 2 seconds moves from 1.5 to 2.5, an event at 1.8 goes from no
            // occurrence to one and fires, then an event at 0.2 goes from one to two and fires as
            // well.
            if (now < time) return 0.0;
            return run.Loops() && length > 0 ? 1 + std::floor((now - time) / length) : 1.0;
        };
        const bool isAtStart = wasFresh && start == events[i].time;
        if (!isAtStart && count(run.time) == count(from)) continue;
        const Passed event{run.clip, i};
        if (std::ranges::find(passed, event) == passed.end()) passed.push_back(event);
    }
}

void ClipEvents::Call(SceneObject& player, const Event<const AnimationClip::Event&>& listeners) {
    while (called < passed.size()) {
        // The index moves on before the call, so that a nested Call continues with the next event
        // instead of repeating this one.
        const auto [clip, number] = passed[called++];
        if (!clip || player.IsDead()) continue;
        const AnimationClip::Event event = clip->Events()[number];
        const BoundOperation operation = BoundOperation::Find(FindPart(player, event.object), event.operation);
        if (operation) Guard(operation.owner, [&] { operation.Call(event.argument); });
        Guard(&player, [&] { listeners.Raise(event); });
    }
}

}  // namespace Engine
