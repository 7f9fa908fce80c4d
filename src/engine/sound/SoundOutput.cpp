/*
 * Plays clips on a fixed set of OpenAL sources, through a card or a loopback device that renders
 * into memory. Start takes a free channel and either queues silence so that the clip begins on
 * time, or plays at once and reports the actual start. Tune adjusts a running channel; Stop mutes
 * it, and FreeStopped releases it after the mute was mixed. Channels share one uploaded buffer per
 * clip. Source and buffer calls act on the current context, which the constructor sets and the
 * destructor restores.
 */
#include "engine/sound/SoundOutput.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>

#include <cmath>
#include <stdexcept>

#include "engine/math/Math.h"
#include "engine/sound/SoundClip.h"

namespace Engine {

namespace {

ALenum FormatOf(const SoundClip& clip) { return clip.Channels() == 1 ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16; }

// The source is stopped first, because its buffer can't be changed while it plays. Looping is
// cleared, since it would also repeat the silence of a lead.
void Empty(ALuint source) {
    alSourceStop(source);
    alSourcei(source, AL_LOOPING, AL_FALSE);
    alSourcei(source, AL_BUFFER, 0);
}

void Apply(ALuint source, const Tone& tone) {
    alSourcef(source, AL_GAIN, tone.volume);
    alSourcef(source, AL_PITCH, tone.pitch);
    // A mono clip has a place, in front of the listener; a stereo clip has two, at most 30 degrees to the sides.
    alSource3f(source, AL_POSITION, tone.side, 0, -std::sqrt(1 - tone.side * tone.side));
    // Angles are in radians and positive to the left. Width 1 and side 0 give +30 and -30 degrees;
    // width 0 and side 0.5 put both channels at -15, to the right.
    const float left = Clamp(tone.width - tone.side, -1, 1), right = Clamp(-tone.width - tone.side, -1, 1);
    const float angles[] = {left * Pi / 6, right * Pi / 6};
    alSourcefv(source, AL_STEREO_ANGLES, angles);
}

}  // namespace

SoundOutput::SoundOutput(bool inMemory, double clock) : startClock(clock), covered(alcGetCurrentContext()) {
    device = inMemory ? alcLoopbackOpenDeviceSOFT(nullptr) : alcOpenDevice(nullptr);
    if (device == nullptr) throw std::runtime_error("no sound card");
    const ALCint memory[] = {ALC_FREQUENCY,   SoundClip::UsualRate, ALC_HRTF_SOFT,  ALC_FALSE, ALC_FORMAT_CHANNELS_SOFT,
                             ALC_STEREO_SOFT, ALC_FORMAT_TYPE_SOFT, ALC_FLOAT_SOFT, 0};
    const ALCint card[] = {ALC_FREQUENCY, SoundClip::UsualRate, ALC_HRTF_SOFT, ALC_FALSE, 0};
    context = alcCreateContext(device, inMemory ? memory : card);
    if (context == nullptr) {
        // The destructor doesn't run when the constructor throws, so the device is closed here.
        alcCloseDevice(device);
        throw std::runtime_error("the sound card can't be used");
    }
    alcMakeContextCurrent(context);
    for (Channel& channel : channels) {
        alGenSources(1, &channel.source);
        alGenBuffers(1, &channel.lead);
        alSourcei(channel.source, AL_SOURCE_RELATIVE, AL_TRUE);
        // Distance is already part of the tone's volume, so OpenAL must not attenuate again.
        alSourcef(channel.source, AL_ROLLOFF_FACTOR, 0);
        // The default maximum of 1 would cut off louder tones.
        alSourcef(channel.source, AL_MAX_GAIN, 16);
    }
}

SoundOutput::~SoundOutput() {
    for (const Channel& channel : channels) {
        // A buffer can't be deleted while a source uses it, so the sources go first.
        alDeleteSources(1, &channel.source);
        alDeleteBuffers(1, &channel.lead);
    }
    for (const Upload& upload : uploads) alDeleteBuffers(1, &upload.buffer);
    alcMakeContextCurrent(covered);
    alcDestroyContext(context);
    alcCloseDevice(device);
}

void SoundOutput::Pause() { alcDevicePauseSOFT(device); }

void SoundOutput::Resume() { alcDeviceResumeSOFT(device); }

void SoundOutput::SetVolume(float volume) { alListenerf(AL_GAIN, volume); }

double SoundOutput::Clock() const {
    ALCint64SOFT nanoseconds = 0;
    alcGetInteger64vSOFT(device, ALC_DEVICE_CLOCK_SOFT, 1, &nanoseconds);
    // The device counts from its own start, so a card opened at 12 seconds reads 12.5 after
    // 500,000,000 ns.
    return startClock + static_cast<double>(nanoseconds) * 1e-9;
}

void SoundOutput::Record(double until, std::vector<float>& recording) {
    // Counting from the device's clock keeps rounding errors from adding up: 484.8 samples become
    // 485, and the next call makes up for the difference.
    const int count = static_cast<int>(std::lround((until - Clock()) * SoundClip::UsualRate));
    if (count <= 0) return;
    recording.resize(recording.size() + 2 * static_cast<size_t>(count));
    alcRenderSamplesSOFT(device, &recording[recording.size() - 2 * static_cast<size_t>(count)], count);
}

// `clock` is the wanted start on input and the actual one on output. If no channel is free, the
// result is -1 and `clock` is unchanged.
int SoundOutput::Start(const SoundClip& clip, double second, double& clock, const Tone& tone) {
    int index = 0;
    while (index < Channels && !channels[index].isFree) index++;
    if (index == Channels) return -1;

    Channel& channel = channels[index];
    const ALuint source = channel.source;
    channel.isFree = false;
    channel.tone = tone;
    Apply(source, tone);
    // A position past the end is moved to the last sample, as an offset must lie within the clip.
    const int first = std::min(static_cast<int>(std::lround(second * clip.Rate())), clip.Count() - 1);

    // A source starts with the next block that the card's thread mixes. If one was mixed meanwhile, which is rare, the
    // silence before the clip has to be measured again.
    double now = 0;
    // Each round empties the source, because the lead buffer can't be refilled while it is queued.
    do {
        Empty(source);
        now = Clock();
        // The source also plays the silence at the tone's pitch, so 0.01 seconds at pitch 2 and
        // 48000 Hz take 960 samples.
        const int silence = static_cast<int>(std::lround((clock - now) * tone.pitch * clip.Rate()));
        channel.hasLead = silence > 0;
        // The clip is due now or overdue, so it is started directly below.
        if (!channel.hasLead) break;
        QueueLead(channel, clip, silence, first);
        alSourcePlay(source);
    } while (Clock() != now);
    if (channel.hasLead) return index;

    alSourcei(source, AL_BUFFER, static_cast<ALint>(BufferOf(clip)));
    alSourcei(source, AL_LOOPING, tone.loop);
    alSourcei(source, AL_SAMPLE_OFFSET, first);
    alSourcePlay(source);
    ALint reached = 0;
    alGetSourcei(source, AL_SAMPLE_OFFSET, &reached);
    // The source may have advanced already: if it is 480 samples past `first` at pitch 1 and 48000
    // Hz, the start was 0.01 seconds ago.
    clock = Clock() - (reached - first) / (tone.pitch * static_cast<double>(clip.Rate()));
    return index;
}

// A buffer can't start both at an offset and at an exact time, so the rest of the clip is copied into the lead buffer.
void SoundOutput::QueueLead(Channel& channel, const SoundClip& clip, int silence, int first) {
    const std::vector<int16_t>& samples = clip.Samples();
    leadSamples.assign(static_cast<size_t>(silence) * clip.Channels(), 0);
    if (first > 0) leadSamples.insert(leadSamples.end(), samples.begin() + first * clip.Channels(), samples.end());
    alBufferData(channel.lead, FormatOf(clip), leadSamples.data(),
                 static_cast<ALsizei>(leadSamples.size() * sizeof(int16_t)), clip.Rate());
    alSourceQueueBuffers(channel.source, 1, &channel.lead);
    // The lead already holds the rest of the clip. A loop still needs the whole clip after it, for
    // its next pass.
    if (first > 0 && !channel.tone.loop) return;
    const ALuint buffer = BufferOf(clip);
    alSourceQueueBuffers(channel.source, 1, &buffer);
}

bool SoundOutput::Tune(int index, const Tone& tone) {
    Channel& channel = channels[index];
    if (channel.hasLead) {
        ALint done = 0;
        alGetSourcei(channel.source, AL_BUFFERS_PROCESSED, &done);
        if (done > 0) {
            ALuint lead = 0;
            alSourceUnqueueBuffers(channel.source, 1, &lead);
            // Looping waits until the lead is off the queue, because a looping source repeats its
            // whole queue.
            alSourcei(channel.source, AL_LOOPING, tone.loop);
            channel.hasLead = false;
        } else if (tone.pitch != channel.tone.pitch || tone.loop != channel.tone.loop) {
            // The silence was measured for the old pitch, and the queue was built for the old loop
            // setting, so the caller must start the clip again.
            return false;
        }
    }
    if (tone == channel.tone) return true;
    if (tone.loop != channel.tone.loop) alSourcei(channel.source, AL_LOOPING, tone.loop);
    channel.tone = tone;
    Apply(channel.source, tone);
    return true;
}

void SoundOutput::Stop(int index) {
    Channel& channel = channels[index];
    alSourcef(channel.source, AL_GAIN, 0);
    // The source keeps playing without volume and the channel stays taken until FreeStopped sees
    // the clock move. Stopping at once could click.
    channel.stopClock = Clock();
}

void SoundOutput::FreeStopped() {
    for (Channel& channel : channels) {
        // The clock has moved: a whole block was mixed since, in which the volume went down.
        if (channel.stopClock < 0 || channel.stopClock == Clock()) continue;
        Empty(channel.source);
        channel.stopClock = -1;
        channel.isFree = true;
    }
}

// The copy in the buffer is kept until the clip is destroyed or unloaded.
unsigned SoundOutput::BufferOf(const SoundClip& clip) {
    for (const Upload& upload : uploads)
        if (upload.clip == &clip) return upload.buffer;

    // This retries buffers that couldn't be deleted earlier because a channel was still using
    // them.
    FreeUnused();
    ALuint buffer = 0;
    alGenBuffers(1, &buffer);
    alBufferData(buffer, FormatOf(clip), clip.Samples().data(),
                 static_cast<ALsizei>(clip.Samples().size() * sizeof(int16_t)), clip.Rate());
    uploads.push_back({&clip, buffer});
    return buffer;
}

void SoundOutput::FreeUnused() {
    std::erase_if(uploads, [](const Upload& upload) {
        if (upload.clip) return false;
        // Clears any earlier error, so that the check below is about this deletion alone.
        alGetError();
        alDeleteBuffers(1, &upload.buffer);
        return alGetError() == AL_NO_ERROR;  // an error while a channel still fades out with it
    });
}

void SoundOutput::Forget(const SoundClip& clip) {
    for (Upload& upload : uploads) {
        // The entry is kept without its clip, so a buffer still in use can be deleted later, and
        // playing the clip again uploads a new one.
        if (upload.clip == &clip) upload.clip = nullptr;
    }
    FreeUnused();
}

}  // namespace Engine
