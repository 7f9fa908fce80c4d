#pragma once

#include <algorithm>
#include <cmath>
#include <string>
#include <vector>

#include "engine/chance/Random.h"
#include "engine/math/Math.h"

/// Synthesises all sounds and music of the game from tones and noise. The output is deterministic.
namespace Sounds {

constexpr int Rate = 48000;

/// A decaying sine oscillator, computed incrementally, which is much faster than calling sin for each sample.
class Oscillator {
public:
    explicit Oscillator(double frequency, double phase = 0, double fade = 1e9)
        : sine(std::sin(phase)), cosine(std::cos(phase)) {
        const double keeps = std::pow(0.001, 1 / (fade * Rate)), angle = 2 * Engine::Pi * frequency / Rate;
        turnSine = keeps * std::sin(angle);
        turnCosine = keeps * std::cos(angle);
    }
    void Step() {
        const double next = sine * turnCosine + cosine * turnSine;
        cosine = cosine * turnCosine - sine * turnSine;
        sine = next;
    }

    double sine, cosine;

private:
    double turnSine, turnCosine;
};

/// One decaying partial of a struck or plucked instrument.
struct Ring {
    double start = 0;      // all times in seconds
    double frequency = 0;  // in Hertz
    double loudness = 1;
    double fade = 1;  // the time to decay by 60 dB
    double attack = 0.002;
    float pan = 0;  // from -1, left, to 1
};

/// A stereo buffer into which sounds are mixed.
class Track {
public:
    explicit Track(double seconds) : samples(Index(seconds)) {}

    void Add(const Ring& ring);
    /// Mixes in a signal; `at` returns the sample for a time since `start`. Anything past the end of the track is cut
    /// off.
    template<class F>
    void Add(double start, double length, float pan, F at) {
        const Engine::Vec2 gains = Gains(pan);
        for (size_t i = Index(start), end = std::min(Index(start + length), samples.size()); i < end; i++)
            samples[i] += gains * static_cast<float>(at(static_cast<double>(i) / Rate - start));
    }
    void Add(const Track& other);

    /// Adds reverberation with a tail of `seconds`.
    void Reverberate(double seconds, float loudness);
    /// Cuts the track to a loop of `seconds` and mixes the remaining tail into its beginning.
    void MakeLoop(double seconds);
    /// Normalises the track so that its loudest sample equals `peak`.
    void SetPeak(float peak);

    /// Writes 16-bit mono, for positional sounds.
    void WriteWav(const std::string& path) const;
    void WriteOgg(const std::string& path) const;

    static size_t Index(double seconds) { return static_cast<size_t>(std::lround(std::max(seconds, 0.0) * Rate)); }

    std::vector<Engine::Vec2> samples;  // x is left, y is right

private:
    static Engine::Vec2 Gains(float pan);
};

/// A band-pass filter. A sharpness of 1 passes about an octave.
class Band {
public:
    float operator()(float input, double frequency, double sharpness) {
        const auto f = static_cast<float>(2 * std::sin(Engine::Pi * std::min(frequency, Rate / 6.5) / Rate));
        const float damping = 1 / static_cast<float>(sharpness);
        low += f * band;
        band += f * (input - low - damping * band);
        return band * damping;
    }

private:
    float low = 0, band = 0;
};

/// A steeper band-pass filter, used to shape noise into wind and water.
class Air {
public:
    float operator()(float input, double frequency, double sharpness) {
        return second(first(input, frequency, sharpness), frequency, sharpness);
    }

private:
    Band first, second;
};

/// Returns white noise between -1 and 1.
inline float Noise(Engine::Random& random) { return 2 * random.Unit() - 1; }

/// Rises from 0 to 1 at the middle of a length and falls again.
inline double Hump(double time, double length) { return std::pow(std::sin(Engine::Pi * time / length), 2); }

/// Returns the frequency of a MIDI note; 69 is A at 440 Hz.
inline double Frequency(double key) { return 440 * std::exp2((key - 69) / 12); }

}  // namespace Sounds
