/*
 * Tracks a voice's place in its clip and its membership in the device's list of playing voices.
 * Join enters the list; Leave silences the voice and removes it, so `device` is non-null just
 * while the voice is listed. Run uses up the wait first, then advances `time`, and wraps or stops
 * at the end.
 */
#include "engine/sound/Voice.h"

#include <cmath>
#include <utility>

#include "engine/sound/SoundDevice.h"
#include "engine/types/Type.h"

namespace Engine {

void VoiceSettings::Describe(TypeBuilder<VoiceSettings>& type) {
    type.Field("volume", &VoiceSettings::volume)
        .Field("pitch", &VoiceSettings::pitch)
        .Field("pan", &VoiceSettings::pan)
        .Field("spatialShare", &VoiceSettings::spatialShare)
        .Field("minDistance", &VoiceSettings::minDistance)
        .Field("maxDistance", &VoiceSettings::maxDistance)
        .Field("rollOff", &VoiceSettings::rollOff)
        .Field("loop", &VoiceSettings::loop);
}

void Voice::SetClip(Ref<const SoundClip> newClip) {
    if (newClip == clip) return;
    Stop();
    clip = newClip;
}

void Voice::Play(double delay) {
    if (!clip) return;
    // Leaving first keeps a restarted voice from being listed twice.
    Leave();
    time = firstTime;
    wait = std::max(delay, 0.0);
    Join();
}

void Voice::PlayAt(double clock) { Play(clock - SoundDevice::Current().Clock()); }

void Voice::MoveStart(double clock) {
    if (wait <= 0) return;
    wait = std::max(clock - SoundDevice::Current().Clock(), 0.0);
    if (device != nullptr) device->Silence(*this);
}

void Voice::PlayOnce(Ref<const SoundClip> other, float otherVolume) const {
    Voice& voice = SoundDevice::Current().SpareVoice();
    static_cast<VoiceSettings&>(voice) = *this;
    voice.volume *= otherVolume;
    voice.loop = false;
    voice.SetClip(other);
    voice.Play();
}

void Voice::Pause() {
    if (!IsPlaying()) return;
    Leave();
    paused = true;
}

void Voice::Resume() {
    if (paused) Join();
}

void Voice::Stop() {
    Leave();
    paused = false;
    // This also forgets a position set with SetTime, so that one must be set after Stop, or after
    // SetClip with another clip.
    time = firstTime = wait = 0;
}

void Voice::SetTime(double seconds) {
    time = firstTime = std::max(seconds, 0.0);
    if (device == nullptr) return;
    device->Silence(*this);
    startsLate = device->FollowsCard();
}

double Voice::ClockAt(double seconds) const {
    // At clock 10 with 2 seconds to wait, time 0 and pitch 2, position 6 is reached at 10 + 2 + 6
    // / 2 = 15.
    return SoundDevice::Current().Clock() + wait + (seconds - time) / Speed();
}

void Voice::Join() {
    paused = false;
    device = &SoundDevice::Current();
    startsLate = device->FollowsCard();
    device->playing.push_back(this);
}

void Voice::Leave() {
    if (device == nullptr) return;
    device->Silence(*this);
    std::erase(device->playing, this);
    device = nullptr;
}

void Voice::Run(double seconds) {
    const double waited = std::min(wait, seconds);
    wait -= waited;
    // A late start skips one advance. Otherwise, a wait of 0.01 in a step of 0.03 leaves 0.02
    // seconds of playback.
    if (!std::exchange(startsLate, false)) time += (seconds - waited) * Speed();

    // Half a sample may be lost in rounding.
    const double length = clip ? clip->Length() - 0.5 / clip->Rate() : 0;
    if (time < length) return;
    // Stop erases this voice from `device->playing`, which a loop over that list must allow for.
    if (loop && clip)
        time = std::fmod(time, clip->Length());
    else
        Stop();
}

}  // namespace Engine
