#pragma once

#include <algorithm>
#include <cmath>
#include <string>
#include <vector>

#include "engine/chance/Random.h"
#include "engine/math/Math.h"

/// Makes all sounds and music of the game out of tones and noise. The same program makes the same sounds.
namespace Sounds {

constexpr int Rate = 48000;

/// A pure tone that fades by itself, sample by sample: far quicker than a sine each time.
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

/// A struck or plucked body's single tone. It rings out by itself.
struct Ring {
    double start = 0;      // all times in seconds
    double frequency = 0;  // in Hertz
    double loudness = 1;
    double fade = 1;  // until 60 dB are gone
    double attack = 0.002;
    float pan = 0;  // from -1, left, to 1
};

/// A sound in the making.
class Track {
public:
    explicit Track(double seconds) : samples(Index(seconds)) {}

    void Add(const Ring& ring);
    /// Any sound: `at` gives the sample for a time since the start. What sticks out at the end is cut off.
    template<class F>
    void Add(double start, double length, float pan, F at) {
        const Engine::Vec2 gains = Gains(pan);
        for (size_t i = Index(start), end = std::min(Index(start + length), samples.size()); i < end; i++)
            samples[i] += gains * static_cast<float>(at(static_cast<double>(i) / Rate - start));
    }
    void Add(const Track& other);

    /// The sound of a room that it is played in, `seconds` long.
    void Reverberate(double seconds, float loudness);
    /// Cuts to a length at which the sound starts over: what rings on then is heard at the beginning.
    void MakeLoop(double seconds);
    /// No sample is louder than this afterwards, and the loudest is exactly that.
    void SetPeak(float peak);

    /// 16 bits, and one channel: for what has a place in the world.
    void WriteWav(const std::string& path) const;
    void WriteOgg(const std::string& path) const;

    static size_t Index(double seconds) { return static_cast<size_t>(std::lround(std::max(seconds, 0.0) * Rate)); }

    std::vector<Engine::Vec2> samples;  // x is left, y is right

private:
    static Engine::Vec2 Gains(float pan);
};

/// Lets through what lies around a frequency. With a sharpness of 1 about an octave.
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

/// The same with steeper sides: what wind and water do to noise.
class Air {
public:
    float operator()(float input, double frequency, double sharpness) {
        return second(first(input, frequency, sharpness), frequency, sharpness);
    }

private:
    Band first, second;
};

/// Between -1 and 1.
inline float Noise(Engine::Random& random) { return 2 * random.Unit() - 1; }

/// Rises from 0 to 1 at the middle of a length and falls again.
inline double Hump(double time, double length) { return std::pow(std::sin(Engine::Pi * time / length), 2); }

/// The frequency of a key, 69 being the A of a tuning fork.
inline double Frequency(double key) { return 440 * std::exp2((key - 69) / 12); }

}  // namespace Sounds
