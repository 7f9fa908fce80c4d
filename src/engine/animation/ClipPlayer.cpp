/*
 * Runs one clip at a time on an object, with at most one earlier clip fading out beside it. Play
 * and Queue lead to Begin, which resets the pose and shows it for the first time; after that,
 * Animate moves both runs on, shows their mix and turns to the queue. Events and OnEnded come last
 * in a step, because their handlers may stop the player or start another clip.
 */
#include "engine/animation/ClipPlayer.h"

#include <algorithm>

#include "engine/scene/SceneObject.h"
#include "engine/types/FieldTraits.h"

namespace Engine {

void ClipPlayer::Describe(TypeBuilder<ClipPlayer>& type) {
    type.Name("ClipPlayer")
        .Base<Component>()
        .Field("clips", &ClipPlayer::clips)
        .Field("clip", &ClipPlayer::clip)
        .Field("playOnEnable", &ClipPlayer::playOnEnable)
        .Field("speed", &ClipPlayer::speed)
        .Operation("Play", static_cast<void (ClipPlayer::*)()>(&ClipPlayer::Play))
        .Operation("Stop", &ClipPlayer::Stop);
}

Ref<AnimationClip> ClipPlayer::Find(std::string_view name) const {
    const auto found = clips.find(std::string(name));
    return found != clips.end() ? found->second : Ref<AnimationClip>();
}

void ClipPlayer::OnEnable() {
    Animated::OnEnable();
    if (playOnEnable && !IsPlaying()) Play();
}

void ClipPlayer::OnDisable() {
    Animated::OnDisable();
    Stop();
}

bool ClipPlayer::Play(Ref<AnimationClip> newClip, Manner manner) {
    if (!newClip || !IsActiveAndEnabled()) return false;
    queue.clear();
    Begin(newClip, manner);
    return true;
}

bool ClipPlayer::Queue(std::string_view name, Manner manner) {
    const Ref<AnimationClip> next = Find(name);
    if (!next || !IsActiveAndEnabled()) return false;
    if (!IsPlaying()) return Play(next, manner);
    queue.emplace_back(next, manner);
    return true;
}

void ClipPlayer::Stop() {
    current = last = {};
    queue.clear();
}

void ClipPlayer::Begin(Ref<AnimationClip> newClip, Manner manner) {
    // If nothing was playing, a fade has no old clip to mix with and rises from the rest values of
    // the pose.
    last = manner.fade > 0 ? current : ClipRun();
    current = {.clip = newClip, .loops = manner.loops};
    fadeLength = manner.fade;
    faded = 0;
    NoteBeginning();
    pose.Clear();
    // The next clip may be the longest, and a cross-fade mixes two.
    size_t tracks = 0;
    for (const auto& [name, any] : clips) tracks = std::max(tracks, any ? any->Tracks().size() : 0);
    pose.Reserve(2, 2 * tracks, 2 * tracks);
    ShowPose();
}

void ClipPlayer::ShowPose() {
    // Half a second into a fade of 2 seconds, the new clip weighs 0.25 and the old one 0.75. A
    // fade of 0 gives 1 at once, without a division.
    const float share = faded < fadeLength ? faded / fadeLength : 1;
    if (last.clip) pose.Mix(GetObject(), *last.clip, last.TimeInClip(), 1 - share);
    if (current.clip) pose.Mix(GetObject(), *current.clip, current.TimeInClip(), share);
    pose.EndLayer();
    pose.Show();
}

void ClipPlayer::Animate(double seconds) {
    if (!current.clip) return;
    events.Advance(current, seconds * speed);
    if (last.clip) events.Advance(last, seconds * speed);
    // The fade runs in plain seconds, while the clips follow `speed`.
    faded += static_cast<float>(seconds);
    if (faded >= fadeLength) last = {};

    const Ref<AnimationClip> shown = current.clip;
    const auto isAtEnd = [&] { return current.clip && !current.Loops() && current.time >= current.clip->Length(); };
    const bool isOver = isAtEnd();
    ShowPose();  // the last keys may switch this player off, which stops it
    // The end is checked anew, since ShowPose may have stopped the player or begun another clip.
    // Clearing `current` makes the next check fail, so front() is reached only with a queued clip.
    if (isAtEnd() && queue.empty()) current = {};
    if (isAtEnd()) {
        const auto [next, manner] = queue.front();
        queue.erase(queue.begin());
        // Play would clear the rest of the queue. Clips queued behind a looping one wait, because
        // a looping clip has no end.
        Begin(next, manner);
    }
    events.Call(GetObject(), OnEvent);
    if (isOver) OnEnded.Raise(shown);
}

}  // namespace Engine
