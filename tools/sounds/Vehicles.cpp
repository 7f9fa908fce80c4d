#include "Sounds.h"

namespace Sounds {

// A small engine starts, speeds up and fades into the distance. Each firing rings the exhaust.
Track VanStarts() {
    constexpr double Length = 2.4;
    Track track(Length + 0.3);
    Engine::Random random(9);
    for (double time = 0.01; time < Length;) {
        const double share = time / Length;
        const double loudness = std::min(0.4 + share * 4, 1.0) * (1 - share * share) * random.Between(0.75f, 1);
        for (const double frequency : {115.0, 240.0, 520.0}) {
            track.Add({.start = time,
                       .frequency = frequency * (1 + 0.35 * share),
                       .loudness = loudness * std::sqrt(115 / frequency),
                       .fade = 14 / frequency});
        }
        const double firingsPerSecond = 13 + 42 * std::sin(Engine::Pi / 2 * std::max(share - 0.12, 0.0));
        time += 1 / firingsPerSecond;
    }
    return track;
}

// A small engine that labours a little as it goes to and fro, and the hiss of the blades.
Track Mower() {
    constexpr double Length = 8;
    constexpr int Firings = 256;
    Track track(Length + 0.3);
    Engine::Random random(11);
    for (int i = 0; i < Firings; i++) {
        const double turn = 2 * Engine::Pi * i / Firings;
        const double time = Length * i / Firings + 0.025 * (1 - std::cos(4 * turn));
        const double loudness = random.Between(0.8f, 1);
        for (const double frequency : {150.0, 330.0, 690.0}) {
            track.Add({.start = time,
                       .frequency = frequency,
                       .loudness = loudness * 150 / frequency,
                       .fade = 12 / frequency});
        }
        Air blades;
        track.Add(time, 0.06, 0, [&](double t) { return 0.4 * blades(Noise(random), 2400, 1) * Hump(t, 0.06); });
    }
    track.MakeLoop(Length);
    return track;
}

// Two short toots of a horn whose reeds are a major third apart.
Track VanHorn() {
    Track track(0.8);
    const auto toot = [&](double start, double length) {
        track.Add(start, length, 0, [&](double t) {
            double sample = 0;
            for (const double key : {67.0, 71.0}) {
                for (int partial = 1; partial <= 5; partial++) {
                    sample += std::sin(2 * Engine::Pi * Frequency(key) * partial * t) / std::pow(partial, 1.3);
                }
            }
            return sample * std::min({t / 0.015, (length - t) / 0.03, 1.0});
        });
    };
    toot(0.01, 0.11);
    toot(0.19, 0.2);
    track.Reverberate(0.3, 0.1f);
    return track;
}

Track ShipHorn() {
    constexpr double Length = 1.1;
    Track track(2);
    track.Add(0.01, Length, 0, [](double t) {
        double sample = 0;
        for (int partial = 1; partial <= 8; partial++) {
            const double phase = 2 * Engine::Pi * partial * t;
            sample += (std::sin(phase * Frequency(48)) + 0.6 * std::sin(phase * Frequency(55))) / partial;
        }
        return sample * std::min({t / 0.12, (Length - t) / 0.25, 1.0});
    });
    track.Reverberate(0.7, 0.2f);
    return track;
}

// A short and a long blast of three pipes, whose pitch rises as the steam builds up.
Track TrainWhistle() {
    Track track(2);
    for (const auto& [start, length] : {std::pair(0.01, 0.22), std::pair(0.33, 0.75)}) {
        track.Add(start, length, 0, [length](double t) {
            const double cycles = t + 0.003 * std::exp(-t / 0.05);
            double sample = 0;
            for (const double key : {74.0, 77.0, 81.0}) sample += std::sin(2 * Engine::Pi * Frequency(key) * cycles);
            return sample * std::min({t / 0.04, (length - t) / 0.1, 1.0});
        });
    }
    track.Reverberate(0.7, 0.2f);
    return track;
}

// A propeller's drone swells, rises in pitch and fades.
Track PlaneEngine() {
    constexpr double Length = 3.5;
    Track track(Length + 0.1);
    track.Add(0.01, Length, 0, [](double t) {
        const double phase = 2 * Engine::Pi * (70 * t + 7 * t * t);
        double sample = 0;
        for (int partial = 1; partial <= 7; partial++) sample += std::sin(phase * partial) / partial;
        return sample * (0.75 + 0.25 * std::sin(phase / 4)) * std::sin(Engine::Pi * t / Length);
    });
    return track;
}

}  // namespace Sounds
