/*
 * Turns a Note into sound on a Track, one function for each instrument. The plucked and struck
 * ones add a handful of decaying rings at multiples of the note's frequency and ignore the note's
 * length. Flute and Strings compute each sample instead, hold the note for its length and add a
 * release after it, so a track needs room beyond the last note.
 */
#include "Instruments.h"

namespace Sounds {

namespace {

// `ratio` and `loudness` multiply those of the note; `fade` holds for a note of 262 Hz and is
// stretched for others.
struct Partial {
    double ratio, loudness, fade;
};

// Low notes ring longer than high ones.
void Strike(Track& track, const Note& note, std::initializer_list<Partial> partials) {
    // The stretch is 1 at 262 Hz, about 1.52 an octave lower and 0.44 two octaves higher.
    const double frequency = Frequency(note.key), stretch = std::pow(262 / frequency, 0.6);
    for (const Partial& partial : partials)
        track.Add({.start = note.start,
                   .frequency = frequency * partial.ratio,
                   .loudness = note.loudness * partial.loudness,
                   .fade = partial.fade * stretch,
                   .pan = note.pan});
}

}  // namespace

void Marimba(Track& track, const Note& note) {
    Strike(track, note, {{1, 1, 1.5}, {3.93, 0.16, 0.3}, {9.2, 0.05, 0.08}});
}

void Kalimba(Track& track, const Note& note) {
    Strike(track, note, {{1, 1, 2.4}, {2, 0.12, 1.2}, {3, 0.05, 0.6}, {5.4, 0.07, 0.15}});
}

void Bells(Track& track, const Note& note) { Strike(track, note, {{1, 1, 3}, {2.76, 0.3, 1.2}, {5.4, 0.08, 0.4}}); }

// A string plucked at a fifth of its length lacks each fifth partial.
void Guitar(Track& track, const Note& note) {
    const double frequency = Frequency(note.key), fade = 3.2 * std::pow(196 / frequency, 0.5);
    // Stops below 6000 Hz or at 14 partials: a note of 196 Hz gets all 14, one of 660 Hz only 9.
    // Partials 5 and 10 come out as practically silent because the sine is zero there.
    for (int n = 1; n <= 14 && n * frequency < 6000; n++) {
        const double loudness = std::sin(n * Engine::Pi / 5) / std::pow(n, 1.5) * std::exp(-n * frequency / 3500);
        track.Add({.start = note.start,
                   .frequency = n * frequency * (1 + 0.00008 * n * n),
                   .loudness = 1.4 * note.loudness * loudness,
                   .fade = fade / (1 + 0.3 * (n - 1)),
                   .attack = 0.003,
                   .pan = note.pan});
    }
    // A quiet thump at a fixed 105 Hz, whatever the key, stands for the body.
    track.Add({.start = note.start, .frequency = 105, .loudness = 0.12 * note.loudness, .fade = 0.15, .pan = note.pan});
}

void Bass(Track& track, const Note& note) {
    const double frequency = Frequency(note.key);
    constexpr double Partials[] = {1, 0.4, 0.15, 0.05};
    for (int n = 1; n <= 4; n++)
        track.Add({.start = note.start,
                   .frequency = n * frequency,
                   .loudness = note.loudness * Partials[n - 1],
                   .fade = 2.2 / n,
                   .attack = 0.012,
                   .pan = note.pan});
}

void Flute(Track& track, const Note& note) {
    const double frequency = Frequency(note.key), release = 0.15;
    // Seeding by the start in milliseconds gives notes at different times different breath. The
    // start must not be negative, since the cast to an unsigned type is undefined then.
    Engine::Random random(static_cast<uint64_t>(note.start * 1000));
    Band breath;
    double phase = 0;
    track.Add(note.start, note.length + release, note.pan, [&](double t) {
        // Vibrato sets in after 0.25 s and is full at 0.75 s, so short notes stay straight.
        const double vibrato = std::sin(2 * Engine::Pi * 4.8 * t) * Engine::Clamp01(static_cast<float>(t - 0.25) * 2);
        phase += 2 * Engine::Pi * frequency * (1 + 0.003 * vibrato) / Rate;
        const double tone = std::sin(phase) + 0.16 * std::sin(2 * phase) + 0.05 * std::sin(3 * phase);
        const double attack = std::min(t / 0.07, 1.0), end = std::min((note.length + release - t) / release, 1.0);
        const double air = 0.25 * breath(Noise(random), 2 * frequency, 2);
        // The maximum keeps rounding at the very end from giving a negative base, for which a
        // power of 1.5 is not a number.
        return note.loudness * std::pow(std::max(attack * end, 0.0), 1.5) * (1 + 0.08 * vibrato) * (tone + 0.2 * air);
    });
}

// Three players on each note, never quite in tune, spread over the room.
void Strings(Track& track, const Note& note) {
    constexpr double Attack = 0.9, Release = 1.4;
    for (int player = -1; player <= 1; player++) {
        // The outer players are 5 hundredths of a semitone flat and sharp.
        Oscillator tone(Frequency(note.key + 0.05 * player), 2.1 * player);
        const float pan = Engine::Clamp(note.pan + 0.7f * static_cast<float>(player), -1, 1);
        track.Add(note.start, note.length + Release, pan, [&](double t) {
            // Exact identities for the sines of twice and three times the angle, so one oscillator
            // yields three partials. All are read before Step moves it on.
            const double sine = tone.sine, octave = 2 * sine * tone.cosine, twelfth = sine * (3 - 4 * sine * sine);
            tone.Step();
            const double attack = std::min(t / Attack, 1.0), end = std::min((note.length + Release - t) / Release, 1.0);
            return note.loudness / 3 * attack * (2 - attack) * end * end * (sine + 0.35 * octave + 0.14 * twelfth);
        });
    }
}

}  // namespace Sounds
