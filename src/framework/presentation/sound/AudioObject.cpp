/*
 * Plays one sound through two tracks, from its first clip to its end. Sound gets an object from
 * Make and hands it to PlaySubItem, which fills the primary track through SetUp and starts it
 * through Play. From then on OnUpdate advances the object's own clock, schedules the next clip of
 * a sequence on the other track, starts a clip's closing fade and ends the object once no voice
 * plays. Stop, FadeOut and Pause with a fade just set flags and faders, which HasFadedOut acts on
 * in a later update. Volumes are kept as loudness, and ApplyVolumes turns them into amplitude.
 */
#include "presentation/sound/AudioObject.h"

#include <cmath>

#include "engine/chance/Random.h"
#include "engine/log/Log.h"
#include "engine/pools/Pool.h"
#include "engine/routines/Routines.h"
#include "engine/scene/Scene.h"
#include "engine/sound/SoundDevice.h"

namespace Tolvar::SDK {

namespace {

// Maps perceived loudness to amplitude: half as loud needs much less than half the amplitude.
constexpr float VolumePower = 1.6f;

double Clock() { return SoundDevice::Current().Clock(); }

/// Returns the pool of the active scene. Each scene has its own, because sounds end with the scene in which they began.
Pool& SoundPool() {
    constexpr std::string_view Name = "SoundObjects";
    const Ref<Scene> scene = Scenes::Active();
    for (Component* pool : Type::Of<Pool>().Living()) {
        // The pools of other scenes have the same name, so the scene must match too.
        if (pool->Name() == Name && pool->GetObject().GetScene() == scene) return static_cast<Pool&>(*pool);
    }
    return SceneObject::Create(std::string(Name)).Add<Pool>();
}

// Returns a random offset between -range and range. A zero range draws nothing from the shared
// generator.
float Spread(float range) { return range != 0 ? Random::Shared().Between(-range, range) : 0; }

}  // namespace

void AudioObject::Describe(TypeBuilder<AudioObject>& type) {
    type.Name("Tolvar.SDK.AudioObject").Base<Component>().Field("sound", &AudioObject::designed);
}

// For example, a volume of 0.5 becomes 0.5^1.6, about 0.33.
float AudioObject::TransformVolume(float volume) { return std::pow(volume, VolumePower); }
// FadeFactor uses this to cancel the power that ApplyVolumes applies later.
float AudioObject::InverseTransformVolume(float heard) { return std::pow(heard, 1 / VolumePower); }
// Twelve semitones double the frequency: 12 gives 2, 0 gives 1 and -12 gives 0.5.
float AudioObject::TransformPitch(float semitones) { return std::exp2(semitones / 12); }
// The factor must be above 0, because the logarithm of 0 is minus infinity.
float AudioObject::InverseTransformPitch(float factor) { return 12 * std::log2(factor); }

// Returns a position in the clip, not a duration. Without a sound record the whole clip counts,
// and without a clip the result is 0.
double AudioObject::Track::End() const {
    if (sound) return SubItem()->End();
    return voice.Clip() ? voice.Clip()->Length() : 0;
}

// Starting ------------------------------------------------------------------------------------------------------------

AudioObject& AudioObject::Make(const SoundCategory& category, const SoundCall& call, bool mayReuse) {
    // The category must have a template. Both callers in Sound check that first.
    const AudioObject& prefab = *category.AudioObjectPrefab();
    if (!mayReuse || !category.UsePooledSoundObjects()) {
        SceneObject& object = prefab.GetObject().Spawn(call.parent);
        if (call.position) object.SetPosition(*call.position);
        return *object.Find<AudioObject>();
    }
    Pool& pool = SoundPool();
    SceneObject& object = pool.TakeCopyOf(prefab.GetObject(), {.parent = call.parent, .position = call.position});
    AudioObject& made = object.FindOrAdd<AudioObject>();  // a reused object has lost the one of its last sound
    // A newly added component has default settings, so it takes over those of the template.
    made.designed = prefab.designed;
    // DestroyAudioObject returns the scene object to this pool. Without a pool it destroys the
    // object.
    made.pool = &pool;
    return made;
}

void AudioObject::SetUp(const Ref<const SoundCategory>& category, const SoundClip& clip, float volume, double place) {
    ownCategory = category;
    Track& track = Primary();
    track.volume = volume;
    // Replaces just the VoiceSettings part of the voice. Values that belong to one sound, such as
    // its pitch, must therefore be set after SetUp, or the template could overwrite them.
    static_cast<VoiceSettings&>(track.voice) = designed;
    track.voice.SetClip(&clip);
    track.voice.SetTime(place);
    GetObject().SetName("SoundObject:" + clip.Name());
}

// `volume` already contains the factor from the play call. The factor is also stored by itself, so
// that volumeItem can divide it out and the next clips of a sequence can use it again. `sequence`
// is cleared here, and Sound::Play sets it again after this call if the sound is a sequence.
void AudioObject::PlaySubItem(Sound& sound, int index, float volume, const SoundCall& call) {
    Track& track = Primary();
    sequence = nullptr;
    track.sound = &sound;
    track.subItem = static_cast<size_t>(index);
    volumeFromScriptCall = call.volume;
    const Sound::AudioSubItem& item = *track.SubItem();
    Random& random = Random::Shared();
    // A random start replaces the one from the call. If Length() is 5 and the draw is 0.4, `start`
    // is 2, and with a clipStartTime of 1 the voice begins 3 seconds into the clip.
    const double start = item.randomStartPosition ? random.UnitBelowOne() * item.Length() : call.startTime;
    SetUp(&sound.Settings(), *item.clip, volume, start + item.clipStartTime);

    // The two random ranges add up: 1 + 1 shifts the pitch by up to 2 semitones either way, a
    // factor between about 0.89 and 1.12.
    track.voice.pitch = TransformPitch(item.pitchShift + Spread(item.randomPitch + sound.loopSequenceRandomPitch));
    track.voice.pan = item.pan2D;
    track.voice.spatialShare = sound.spatialBlend;
    track.voice.loop = sound.loop == Sound::LoopMode::LoopSubitem;

    // All delays add up, and they also postpone a start that was scheduled by clock.
    const double wait = call.delay + sound.delay + item.delay + random.UnitBelowOne() * item.randomDelay;
    if (call.clock) {
        PlayScheduled(*call.clock + wait);
    } else {
        Play(wait);
    }
    if (item.fadeIn <= 0) return;
    // This has to follow Play, which replaces the fader. The volumes are applied again because
    // Play has set them without the fade.
    track.fader.FadeIn(item.fadeIn, StartTime(track), false);
    ApplyVolumes();
}

// A clock value in the past gives a negative delay. Play then records the current time as the
// start.
void AudioObject::PlayScheduled(double clock) { Play(clock - Clock()); }

void AudioObject::Play(double delay) {
    Track& track = Primary();
    if (!track.voice.Clip()) return Log::Error("audio.clip == null in {}", Name());
    track.voice.Play(delay);
    // The object's own clock runs on when another sound is played through it, so the new fader
    // starts at the current `time`, not at 0.
    track.fader = AudioFader(time);
    track.endsWithFadeOut = false;
    // Clearing stopRequested matters when a sound is played through an object that was being
    // stopped: the old request would end the new sound.
    isPaused = pausesAfterFadeOut = stopRequested = false;
    playTime = time;
    // The next update counts from here, so time before this call isn't added to `time`.
    clockBefore = Clock();
    startClock = clockBefore + std::max(delay, 0.0);
    ApplyVolumes();
}

void AudioObject::PlayNow(std::string_view otherID, double delay, float volume, double startTime) {
    const Ref<Sound> other = Sound::GetAudioItem(otherID);
    if (!other) return Log::Warning("Audio item with name '{}' does not exist", otherID);
    // With -1 as the last index, the sequential pick modes begin with the first sub-item, because
    // the next index is (-1 + 1) % count = 0.
    lastChosenSubItemIndex = -1;
    loopSequenceCount = 0;
    isFinishing = false;
    other->PlayThrough(*this, {.volume = volume, .delay = delay, .startTime = startTime});
}

Ref<AudioObject> AudioObject::PlayAfter(std::string_view otherID, double extraDelay, float volume, double startTime) {
    const Ref<Sound> other = Sound::GetAudioItem(otherID);
    return other ? other->PlayAfter(*this, extraDelay, {.volume = volume, .startTime = startTime}) : nullptr;
}

// While it plays ------------------------------------------------------------------------------------------------------

void AudioObject::OnUpdate() {
    // Until something is played no voice is active, and the code below would end the object at
    // once.
    if (startClock < 0) return;
    // The clock is read even while paused, so that the length of the pause is dropped instead of
    // being added to `time` on resuming.
    const double clock = Clock(), passed = clock - std::exchange(clockBefore, clock);
    // During the fade-out before a pause the object still updates, or the fade would never finish.
    if (IsPaused(false)) return;
    time += passed;
    for (Track& track : tracks) track.fader.time = time;

    // This comes before the check for silence. If a long frame has let the clip run out, the
    // sequence still goes on instead of ending.
    if (IsNextDue()) PlayNextInSequence();
    if (!IsPlaying()) return End();
    for (Track& track : tracks) {
        if (!track.voice.IsPlaying()) continue;
        EndClipInTime(track);
        // End may destroy this object, so nothing may use it afterwards.
        if (HasFadedOut(track)) return End();
    }
}

// Starts the closing fade once the real time left is no longer than the fade. With a fadeOut of
// 0.5 and an end at 3 seconds, that is at 2.5 seconds for normal pitch. An item with a
// clipStopTime but no fade also passes, because the voice isn't told where to stop.
void AudioObject::EndClipInTime(Track& track) const {
    const Sound::AudioSubItem* item = track.SubItem();
    if (item == nullptr || (item->fadeOut <= 0 && item->clipStopTime <= 0)) return;
    if (track.voice.loop || track.fader.isFadingOutOrScheduled()) return;
    if (track.voice.ClockAt(track.End()) - Clock() > item->fadeOut) return;
    track.fader.FadeOut(item->fadeOut);
    // Marks the fade as the clip's own: HasFadedOut then stops one voice, not the sound, and
    // IsNextDue still lets the sequence go on.
    track.endsWithFadeOut = true;
}

// Returns true if the fade-out ends the whole sound.
bool AudioObject::HasFadedOut(Track& track) {
    if (!track.fader.isFadingOutComplete()) return false;
    // The order decides between competing wishes: a stop request wins over a pause. If neither a
    // stop nor a pause is wanted, the sound stays alive in silence.
    if (track.endsWithFadeOut) {
        track.voice.Stop();
    } else if (stopRequested || (stopAfterFadeOut && !pausesAfterFadeOut)) {
        StopNow();
        return true;
    } else if (pausesAfterFadeOut) {
        PauseNow();
    }
    return false;
}

// A sound that fades out through FadeOut alone still raises the event, as only Stop sets
// stopRequested. If a handler has started something on this object, a voice is playing again and
// the object stays.
void AudioObject::End() {
    if (!stopRequested) {
        completelyPlayedDelegate.Raise(*this);
        if (IsPlaying()) return;
    }
    DestroyAudioObject();
}

void AudioObject::DestroyAudioObject() {
    StopNow();
    if (!pool) return GetObject().Destroy();
    // The pool and the scene object are held in locals, because this component's members must not
    // be used after DestroyNow.
    const Ref<Pool> home = pool;
    SceneObject& object = GetObject();
    DestroyNow();  // only the component, so that nobody mistakes the object's next sound for this one
    home->Return(object);
}

void AudioObject::OnDisable() {
    StopNow();
    // If its parent is being deactivated, the object doesn't return to the pool, because it can't be moved now.
    if (!GetObject().IsActiveInScene()) GetObject().Destroy();
}

// Sequences -----------------------------------------------------------------------------------------------------------

// Once its last clip loops, the sequence is over.
bool AudioObject::IsInLoopSequence() const {
    // In the other modes a looping voice is either the last clip or the one held before the outro.
    // FinishSequence clears its loop flag.
    return sequence && (sequence->Loop() == Sound::LoopMode::LoopSequence || !Primary().voice.loop);
}

// The next clip is scheduled about a second early, so that it starts on time. After a very long frame it may be late.
bool AudioObject::IsNextDue() const {
    const Track& track = Primary();
    // A fade of the whole sound rules out another clip, but a clip's closing fade doesn't.
    const bool isLeaving = track.fader.isFadingOutOrScheduled() && !track.endsWithFadeOut;
    // The next clip needs the other track, so that one must be silent first.
    if (stopRequested || isLeaving || IsSecondaryPlaying() || !IsInLoopSequence()) return false;
    // The current clip must have started. With an overlap of 0.5 the next one is due when less
    // than 1.5 seconds remain, a second before it has to sound.
    return scheduledPlayingAtDspTime() < 0 && timeUntilEnd() < std::max(sequence->loopSequenceOverlap, 0.0f) + 1;
}

void AudioObject::PlayNextInSequence() {
    // Playing the next clip changes both members: PlaySubItem clears `sequence`, and Sound::Play
    // sets audioID to the sequence, which may be nested in the sound that was requested.
    const Ref<Sound> whole = audioID, sound = sequence;
    const int number = loopSequenceCount, given = sound->loopSequenceCount;
    const int count = given >= 1 ? given : static_cast<int>(sound->SubItems().size());
    const bool hasOutro = sound->Loop() == Sound::LoopMode::IntroLoopOutroSequence;
    // While finishing, just the outro may follow, and only from the clip before it. With 4 clips
    // that is number 2, when three have been played.
    if (isFinishing && !(hasOutro && number > count - 3 && number < count - 1)) return;
    // `number + 1` clips have been played so far, so a given count of 3 ends the sequence at
    // number 2.
    if (given >= 1 && given <= number + 1) return;

    // For example, a random delay of 2 with a draw of 0.25 and an overlap of 0.5 gives 0, a start
    // exactly at the end.
    const double gap = Random::Shared().UnitBelowOne() * sound->loopSequenceRandomDelay - sound->loopSequenceOverlap;
    const double start = Clock() + timeUntilEnd() + gap;
    // The tracks swap after timeUntilEnd was read, because it looks at the primary one.
    primary = 1 - primary;
    sound->PlayThrough(*this, {.volume = volumeFromScriptCall, .clock = start});
    audioID = whole;
    ++loopSequenceCount;
    // The clip just scheduled is number + 2 in order. With 4 clips the last is reached at number
    // 2, and the one before the outro at number 1.
    const bool isLast = sound->Loop() == Sound::LoopMode::PlaySequenceAndLoopLast && count <= number + 2;
    const bool isBeforeOutro = hasOutro && !isFinishing && count <= number + 3;
    if (isLast || isBeforeOutro) Primary().voice.loop = true;
}

void AudioObject::FinishSequence() {
    if (isFinishing || !sequence) return;
    isFinishing = true;
    // Without the loop flag the clip plays to its end, and PlayNextInSequence then decides whether
    // an outro follows.
    if (sequence->Loop() != Sound::LoopMode::LoopSequence) Primary().voice.loop = false;
}

// Fading, pausing and ending ------------------------------------------------------------------------------------------

float AudioObject::OwnFadeOut(float length) const {
    if (length >= 0) return length;
    // A bare clip has no fade-out of its own, so Stop without arguments cuts it off at once.
    return subItem() != nullptr ? subItem()->fadeOut : 0;
}

void AudioObject::FadeIn(float length) {
    for (Track& track : tracks) {
        if (track.endsWithFadeOut) continue;
        track.fader.FadeIn(length, StartTime(track), !stopAfterFadeOut || pausesAfterFadeOut);
    }
    // A fade-in withdraws a stop request only if the sound is meant to outlive its fade-outs.
    stopRequested &= stopAfterFadeOut;
    ApplyVolumes();
}

void AudioObject::FadeOut(float length, float startToFadeTime) {
    length = OwnFadeOut(length);
    if (length <= 0 && startToFadeTime <= 0 && stopAfterFadeOut && !pausesAfterFadeOut) return StopNow();
    for (Track& track : tracks) {
        // A silent track gets no fade, since there is nothing on it to end.
        if (track.voice.IsPlaying()) track.fader.FadeOut(length, startToFadeTime);
    }
}

void AudioObject::Stop(float fadeOutLength, float startToFadeTime) {
    if (startToFadeTime > 0 && !IsPaused(false)) {
        // Until the delay is over, stopRequested stays unset and the sound goes on as usual,
        // including its sequence.
        Start(StopLater(fadeOutLength, startToFadeTime));
        return;
    }
    stopRequested = true;
    fadeOutLength = OwnFadeOut(fadeOutLength);
    // A paused object isn't updated, so a fade would never advance. It is stopped directly.
    if (IsPaused(false) || fadeOutLength <= 0) return StopNow();
    FadeOut(fadeOutLength);
}

Routine<> AudioObject::StopLater(float fadeOutLength, float seconds) {
    co_await RealSeconds(seconds);
    Stop(fadeOutLength);
}

// The next update finds it silent and ends it.
void AudioObject::StopNow() {
    for (Track& track : tracks) {
        track.voice.Stop();
        track.fader = AudioFader(time);
    }
    // Without this, OnUpdate would return early for a paused object and never end it.
    isPaused = pausesAfterFadeOut = false;
}

void AudioObject::Pause(float fadeOutLength) {
    if (isPaused) return;
    isPaused = true;
    if (fadeOutLength <= 0) return PauseNow();
    // Tells HasFadedOut to pause rather than stop when the fade is over.
    pausesAfterFadeOut = true;
    FadeOut(fadeOutLength);
}

void AudioObject::PauseNow() {
    for (Track& track : tracks) {
        track.voice.Pause();
        // Drops the fade that led to the pause, so that the sound isn't silent on resuming. A
        // clip's closing fade is kept.
        if (pausesAfterFadeOut && !track.endsWithFadeOut) track.fader = AudioFader(time);
    }
    pausesAfterFadeOut = false;
}

void AudioObject::Unpause(float fadeInLength) {
    if (!isPaused) return;
    for (Track& track : tracks) track.voice.Resume();
    // Ends a fade-out that was to lead to the pause, too.
    if (fadeInLength > 0 || pausesAfterFadeOut) FadeIn(fadeInLength);
    // Cleared last, because FadeIn still reads pausesAfterFadeOut.
    isPaused = pausesAfterFadeOut = false;
}

// Volume --------------------------------------------------------------------------------------------------------------

void AudioObject::SetVolume(float newVolume) {
    const float categoryVolume = CategoryVolume();
    // Divides so that volume() returns the new value: 0.4 in a category at 0.5 is stored as 0.8. A
    // category at 0 can't be divided out, so the value is stored as it is.
    for (Track& track : tracks) track.volume = categoryVolume > 0 ? newVolume / categoryVolume : newVolume;
    ApplyVolumes();
}

// For example, a stored 0.4 from a call with volume 0.5 gives 0.8. A call volume of 0 is left in.
float AudioObject::volumeItem() const {
    return volumeFromScriptCall > 0 ? Primary().volume / volumeFromScriptCall : Primary().volume;
}

void AudioObject::SetVolumeItem(float newVolume) {
    for (Track& track : tracks) track.volume = newVolume * volumeFromScriptCall;
    ApplyVolumes();
}

float AudioObject::TotalWithoutFade(const Track& track) const {
    return Sound::SoundMuted() ? 0 : CategoryVolume() * track.volume * Sound::MasterVolume();
}

// An equal-power fade needs the sine as amplitude, but ApplyVolumes raises the result to a power.
// The inverse cancels that: at 0.5 the sine is 0.707, the factor about 0.805, and 0.805^1.6 is
// 0.707 again. Two such sounds crossing halfway add up to full power.
float AudioObject::FadeFactor(const Track& track) const {
    const float factor = track.fader.Get();
    if (factor == 1 || !ownCategory || !ownCategory->EqualPowerCrossfade()) return factor;
    return InverseTransformVolume(std::sin(factor * Pi / 2));
}

void AudioObject::ApplyVolumes() {
    const Vec3 position = GetObject().Position();
    for (Track& track : tracks) {
        if (!track.voice.IsPlaying()) continue;
        // The voice has no link to the scene object, so its position is copied here to follow it.
        track.voice.position = position;
        track.voice.volume = TransformVolume(TotalWithoutFade(track) * FadeFactor(track));
    }
}

// Times ---------------------------------------------------------------------------------------------------------------

double AudioObject::clipLength() const { return Primary().End() - Primary().Start(); }
double AudioObject::audioTime() const { return Primary().voice.Time() - Primary().Start(); }
void AudioObject::SetAudioTime(double seconds) { Primary().voice.SetTime(seconds + Primary().Start()); }

double AudioObject::timeUntilEnd() const {
    const Track& track = Primary();
    return track.voice.IsPlaying() ? track.voice.ClockAt(track.End()) - Clock() : 0;
}

// For a voice still waiting, the remaining wait is added to the object's clock. At time 10 with
// half a second to go the result is 10.5, so the fade begins with the sound.
double AudioObject::StartTime(const Track& track) const {
    return time + std::max(track.voice.ClockAt(track.voice.Time()) - Clock(), 0.0);
}

double AudioObject::scheduledPlayingAtDspTime() const {
    const Voice& voice = Primary().voice;
    const double start = voice.ClockAt(voice.Time());
    return voice.IsPlaying() && start > Clock() ? start : -1;
}

void AudioObject::SetScheduledPlayingAtDspTime(double clock) {
    Primary().voice.MoveStart(clock);
    // Sound compares start times to find the oldest instance, so this one must move along.
    startClock = clock;
}

}  // namespace Tolvar::SDK
