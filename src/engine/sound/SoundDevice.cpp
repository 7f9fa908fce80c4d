/*
 * Advances the playing voices each frame and shares a limited number of output channels among the
 * loudest. With a card, time follows the card's clock; otherwise it follows the frames, and a
 * recording is rendered before the voices move on. Devices cover each other like a stack, so they
 * must be destroyed in reverse order of creation.
 */
#include "engine/sound/SoundDevice.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>
#include <utility>

#include "engine/frame/Application.h"
#include "engine/log/Log.h"
#include "engine/sound/SoundOutput.h"
#include "engine/sound/Voice.h"

namespace Engine {

namespace {

/// The maximum number of audible voices. The remaining channels fade out voices displaced by louder ones.
constexpr size_t MostHeard = SoundOutput::Channels * 3 / 4;

// Without a card the output is null, FollowsCard answers false and the voices advance by frame
// time.
std::unique_ptr<SoundOutput> OpenCard(double clock) {
    try {
        return std::make_unique<SoundOutput>(false, clock);
    } catch (const std::runtime_error& error) {
        Log::Info("Nothing will be heard: {}", error.what());
        return nullptr;
    }
}

// With distances from 2 to 10, a sound at 6 has a loudness of 2/6 with natural roll-off and
// (10-6)/(10-2) = 0.5 otherwise. Beyond 10, natural roll-off stays at 0.2 instead of reaching 0.
// If both limits are equal, the result is 1 and nothing is divided by zero.
float LoudnessAt(float distance, const VoiceSettings& settings) {
    const float nearest = std::max(settings.minDistance, 0.01f), farthest = std::max(settings.maxDistance, nearest);
    const float away = Clamp(distance, nearest, farthest);
    if (settings.rollOff == RollOff::Natural) return nearest / away;
    return away > nearest ? (farthest - away) / (farthest - nearest) : 1;
}

Tone ToneOf(const VoiceSettings& settings, const std::optional<Listener>& listener) {
    Tone tone{0, Clamp(settings.pan, -1, 1), 1 - settings.spatialShare, settings.Speed(), settings.loop};
    if (!listener) return tone;
    tone.volume = settings.volume * (settings.group ? settings.group->volume : 1);
    if (settings.spatialShare > 0) {
        const Vec3 way = settings.position - listener->position;
        const float distance = way.Length();
        // Limit the panning of nearby sounds, so that they don't jump from one ear to the other.
        const float side = Dot(way, listener->rotation * Right) / std::max({distance, settings.minDistance, 0.01f});
        // A share of 0.5 applies half of the attenuation: a loudness of 0.4 becomes a factor of
        // 0.7.
        tone.volume *= Lerp(1, LoudnessAt(distance, settings), settings.spatialShare);
        tone.side = Clamp(Lerp(tone.side, side, settings.spatialShare), -1, 1);
    }
    return tone;
}

}  // namespace

SoundDevice::SoundDevice(Kind newKind) : covered(current), kind(newKind) {
    if (kind == Kind::Card) output = OpenCard(clock);
    if (kind == Kind::Memory) output = std::make_unique<SoundOutput>(true, clock);
    current = this;
}

// The loop relies on Stop taking the voice off `playing`. The output still exists here, since
// members are destroyed after the body.
SoundDevice::~SoundDevice() {
    while (!playing.empty()) playing.back()->Stop();
    current = covered;
}

SoundDevice& SoundDevice::Current() {
    // The constructor makes the new device `current`, so the return below is valid.
    if (current == nullptr) static SoundDevice silent(Kind::None);
    return *current;
}

void SoundDevice::Pause() {
    // The output is paused just once, however many frames call this during a pause.
    if (std::exchange(volume, 0.0f) > 0 && output) output->Pause();
}

void SoundDevice::FadeIn(double seconds) {
    constexpr float FadeSeconds = 0.7f;
    if (volume == 1) return;
    const bool wasPaused = volume == 0;
    // A frame counts for at most 0.05 seconds, a step of about 0.07, so a long frame after a pause
    // can't make the volume jump.
    volume = std::min(volume + static_cast<float>(std::min(seconds, 0.05)) / FadeSeconds, 1.0f);
    if (!output) return;
    output->SetVolume(volume);
    if (wasPaused) output->Resume();
}

void SoundDevice::Update(double seconds) {
    if (Application::IsPaused()) return Pause();
    FadeIn(seconds);
    if (FollowsCard()) {
        Run(SecondsOfCard(seconds));
        // SecondsOfCard may have dropped the output, so it is checked again.
        if (output) ShareChannels();
    } else {
        if (output) {
            // The recording covers the time from `clock` to the end of this frame, so channels are
            // set before the clock advances.
            ShareChannels();
            output->Record(clock + seconds, recording);
        }
        Run(seconds);
    }
}

double SoundDevice::SecondsOfCard(double frameSeconds) {
    const double seconds = std::max(output->Clock() - clock, 0.0);
    // The cap keeps one long frame from looking like a lost card: it takes some 30 frames without
    // progress to reach the limit.
    stillness = seconds > 0 ? 0 : stillness + std::min(frameSeconds, 0.1);
    if (stillness < 3) return seconds;

    // The card is gone. The system may have another one by now.
    for (Voice* voice : playing) voice->channel = -1;
    // The old output must go first. Its destructor restores the context it covered, which would
    // displace that of a newer output.
    output = nullptr;
    output = OpenCard(clock);
    stillness = 0;
    return output ? 0 : frameSeconds;
}

void SoundDevice::ShareChannels() {
    // This comes first, so that channels that have faded out can be used again below.
    output->FreeStopped();
    for (Voice* voice : playing) voice->tone = ToneOf(*voice, listener);

    const size_t heard = std::min(playing.size(), MostHeard);
    if (heard < playing.size()) {
        // Slightly favour voices that are already audible, so that equally loud ones don't alternate.
        const auto claim = [](const Voice& voice) {
            // A voice that isn't due within the lead time ranks last. An audible one at 0.5 counts
            // as 0.6, so a silent one must be louder than that to displace it.
            return voice.wait >= SoundOutput::Lead ? -1 : voice.tone.volume * (voice.channel >= 0 ? 1.2f : 1);
        };
        // This only partitions the list: the loudest come first, in no particular order.
        std::ranges::nth_element(playing, playing.begin() + static_cast<std::ptrdiff_t>(heard),
                                 [&](const Voice* a, const Voice* b) { return claim(*a) > claim(*b); });
    }
    for (size_t i = 0; i < playing.size(); i++) {
        Voice& voice = *playing[i];
        const bool isHeard = i < heard && voice.wait < SoundOutput::Lead && voice.clip;
        // If Tune can't apply the change, the voice gives up its channel and the next line starts
        // it on another.
        if (voice.channel >= 0 && !(isHeard && output->Tune(voice.channel, voice.tone))) Silence(voice);
        if (voice.channel < 0 && isHeard) Start(voice);
    }
}

void SoundDevice::Start(Voice& voice) {
    const double due = clock + voice.wait;
    double start = due;
    voice.channel = output->Start(*voice.clip, voice.time, start, voice.tone);
    // The output reports when the clip really started. If it was due at 10.00 but started at
    // 10.02, the wait grows by 0.02; without a free channel nothing changes.
    voice.wait += start - due;
}

void SoundDevice::Forget(const SoundClip& clip) {
    if (output) output->Forget(clip);
}

void SoundDevice::Silence(Voice& voice) {
    if (voice.channel >= 0) output->Stop(voice.channel);
    voice.channel = -1;
}

void SoundDevice::Run(double seconds) {
    clock += seconds;
    // Going backwards, a voice that takes itself off the list shifts only those that have already
    // run.
    for (size_t i = playing.size(); i-- > 0;) playing[i]->Run(seconds);
}

Voice& SoundDevice::SpareVoice() {
    for (const auto& voice : spareVoices)
        if (!voice->IsPlaying()) return *voice;
    // Voices are held by pointer, so references to them survive the growth of the vector.
    return *spareVoices.emplace_back(std::make_unique<Voice>());
}

}  // namespace Engine
