/*
 * Provides 16-bit samples from a file or from memory through a shared future. WAV files are
 * converted at once; Ogg files are opened at once for their format and length, and decoded by a
 * task. Unload replaces the future with one that loads the file again on demand, while the format
 * and length stay known.
 */
#include "engine/sound/SoundClip.h"

#include <SDL_audio.h>
#include <vorbis/vorbisfile.h>

#include <cstring>
#include <memory>
#include <stdexcept>

#include "engine/sound/SoundDevice.h"

namespace Engine {

namespace {

// Owns the open file. If opening fails, the constructor throws and the destructor doesn't run.
struct OggFile {
    explicit OggFile(const std::string& path) {
        if (ov_fopen(path.c_str(), &file) != 0) throw std::runtime_error(path + ": no Ogg Vorbis sound");
    }
    OggFile(const OggFile&) = delete;
    ~OggFile() { ov_clear(&file); }

    // A damaged end becomes silence.
    std::vector<int16_t> Decode(size_t size) {
        std::vector<int16_t> samples(size);
        char* at = reinterpret_cast<char*>(samples.data());
        char* const end = reinterpret_cast<char*>(samples.data() + size);
        int part = 0;
        // ov_read returns the bytes written, 0 at the end or a negative error, and it may deliver
        // less than requested. Errors don't move `at`, and whatever isn't reached keeps the
        // vector's initial zeros.
        for (long read = 1; read > 0; at += std::max(read, 0L))
            read = ov_read(&file, at, static_cast<int>(end - at), 0, 2, 1, &part);
        return samples;
    }

    OggVorbis_File file;
};

}  // namespace

void SoundClip::Describe(TypeBuilder<SoundClip>& type) { type.Name("SoundClip").Base<Asset>(); }

SoundClip::SoundClip(const std::string& path) : source(path) {
    path.ends_with(".wav") ? LoadWav(path) : LoadOgg(path);
    // A WAV file without data leaves `count` at 0 and is rejected here.
    if (count == 0 || channels > 2) throw std::runtime_error(path + ": neither a mono nor a stereo sound");
}

SoundClip::SoundClip(std::vector<int16_t> samples, int channels, int rate) : channels(channels), rate(rate) {
    SetSamples(std::move(samples));
}

void SoundClip::Unload() {
    // A clip made from samples has no file to decode again, so it keeps them.
    if (source.empty()) return;
    SoundDevice::Current().Forget(*this);
    // Path and size are captured by value, so the task doesn't depend on this clip. It runs in the
    // thread that first asks for the samples.
    samples = std::async(std::launch::deferred, [path = source, size = static_cast<size_t>(count) * channels] {
        try {
            return SoundClip(path).Samples();
        } catch (const std::runtime_error&) {
            return std::vector<int16_t>(size);  // the file has been deleted, so the clip is silent
        }
    });
}

void SoundClip::SetSamples(std::vector<int16_t> all) {
    // `channels` must be set before this: 96000 stereo samples give a count of 48000.
    count = static_cast<int>(all.size()) / channels;
    std::promise<std::vector<int16_t>> ready;
    ready.set_value(std::move(all));
    samples = ready.get_future();
}

// Decodes on another thread, because a minute of music takes 0.1 to 0.2 seconds. Without an output, decoding is put
// off until the samples are asked for.
void SoundClip::LoadOgg(const std::string& path) {
    auto file = std::make_unique<OggFile>(path);
    // The header is read before the task starts, because the file belongs to the task from then
    // on.
    channels = ov_info(&file->file, -1)->channels;
    rate = static_cast<int>(ov_info(&file->file, -1)->rate);
    // A negative result is an error code; as 0 it makes the constructor throw.
    count = static_cast<int>(std::max<ogg_int64_t>(ov_pcm_total(&file->file, -1), 0));
    const std::launch when = SoundDevice::Current().HasOutput() ? std::launch::async : std::launch::deferred;
    samples = std::async(
        when, [file = std::move(file), size = static_cast<size_t>(count) * channels] { return file->Decode(size); });
}

void SoundClip::LoadWav(const std::string& path) {
    SDL_AudioSpec spec;
    Uint8* bytes = nullptr;
    Uint32 size = 0;
    if (SDL_LoadWAV(path.c_str(), &spec, &bytes, &size) == nullptr)
        throw std::runtime_error(path + ": " + SDL_GetError());
    const std::unique_ptr<Uint8, void (*)(Uint8*)> owner(bytes, SDL_FreeWAV);
    channels = spec.channels;
    rate = spec.freq;
    if (size == 0) return;

    SDL_AudioCVT conversion;
    SDL_BuildAudioCVT(&conversion, spec.format, spec.channels, spec.freq, AUDIO_S16SYS, spec.channels, spec.freq);
    // SDL converts in place, so the buffer needs room for the largest intermediate result, which
    // is `len_mult` times the input. Adding 1 rounds an odd number of bytes up to a whole sample.
    std::vector<int16_t> all((static_cast<size_t>(size) * conversion.len_mult + 1) / sizeof(int16_t));
    std::memcpy(all.data(), bytes, size);
    conversion.buf = reinterpret_cast<Uint8*>(all.data());
    conversion.len = static_cast<int>(size);
    if (conversion.needed) SDL_ConvertAudio(&conversion);
    all.resize((conversion.needed ? conversion.len_cvt : size) / sizeof(int16_t));
    SetSamples(std::move(all));
}

}  // namespace Engine
