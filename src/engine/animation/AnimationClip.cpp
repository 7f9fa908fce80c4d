/*
 * Registers the content fields of clips, prepares a filled clip for playback by deriving its end
 * and ordering its events, and finds the objects that tracks and events name.
 */
#include "engine/animation/AnimationClip.h"

#include <algorithm>

#include "engine/scene/SceneObject.h"
#include "engine/types/FieldTraits.h"

namespace Engine {

void AnimationClip::Track::Describe(TypeBuilder<Track>& type) {
    type.Field("object", &Track::object)
        .Field("field", &Track::field)
        .Field("curve", &Track::curve)
        .Field("steps", &Track::steps);
}

void AnimationClip::Event::Describe(TypeBuilder<Event>& type) {
    type.Field("time", &Event::time)
        .Field("object", &Event::object)
        .Field("operation", &Event::operation)
        .Field("argument", &Event::argument)
        .Field("audioPath", &Event::audioPath)
        .Field("volume", &Event::volume);
}

void AnimationClip::Describe(TypeBuilder<AnimationClip>& type) {
    type.Name("AnimationClip")
        .Base<Asset>()
        .Field("length", &AnimationClip::length)
        .Field("loops", &AnimationClip::loops)
        .Field("tracks", &AnimationClip::tracks)
        .Field("events", &AnimationClip::events);
}

// Starts again from 0, so that a second filling keeps nothing of the old end. With a last key at
// 2, a last step at 3 and an event at 2.5, `end` is 3.
void AnimationClip::OnFilled() {
    end = 0;
    for (const Track& track : tracks) {
        end = std::max(end, track.curve.End());
        for (const auto& [time, target] : track.steps) end = std::max(end, time);
    }
    // ClipEvents searches the events by bisection, which needs this order. Events with equal times
    // keep their listed order.
    std::ranges::stable_sort(events, {}, &Event::time);
    if (!events.empty()) end = std::max(end, events.back().time);
}

SceneObject* FindPart(SceneObject& player, std::string_view path) {
    return path.empty() ? &player : player.Descendant(path).Get();
}

}  // namespace Engine
