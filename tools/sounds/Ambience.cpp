#include "Sounds.h"

using Engine::Random;

namespace Sounds {

namespace {

constexpr double Loop = 32;

/// Noise through a band that moves with the wind or the waves. `at` gives the frequency and loudness for a time.
/// The first second is heard again at the end of the loop and fades over into it.
struct Gust {
    double frequency, loudness;
};
template<class At>
void Blow(Track& track, float pan, uint64_t seed, double sharpness, At at) {
    Random random(seed);
    Air air;
    constexpr double Overlap = 1;
    track.Add(0, Loop + Overlap, pan, [&](double t) {
        const Gust gust = at(2 * Engine::Pi * t / Loop);
        const double edge = std::sin(Engine::Pi / 2 * std::min({t / Overlap, (Loop + Overlap - t) / Overlap, 1.0}));
        return gust.loudness * edge * air(Noise(random), gust.frequency, sharpness);
    });
}

struct Chirp {
    double length, from, to, bend;  // the bend is how far the middle lies above the line between both, in octaves
};

void Sing(Track& track, double start, const Chirp& chirp, double loudness, float pan) {
    double phase = 0;
    track.Add(start, chirp.length, pan, [&](double t) {
        const double share = t / chirp.length;
        phase += 2 * Engine::Pi * chirp.from * std::pow(chirp.to / chirp.from, share) *
                 std::exp2(chirp.bend * std::sin(Engine::Pi * share)) / Rate;
        return loudness * (std::sin(phase) + 0.08 * std::sin(2 * phase)) * Hump(t, chirp.length);
    });
}

}  // namespace

Track Meadow() {
    Track track(Loop + 3);
    for (const float side : {-0.8f, 0.8f})
        Blow(track, side, side > 0 ? 1 : 2, 0.7, [&](double turn) {
            const double swell = 0.5 + 0.25 * std::sin(2 * turn + side) + 0.25 * std::sin(3 * turn + 2 * side);
            return Gust{280 + 320 * swell, 0.12 + 0.2 * swell};
        });

    Track birds(Loop + 3);
    Random random(11);
    // A tit: two notes, over and over.
    for (const double start : {2.0, 13.5, 24.2})
        for (int i = 0; i < 4; i++) {
            Sing(birds, start + 0.38 * i, {0.12, 4300, 4100, 0.05}, 0.1, -0.5f);
            Sing(birds, start + 0.38 * i + 0.16, {0.15, 3200, 3100, 0.05}, 0.1, -0.5f);
        }
    // A finch: a run that falls and ends in a flourish.
    for (const double start : {6.5, 19.0}) {
        for (int i = 0; i < 9; i++)
            Sing(birds, start + 0.1 * i, {0.075, 5200 - 230.0 * i, 4000 - 180.0 * i, 0.1}, 0.05 + 0.006 * i, 0.6f);
        Sing(birds, start + 0.95, {0.22, 2600, 4200, 0.35}, 0.11, 0.6f);
    }
    // A cuckoo far away.
    for (const double start : {9.5, 11.0, 28.0, 29.5}) {
        Sing(birds, start, {0.2, 690, 680, 0}, 0.05, 0.2f);
        Sing(birds, start + 0.42, {0.32, 550, 540, 0}, 0.05, 0.2f);
    }
    // Sparrows in the hedge.
    for (int i = 0; i < 26; i++) {
        const double from = random.Between(3500, 4800);
        Sing(birds, random.Between(0, Loop),
             {random.Between(0.05f, 0.1f), from, from * random.Between(0.7f, 1.1f), random.Between(0, 0.3f)},
             random.Between(0.01f, 0.035f), random.Between(-0.9f, 0.9f));
    }
    birds.Reverberate(1.5, 0.3f);
    track.Add(birds);
    track.MakeLoop(Loop);
    return track;
}

Track Water() {
    Track track(Loop + 3);
    for (const float side : {-0.7f, 0.7f}) {
        Blow(track, side, side > 0 ? 3 : 4, 0.6, [&](double turn) {
            return Gust{420 + 60 * std::sin(5 * turn + side), 0.3 + 0.05 * std::sin(7 * turn + 3 * side)};
        });
        Blow(track, side, side > 0 ? 5 : 6, 0.8, [&](double turn) {
            return Gust{1500 + 300 * std::sin(4 * turn - side), 0.08 + 0.02 * std::sin(9 * turn + side)};
        });
    }
    // The gurgling: air that is drawn under and rises in bubbles, few of them large.
    Random random(12);
    for (int i = 0; i < Loop * 45; i++) {
        const double frequency = 380 * std::exp2(2.2 * random.Unit()),
                     loudness = 0.16 * std::pow(random.Unit(), 3) * 600 / frequency;
        const double length = 30 / frequency;
        Sing(track, random.Between(0, Loop), {length, frequency, frequency * random.Between(1.1f, 1.7f), 0}, loudness,
             random.Between(-0.9f, 0.9f));
    }
    track.MakeLoop(Loop);
    return track;
}

}  // namespace Sounds
