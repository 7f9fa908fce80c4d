/*
 * Runs a sequence on its own clock. Play copies the tracks and shows them at time 0, Animate moves
 * the clock and shows them again, and Stop lets each track undo its effects before it raises
 * OnStopped. Tracks find their targets through ObjectOf. Since a track may stop the player while
 * it is shown, `isPlaying` is checked again after such calls.
 */
#include "engine/animation/SequencePlayer.h"

#include "engine/log/Log.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Copier.h"
#include "engine/types/FieldTraits.h"

namespace Engine {

void SequencePlayer::Describe(TypeBuilder<SequencePlayer>& type) {
    type.Name("SequencePlayer")
        .Base<Component>()
        .Field("sequence", &SequencePlayer::sequence)
        .Field("bindings", &SequencePlayer::bindings)
        .Field("playOnEnable", &SequencePlayer::playOnEnable)
        .Operation("Play", &SequencePlayer::Play)
        .Operation("Pause", &SequencePlayer::Pause)
        .Operation("Stop", &SequencePlayer::Stop);
}

void SequencePlayer::SetSequence(Ref<Sequence> newSequence) {
    Stop();
    sequence = newSequence;
}

void SequencePlayer::Play() {
    isPaused = false;
    if (isPlaying || !sequence || !IsActiveAndEnabled()) return;
    isPlaying = true;
    playsOnce = false;
    time = 0;
    NoteBeginning();
    tracks.clear();
    for (const Shared<SequenceTrack>& track : sequence->Tracks()) {
        // The copies hold the playback state, so players that share a sequence don't disturb each
        // other.
        if (track) tracks.push_back(CopyOf(track));
    }
    Show(0);
}

void SequencePlayer::PlayOnce() {
    Play();
    // Set after Play, which clears the flag when it starts a new playback.
    playsOnce = true;
}

void SequencePlayer::Stop() {
    // Clearing the flag first makes a nested Stop call return here, so Leave and OnStopped run
    // once per playback.
    if (!std::exchange(isPlaying, false)) return;
    for (const Shared<SequenceTrack>& track : std::exchange(tracks, {})) Guard(this, [&] { track->Leave(); });
    OnStopped.Raise(*this);
}

void SequencePlayer::OnEnable() {
    Animated::OnEnable();
    if (playOnEnable) Play();
}

void SequencePlayer::OnDisable() {
    Animated::OnDisable();
    Stop();
}

void SequencePlayer::Animate(double seconds) {
    // Tracks take 0 seconds as a restart, so an empty step must not reach them.
    if (!IsPlaying() || seconds == 0) return;
    const double length = sequence ? sequence->Length() : 0;
    const bool loops = !playsOnce && sequence && sequence->Loops() && length > 0;
    const bool isAtEnd = time + seconds >= length;
    const double left = length - time;
    // The end is shown exactly before looping. With length 10, time 9.5 and a step of 0.75, the
    // tracks are shown at 10 after 0.5 seconds, then restart at 0.25.
    time = isAtEnd ? length : time + seconds;
    Show(isAtEnd ? left : seconds);
    if (!isAtEnd || !isPlaying) return;
    if (!loops) return Stop();
    time = std::fmod(seconds - left, length);
    Show(0);
}

// Any track may stop the player, or destroy it.
void SequencePlayer::Show(double seconds) {
    // This copy keeps the list and its tracks alive if a track calls Stop, which empties the
    // member.
    const auto playing = tracks;
    for (const Shared<SequenceTrack>& track : playing) {
        if (!isPlaying) return;
        Guard(this, [&] { track->Show(*this, time, seconds); });
    }
}

Ref<Object> SequencePlayer::Binding(const std::string& key) const {
    const auto found = bindings.find(key);
    return found != bindings.end() ? found->second : Ref<Object>();
}

SceneObject* SequencePlayer::ObjectOf(const std::string& key) const {
    // An unbound key means the player's own object, whereas a key whose bound object is gone must
    // not fall back to it.
    if (!bindings.contains(key)) return &GetObject();
    Object* bound = Binding(key).Get();
    if (const auto* component = Type::Cast<Component>(bound)) return &component->GetObject();
    return Type::Cast<SceneObject>(bound);
}

}  // namespace Engine
