/*
 * Mixes signals into a stereo buffer, shapes it and writes it to disk. The steps work in place on
 * `samples`, so order matters: reverberation only reaches what was mixed in before, and looping
 * must follow it to catch its tail. Scaling comes last, since the 16-bit output expects samples
 * between -1 and 1.
 */
#include "Track.h"

#include <vorbis/vorbisenc.h>

#include <array>
#include <cstdio>
#include <memory>
#include <stdexcept>

using Engine::Vec2;

namespace Sounds {

namespace {

// Owns the handle, so that a throw from Write still closes the file. If opening fails, the
// constructor throws and the destructor never sees the null handle.
struct File {
    explicit File(const std::string& path) : file(std::fopen(path.c_str(), "wb")) {
        if (file == nullptr) throw std::runtime_error("can't write " + path);
    }
    ~File() { std::fclose(file); }
    void Write(const void* bytes, long size) {
        if (std::fwrite(bytes, 1, static_cast<size_t>(size), file) != static_cast<size_t>(size))
            throw std::runtime_error("can't write a sound: is the disk full?");
    }
    void WriteNumber(uint32_t number, int bytes) { Write(&number, bytes); }

    std::FILE* file;
};

}  // namespace

Vec2 Track::Gains(float pan) {
    // Keeps the summed power constant: pan -1 gives (1, 0), 0 gives about 0.71 for both, and 1
    // gives (0, 1).
    const float angle = (pan + 1) * Engine::Pi / 4;
    return {std::cos(angle), std::sin(angle)};
}

void Track::Add(const Ring& ring) {
    if (ring.frequency > Rate / 2.5) return;
    Oscillator tone(ring.frequency, 0, ring.fade);
    // The oscillator advances one step per call, so this relies on being called once per sample,
    // in order. After 1.1 fades the tone is 66 dB down and can stop without a click.
    Add(ring.start, ring.fade * 1.1, ring.pan, [&](double t) {
        const double sample = tone.sine * ring.loudness;
        tone.Step();
        return t < ring.attack ? sample * t / ring.attack : sample;
    });
}

void Track::Add(const Track& other) {
    for (size_t i = 0; i < std::min(samples.size(), other.samples.size()); i++) samples[i] += other.samples[i];
}

// A feedback delay network of eight lines of different lengths, with high-frequency damping.
void Track::Reverberate(double seconds, float loudness) {
    struct Echo {
        std::vector<float> delay;
        size_t at = 0;
        float keeps = 0, dull = 0;
    };
    std::array<Echo, 8> echoes;
    constexpr int Lengths[] = {1433, 1601, 1867, 2053, 2251, 2399, 2617, 2797};
    for (size_t k = 0; k < echoes.size(); k++) {
        echoes[k].delay.resize(Lengths[k]);
        // The passes add up to -60 dB after `seconds`. For 0.7 seconds, or 33600 samples, the line
        // of 2399 goes round about 14 times and keeps 0.61 each time.
        echoes[k].keeps = static_cast<float>(std::pow(0.001, Lengths[k] / (seconds * Rate)));
    }
    for (Vec2& sample : samples) {
        std::array<float, 8> heard;
        float sum = 0;
        for (size_t k = 0; k < echoes.size(); k++) {
            Echo& echo = echoes[k];
            echo.dull += 0.6f * (echo.delay[echo.at] - echo.dull);
            sum += heard[k] = echo.dull * echo.keeps;
        }
        Vec2 wet;
        for (size_t k = 0; k < echoes.size(); k++) {
            Echo& echo = echoes[k];
            // Subtracting a quarter of the sum mixes the eight lines without changing their total
            // energy, so only `keeps` and the damping make the tail die away. The sum needs all
            // lines read first, hence two loops.
            echo.delay[echo.at] = (k % 2 ? sample.y : sample.x) + heard[k] - sum / 4;
            echo.at = (echo.at + 1) % echo.delay.size();
            (k % 2 ? wet.y : wet.x) += (k % 4 < 2 ? 1 : -1) * heard[k];
        }
        sample += wet * (loudness / 2);
    }
}

void Track::MakeLoop(double seconds) {
    const size_t length = Index(seconds);
    // With a loop of 8 seconds in a track of 8.3, samples 384000 to 398399 land on 0 to 14399. The
    // modulo also wraps a tail longer than the loop.
    for (size_t i = length; i < samples.size(); i++) samples[i % length] += samples[i];
    samples.resize(length);
}

void Track::SetPeak(float peak) {
    float loudest = 0;
    for (const Vec2& sample : samples) loudest = std::max({loudest, std::abs(sample.x), std::abs(sample.y)});
    for (Vec2& sample : samples) sample *= peak / loudest;
}

void Track::WriteWav(const std::string& path) const {
    std::vector<int16_t> whole;
    whole.reserve(samples.size());
    for (const Vec2& sample : samples)
        whole.push_back(static_cast<int16_t>(std::lround((sample.x + sample.y) / 2 * 32767)));
    constexpr uint32_t Frame = sizeof(int16_t);
    const auto size = static_cast<uint32_t>(whole.size() * Frame);
    File file(path);
    file.Write("RIFF", 4);
    file.WriteNumber(36 + size, 4);
    file.Write("WAVEfmt ", 8);
    file.WriteNumber(16, 4);
    file.WriteNumber(1, 2);  // PCM
    file.WriteNumber(1, 2);  // channel
    file.WriteNumber(Rate, 4);
    file.WriteNumber(Rate * Frame, 4);
    file.WriteNumber(Frame, 2);
    file.WriteNumber(16, 2);
    file.Write("data", 4);
    file.WriteNumber(size, 4);
    file.Write(whole.data(), static_cast<long>(size));
}

void Track::WriteOgg(const std::string& path) const {
    File file(path);
    vorbis_info info;
    vorbis_info_init(&info);
    if (vorbis_encode_init_vbr(&info, 2, Rate, 0.4f) != 0) throw std::runtime_error("can't encode " + path);
    vorbis_comment comment;
    vorbis_comment_init(&comment);
    vorbis_dsp_state encoder;
    vorbis_analysis_init(&encoder, &info);
    vorbis_block block;
    vorbis_block_init(&encoder, &block);
    ogg_stream_state stream;
    ogg_stream_init(&stream, 1);

    ogg_page page;
    const auto writePage = [&] {
        file.Write(page.header, page.header_len);
        file.Write(page.body, page.body_len);
    };
    ogg_packet head, comments, books;
    vorbis_analysis_headerout(&encoder, &comment, &head, &comments, &books);
    // The three headers must precede the audio, and the flush ends their page so that audio starts
    // on a new one.
    for (ogg_packet* packet : {&head, &comments, &books}) ogg_stream_packetin(&stream, packet);
    while (ogg_stream_flush(&stream, &page) != 0) writePage();

    constexpr size_t Part = 4096;
    // Running one Part past the end yields exactly one pass with a count of 0: 10000 samples give
    // 4096, 4096, 1808 and 0.
    for (size_t start = 0; start < samples.size() + Part; start += Part) {
        const size_t count = start < samples.size() ? std::min(Part, samples.size() - start) : 0;
        float** const buffer = vorbis_analysis_buffer(&encoder, static_cast<int>(count));
        for (size_t i = 0; i < count; i++) {
            buffer[0][i] = samples[start + i].x;
            buffer[1][i] = samples[start + i].y;
        }
        vorbis_analysis_wrote(&encoder, static_cast<int>(count));  // a count of 0 ends the stream
        while (vorbis_analysis_blockout(&encoder, &block) == 1) {
            vorbis_analysis(&block, nullptr);
            vorbis_bitrate_addblock(&block);
            for (ogg_packet packet; vorbis_bitrate_flushpacket(&encoder, &packet) != 0;)
                ogg_stream_packetin(&stream, &packet);
            while (ogg_stream_pageout(&stream, &page) != 0) writePage();
        }
    }

    // Frees in reverse order of creation, as the encoder refers to `info`.
    ogg_stream_clear(&stream);
    vorbis_block_clear(&block);
    vorbis_dsp_clear(&encoder);
    vorbis_comment_clear(&comment);
    vorbis_info_clear(&info);
}

}  // namespace Sounds
