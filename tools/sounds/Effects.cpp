/*
 * Builds short sound effects, one function for each, out of sine tones, decaying rings and
 * filtered noise. Each function creates a Track of fixed length in seconds, adds its sounds at
 * their start times and returns it; reverberation, where used, is the last step, over the finished
 * mix. The lambdas given to Add turn the time since a sound's start into one sample. Many of them
 * keep a phase or a filter in local variables, so they depend on being run once per sample, in
 * order, before Add returns. Each Random has a constant seed, which keeps the noise the same from
 * run to run.
 */
#include "Instruments.h"
#include "Sounds.h"

using Engine::Random;

namespace Sounds {

namespace {

void Bubble(Track& track, double start, double frequency, double loudness, float pan = 0) {
    // Lasts 25 periods of the starting frequency, so high bubbles are shorter: 210 Hz gives 0.119
    // s, 1000 Hz gives 0.025 s. The frequency must not be zero.
    const double length = 25 / frequency;
    double phase = 0;
    track.Add(start, length, pan, [&](double t) {
        const double share = t / length;
        // The pitch rises with the square of the share, up to 1.6 times `frequency`. As it changes
        // with each sample, the phase is summed in steps of 1 / Rate; a sine of the current pitch
        // times `t` would bend too far.
        phase += 2 * Engine::Pi * frequency * (1 + 0.6 * share * share) / Rate;
        // The ramp is complete after a twelfth of the length, about two periods, so the tone
        // starts without a click. exp(-5) would still leave 0.7 percent at the end; the last
        // factor takes it to zero.
        return loudness * std::sin(phase) * std::min(share * 12, 1.0) * std::exp(-5 * share) * (1 - share);
    });
}

void Whoosh(Track& track, double length, double from, double to) {
    Random random(1);
    Air air;
    track.Add(0, length, 0, [&](double t) {
        // The frequency glides by equal ratios, not equal steps: between 500 and 2200 it is 1049
        // at half time. Both ends must be above zero; a `to` below `from` makes it fall.
        return air(Noise(random), from * std::pow(to / from, t / length), 1.2) * Hump(t, length);
    });
}

void Knock(Track& track, double start, double loudness) {
    // Takes each ring by value, because the elements of an initialiser list are constant and three
    // fields are set below. The loudness values are relative: a knock of 0.8 gives 0.8, 0.48, 0.28
    // and 0.08.
    for (Ring ring :
         {Ring{.frequency = 190, .loudness = 1, .fade = 0.24}, Ring{.frequency = 430, .loudness = 0.6, .fade = 0.17},
          Ring{.frequency = 910, .loudness = 0.35, .fade = 0.11},
          Ring{.frequency = 2350, .loudness = 0.1, .fade = 0.12}}) {
        ring.start = start;
        ring.loudness *= loudness;
        ring.attack = 0.001;
        track.Add(ring);
    }
}

/// A formant synthesiser. For a fraction of the length, `shape` returns the pitch, the two formant frequencies and the
/// loudness.
struct Throat {
    double pitch, low, high, loudness;
};
// Asks `shape` for a new Throat at each sample, so pitch and vowel can move within one call. The
// pulse and the breath form one source, which goes through two filters side by side; each needs a
// Band of its own because they run at different frequencies.
template<class Shape>
void Call(Track& track, double start, double length, Shape shape) {
    Random random(7);
    Band first, second;
    double phase = 0, tremble = 0;
    track.Add(start, length, 0, [&](double t) {
        const Throat throat = shape(t / length);
        // Moves only 0.2 percent of the way towards each new noise value, which leaves a slow,
        // small drift. It unsteadies the pitch on the next line.
        tremble += 0.002 * (Noise(random) - tremble);
        // Counts cycles, not radians. fmod keeps the value below 1, and the two branches of the
        // pulse below need that range.
        phase = std::fmod(phase + throat.pitch * (1 + 0.6 * tremble) / Rate, 1);
        // A pulse that opens slowly and shuts fast, and some breath.
        const auto buzz = static_cast<float>(phase < 0.6 ? std::pow(std::sin(Engine::Pi * phase / 1.2), 2)
                                                         : std::pow(1 - (phase - 0.6) / 0.4, 3));
        // 0.4 is the mean of the pulse: the rise contributes 0.6 * 1/2 and the fall 0.4 * 1/4.
        // Taking it away centres the source around zero.
        const float source = buzz - 0.4f + 0.03f * Noise(random);
        return throat.loudness * (first(source, throat.low, 5) + 0.5 * second(source, throat.high, 8) + 0.1 * source);
    });
}

/// A short burst of noise around `frequency` that starts at once and dies away.
void Crack(Track& track, double start, double length, double frequency, double loudness) {
    Random random(2);
    Band band;
    track.Add(start, length, 0, [&](double t) {
        // One millisecond of ramp avoids a click. The fourth power then empties the burst quickly:
        // a sixteenth is left at half the length and nothing at the end.
        return loudness * band(Noise(random), frequency, 1) * std::min(t / 0.001, 1.0) * std::pow(1 - t / length, 4);
    });
}

}  // namespace

Track Tap() {
    Track track(0.12);
    track.Add({.frequency = 740, .loudness = 1, .fade = 0.08, .attack = 0.001});
    track.Add({.frequency = 1980, .loudness = 0.25, .fade = 0.03, .attack = 0.0005});
    return track;
}

Track Pop() {
    constexpr double Length = 0.11;
    Track track(0.14);
    double phase = 0;
    track.Add(0, Length, 0, [&](double t) {
        const double share = t / Length;
        // Climbs from 330 to 990 Hz by equal ratios, with 572 Hz at half time.
        phase += 2 * Engine::Pi * 330 * std::pow(3, share) / Rate;
        return std::sin(phase) * std::min(share * 15, 1.0) * std::pow(1 - share, 2);
    });
    return track;
}

Track Coins() {
    Track track(0.9);
    Random random(3);
    // One entry for each of the five coins in the loop below; a sixth coin needs a new value in
    // both tables and a new loop limit.
    constexpr double Starts[] = {0, 0.06, 0.13, 0.17, 0.27}, Keys[] = {91, 96, 93, 100, 96};
    // The ratios form no harmonic series, which makes the coins sound like metal. Higher rings are
    // weaker and shorter: at 2.31 the loudness factor is 0.19 and the fade 0.22. Detuning by up to
    // one percent is drawn for each ring, so the two coins of key 96 still differ.
    for (int i = 0; i < 5; i++)
        for (const double ratio : {1.0, 1.51, 2.31, 3.07})
            track.Add({.start = Starts[i],
                       .frequency = Frequency(Keys[i]) * ratio * random.Between(0.99f, 1.01f),
                       .loudness = (i == 4 ? 1 : 0.7) / ratio / ratio,
                       .fade = 0.5 / ratio,
                       .attack = 0.001});
    return track;
}

Track Building() {
    Track track(0.75);
    Knock(track, 0, 0.8);
    Knock(track, 0.2, 0.7);
    Knock(track, 0.4, 1);
    track.Reverberate(0.3, 0.2f);
    return track;
}

Track Ready() {
    Track track(1.6);
    // The second bell is louder and five semitones higher, so the pair rises.
    Bells(track, {.start = 0, .key = 79, .loudness = 0.7});
    Bells(track, {.start = 0.11, .key = 84, .loudness = 1});
    track.Reverberate(1, 0.2f);
    return track;
}

// A cloth is pulled away, and a short flourish follows.
Track Unveil() {
    Track track(1.8);
    Whoosh(track, 0.3, 500, 2200);
    constexpr double Keys[] = {72, 76, 79, 84};
    for (int i = 0; i < 4; i++) {
        // The notes of a C major chord climb from 0.16 to 0.37 s, the first of them under the
        // whoosh; the bells then strike all four together at 0.42 s.
        Kalimba(track, {.start = 0.16 + 0.07 * i, .key = Keys[i], .loudness = 0.6});
        Bells(track, {.start = 0.42, .key = Keys[i], .loudness = 0.25});
    }
    track.Reverberate(1, 0.2f);
    return track;
}

// Something heavy leaves the ground with a short upward slide.
Track Lift() {
    Track track(0.2);
    // The two bubbles overlap: this one ends at 0.129 s, the next at 0.136 s, both within the
    // track.
    Bubble(track, 0.01, 210, 1);
    Bubble(track, 0.06, 330, 0.6);
    return track;
}

Track PutDown() {
    Track track(0.3);
    track.Add({.frequency = 95, .loudness = 1, .fade = 0.22, .attack = 0.003});
    track.Add({.frequency = 190, .loudness = 0.6, .fade = 0.14});
    Crack(track, 0, 0.08, 500, 1);
    return track;
}

// A small bell over a door swings three times.
Track ShopBell() {
    Track track(1.5);
    for (int swing = 0; swing < 3; swing++) {
        // Gives keys 93, 91, 93 with loudness 1, 0.75 and 0.5. The keys are written as doubles
        // because braces reject an int that is not a constant where a double is expected.
        Bells(track, {.start = 0.09 * swing, .key = swing == 1 ? 91.0 : 93.0, .loudness = 1 - 0.25 * swing});
    }
    track.Reverberate(0.6, 0.15f);
    return track;
}

Track LevelUp() {
    Track track(2.8);
    // These are integers, so `- 12.0` and `+ 0.0` below also convert them to double; without that
    // the braces would not compile.
    constexpr int Keys[] = {72, 76, 79, 84};
    for (int i = 0; i < 4; i++) {
        Marimba(track, {.start = 0.11 * i, .key = Keys[i] - 12.0, .loudness = 0.7});
        Kalimba(track, {.start = 0.11 * i, .key = Keys[i] + 0.0, .loudness = 0.7});
        Bells(track, {.start = 0.5, .key = Keys[i] + 0.0, .loudness = 0.4});
        // Strings sound for 1.4 s beyond their length, so they end at 0.1 + 0.9 + 1.4 = 2.4 s,
        // before the track does.
        Strings(track, {.start = 0.1, .length = 0.9, .key = Keys[i] - 12.0, .loudness = 0.3});
    }
    Bells(track, {.start = 0.62, .key = 91, .loudness = 0.25});
    Bells(track, {.start = 0.74, .key = 96, .loudness = 0.2});
    track.Reverberate(1.4, 0.25f);
    return track;
}

Track WindowOpens() {
    Track track(0.24);
    Whoosh(track, 0.24, 350, 1700);
    return track;
}

Track WindowCloses() {
    Track track(0.2);
    Whoosh(track, 0.2, 1500, 300);
    return track;
}

Track Error() {
    Track track(0.42);
    // These rings only carry a start and a frequency; the ones that sound are built inside the
    // loops, three for each, an octave apart. Their loudness is 1, 0.25 and 0.0625. The second
    // tone lies four semitones below the first.
    for (const Ring& ring :
         {Ring{.start = 0, .frequency = Frequency(57)}, Ring{.start = 0.13, .frequency = Frequency(53)}})
        for (const double ratio : {1.0, 2.0, 4.0})
            track.Add({.start = ring.start,
                       .frequency = ring.frequency * ratio,
                       .loudness = 1 / ratio / ratio,
                       .fade = 0.22 / std::sqrt(ratio)});
    return track;
}

// Stalks and leaves that brush past, then something comes loose.
Track Harvest() {
    Track track(0.6);
    Random random(5);
    for (int i = 0; i < 130; i++) {
        // The noise inside Add draws from the same `random` as these values, so a change to one
        // rustle's length alters all the rustles after it.
        const double start = random.Between(0, 0.4f), length = random.Between(0.004f, 0.02f);
        const double frequency = random.Between(1800, 5500),
                     loudness = random.Between(0.1f, 1) * (0.3 + Hump(start, 0.4));
        // A new filter for each rustle, so that none starts with what the last one left behind.
        Band leaf;
        track.Add(start, length, 0,
                  [&](double t) { return loudness * leaf(Noise(random), frequency, 1.5) * Hump(t, length); });
    }
    Bubble(track, 0.36, 420, 1.2);
    return track;
}

// A handful of seeds that patter onto soft earth.
Track Sow() {
    Track track(0.5);
    Random random(8);
    for (int i = 0; i < 28; i++) {
        // An exponent below 1 moves the seeds towards the end: a draw of 0.5 lands at 0.207 s, not
        // 0.18 s. Braced values are evaluated from left to right, so each seed draws its start,
        // pitch and loudness in that order.
        track.Add({.start = 0.36 * std::pow(random.Unit(), 0.8),
                   .frequency = random.Between(260, 640),
                   .loudness = random.Between(0.3f, 1),
                   .fade = 0.035,
                   .attack = 0.001});
    }
    Crack(track, 0, 0.3, 900, 0.5);
    return track;
}

Track Splash() {
    Track track(0.9);
    Random random(6);
    Band water;
    track.Add(0, 0.5, 0, [&](double t) {
        // The filter falls from 1850 Hz towards 350 Hz and passes 960 Hz after 0.1 s, while the
        // loudness drops at the same rate. The factor (1 - t / 0.5) closes the last one percent
        // that the exponential leaves.
        return 1.5 * water(Noise(random), 350 + 1500 * std::exp(-9 * t), 0.8) * std::min(t / 0.01, 1.0) *
               std::exp(-9 * t) * (1 - t / 0.5);
    });
    for (int i = 0; i < 22; i++) {
        // An exponent above 1 crowds the drops near the start: a draw of 0.5 gives 0.252 s, not
        // 0.34 s. Later drops are also quieter, from 0.48 down to 0.18.
        const double start = 0.04 + 0.6 * std::pow(random.Unit(), 1.5);
        Bubble(track, start, random.Between(450, 1500), 0.5 * (1 - start));
    }
    return track;
}

// "M" with closed lips, then "oo" that opens towards "oh" and sinks.
Track Cow() {
    Track track(1.5);
    Call(track, 0, 1.3, [](double share) {
        // The argument runs from 0.05 to 0.85, so the mouth is neither fully shut at the start nor
        // back where it began at the end. The same value drives both formants and part of the
        // loudness.
        const double open = Hump(std::min(share * 0.8 + 0.05, 0.95), 1);
        // Starts at 120 Hz, peaks near 158 Hz after about 37 percent of the call and sinks to 100
        // Hz.
        return Throat{.pitch = 120 + 45 * std::sin(Engine::Pi * std::pow(share, 0.7)) - 20 * share,
                      .low = 240 + 260 * open,
                      .high = 700 + 250 * open,
                      .loudness = std::pow(std::sin(Engine::Pi * std::pow(share, 0.6)), 1.2) * (0.4 + 0.6 * open)};
    });
    track.Reverberate(0.5, 0.15f);
    return track;
}

Track Hen() {
    Track track(0.85);
    constexpr double Starts[] = {0, 0.17, 0.36}, Lengths[] = {0.07, 0.07, 0.26}, Tops[] = {430, 450, 620};
    for (int i = 0; i < 3; i++)
        Call(track, Starts[i], Lengths[i], [&](double share) {
            // Each cluck starts at three quarters of its top pitch, reaches the top after a
            // quarter of its length and falls back: the last one goes from 465 to 620 Hz and down
            // again.
            return Throat{.pitch = Tops[i] * (0.75 + 0.25 * std::sin(Engine::Pi * std::sqrt(share))),
                          .low = 900 + 300 * Hump(share, 1),
                          .high = 2100,
                          .loudness = std::sin(Engine::Pi * std::pow(share, 0.5)) * (i == 2 ? 1 : 0.7)};
        });
    track.Reverberate(0.3, 0.1f);
    return track;
}

// Two yips, each a tone whose pitch rises and falls.
Track Puppy() {
    constexpr double Length = 0.11;
    Track track(0.45);
    for (const double start : {0.01, 0.21}) {
        track.Add(start, Length, 0, [](double t) {
            const double angle = Engine::Pi * t / Length;
            // This is the integral of a pitch of 480 + 300 * sin(angle) Hz, so the yip goes from
            // 480 to 780 Hz and back. With the phase in closed form, the lambda keeps no state
            // between samples.
            const double phase = 2 * Engine::Pi * 480 * t + 2 * 300 * Length * (1 - std::cos(angle));
            return (std::sin(phase) + 0.7 * std::sin(2 * phase) + 0.35 * std::sin(3 * phase)) * std::sin(angle);
        });
    }
    return track;
}

// Two blows of an axe; the second one splits the wood.
Track Chop() {
    Track track(0.9);
    for (const double start : {0.01, 0.41}) {
        Knock(track, start, 0.8);
        Crack(track, start, 0.06, 2200, 2);
    }
    // The split starts 0.04 s after the second blow and outlasts that blow's own crack.
    Crack(track, 0.45, 0.2, 1300, 1.2);
    track.Reverberate(0.3, 0.15f);
    return track;
}

// Two blows of steel on stone, then trickling gravel.
Track Strike() {
    Track track(1);
    for (const double start : {0.01, 0.41}) {
        // No two of these are in a simple ratio, so they ring like metal rather than as a chord;
        // 900 / frequency makes the higher ones weaker, from 0.61 to 0.24.
        for (const double frequency : {1480.0, 2390.0, 3710.0})
            track.Add(
                {.start = start, .frequency = frequency, .loudness = 900 / frequency, .fade = 0.2, .attack = 0.0005});
        Crack(track, start, 0.05, 900, 2);
    }
    Random random(4);
    // Twelve grains of 0.03 s follow each other without a gap up to 0.84 s. Their loudness falls
    // from 0.8 to 0.25 and would reach zero at a seventeenth.
    for (int i = 0; i < 12; i++) Crack(track, 0.48 + 0.03 * i, 0.03, random.Between(1200, 3500), 0.8 - 0.05 * i);
    track.Reverberate(0.3, 0.15f);
    return track;
}

// Four strokes of a saw. The teeth chop the noise, and a push sounds higher than a pull.
Track Sawing() {
    constexpr double Stroke = 0.21;
    Track track(0.9);
    Random random(10);
    for (int i = 0; i < 4; i++) {
        // The filter is new for each stroke, but `random` runs on, so the four strokes do not
        // repeat the same noise.
        Band blade;
        track.Add(0.01 + Stroke * i, Stroke, 0, [&](double t) {
            // Swings between 0.2 and 1 at 95 Hz, about 20 teeth in a stroke; it does not reach
            // zero, so the hiss never breaks off between teeth.
            const double teeth = 0.6 + 0.4 * std::sin(2 * Engine::Pi * 95 * t);
            return blade(Noise(random), (i % 2 == 0 ? 1700 : 1200) + 400 * Hump(t, Stroke), 3) * teeth *
                   Hump(t, Stroke);
        });
    }
    return track;
}

// A gust blows the fog away while a chord rises.
Track LandOpens() {
    Track track(2.6);
    Whoosh(track, 1.5, 250, 1500);
    constexpr double Keys[] = {67, 72, 76, 79, 84};
    // The last note starts at 0.77 s, while the gust is still blowing.
    for (int i = 0; i < 5; i++) Kalimba(track, {.start = 0.25 + 0.13 * i, .key = Keys[i], .loudness = 0.35});
    track.Reverberate(1.3, 0.25f);
    return track;
}

// An iron door falls shut, and the fire behind it blazes up and crackles.
Track Oven() {
    Track track(1.2);
    // The door hits twice, the second time with 0.4 of the loudness. Higher rings are weaker and
    // shorter: 310 Hz fades with 0.29, 1985 Hz with 0.045.
    for (const double start : {0.0, 0.07})
        for (const double frequency : {310.0, 742.0, 1130.0, 1985.0})
            track.Add({.start = start,
                       .frequency = frequency,
                       .loudness = (start > 0 ? 0.4 : 1) * 200 / frequency,
                       .fade = 90 / frequency,
                       .attack = 0.001});
    Random random(8);
    Air air;
    // The fire swells and dies between 0.08 and 1.08 s, with one Hump moving both its filter and
    // its loudness.
    track.Add(0.08, 1, 0, [&](double t) { return 2.2 * air(Noise(random), 240 + 260 * Hump(t, 1), 0.8) * Hump(t, 1); });
    for (int i = 0; i < 24; i++) {
        const double start = random.Between(0.2f, 1.1f), frequency = random.Between(1500, 4500);
        track.Add({.start = start,
                   .frequency = frequency,
                   .loudness = random.Between(0.05f, 0.3f),
                   .fade = 0.02,
                   .attack = 0.0005});
    }
    track.Reverberate(0.3, 0.1f);
    return track;
}

// Butter sizzles in a hot pan.
Track Pan() {
    constexpr double Length = 1.1;
    Track track(Length);
    Random random(16);
    Air air;
    track.Add(0, Length, 0, [&](double t) {
        return 2 * air(Noise(random), 3600, 0.7) * std::min(t / 0.03, 1.0) * std::pow(1 - t / Length, 1.5);
    });
    for (int i = 0; i < 30; i++) {
        // Starts stop at 0.8 s, so the spatter is over before the hiss runs out at 1.1 s.
        Crack(track, 0.8 * random.Unit(), 0.015, random.Between(2200, 5500), random.Between(0.3f, 1));
    }
    return track;
}

// The shuttle flies through a loom, and the comb beats the thread home; then the same the other way.
Track Loom() {
    Track track(0.95);
    Random random(17);
    for (const double start : {0.0, 0.38}) {
        Air air;
        track.Add(start, 0.2, 0, [&](double t) { return air(Noise(random), 1300, 1.2) * Hump(t, 0.2); });
        // The first beat falls 0.02 s before the shuttle's noise ends, the second, softer one 0.05
        // s after it.
        Knock(track, start + 0.18, 0.9);
        Knock(track, start + 0.25, 0.4);
    }
    track.Reverberate(0.3, 0.15f);
    return track;
}

// A wavering tone that climbs by an octave.
Track Saucer() {
    constexpr double Length = 1.1;
    Track track(1.8);
    double phase = 0;
    track.Add(0.01, Length, 0, [&](double t) {
        // Rises from 420 to 840 Hz, with a wobble of 28 Hz either way, seven times a second.
        // Summing the phase keeps the tone continuous while both movements overlap.
        phase += 2 * Engine::Pi * (420 * std::exp2(t / Length) + 28 * std::sin(2 * Engine::Pi * 7 * t)) / Rate;
        return (std::sin(phase) + 0.3 * std::sin(2 * phase)) * Hump(t, Length);
    });
    track.Reverberate(1, 0.3f);
    return track;
}

// A firework rocket hisses and whistles on its way up.
Track Rocket() {
    constexpr double Length = 1.05;
    Track track(1.4);
    Random random(13);
    Air air;
    double phase = 0;
    track.Add(0, Length, 0, [&](double t) {
        // Full loudness comes after an eighth of the flight, about 0.13 s, and then drains away to
        // zero. It scales hiss and whistle alike.
        const double share = t / Length, loudness = std::min(share * 8, 1.0) * std::pow(1 - share, 0.7);
        // The whistle climbs from 1250 to 2750 Hz and flutters by 25 Hz, 31 times a second.
        phase += 2 * Engine::Pi * (1250 + 1500 * share + 25 * std::sin(2 * Engine::Pi * 31 * t)) / Rate;
        return loudness * (1.6 * air(Noise(random), 900 + 1800 * share, 0.8) + 0.12 * std::sin(phase));
    });
    track.Reverberate(0.8, 0.2f);
    return track;
}

// A firework bursts high above the valley, whose hills return the bang.
Track Bang() {
    Track track(3.2);
    Random random(14);
    // The bang and two echoes, as start and loudness. Each pass makes its own filter and phase but
    // draws on in `random`, so the echoes are not exact copies.
    for (const auto& [start, loudness] : {std::pair{0.0, 1.0}, {0.42, 0.16}, {0.71, 0.09}}) {
        Air air;
        double phase = 0;
        track.Add(start, 1.3, 0, [&](double t) {
            // The boom drops from 113 Hz towards 38 Hz and is at about 75 Hz after 0.05 s.
            phase += 2 * Engine::Pi * (38 + 75 * std::exp(-14 * t)) / Rate;
            const double boom = std::sin(phase) * std::exp(-5.5 * t);
            const double burst = 2.4 * air(Noise(random), 140 + 1500 * std::exp(-22 * t), 0.5) * std::exp(-7 * t);
            return loudness * (boom + burst) * std::min(t / 0.002, 1.0) * (1 - t / 1.3);
        });
    }
    Crack(track, 0, 0.07, 1100, 1.6);
    track.Reverberate(2, 0.35f);
    return track;
}

// The sparks of a firework crackle as they fall.
Track Crackle() {
    Track track(2.2);
    Random random(15);
    for (int i = 0; i < 90; i++) {
        // Sparks gather towards the end of the 1.7 s but grow fainter. Dividing by 1.9 below keeps
        // the factor at 0.1 or more, so even the last spark has some loudness.
        const double start = 1.7 * std::pow(random.Unit(), 0.8);
        Crack(track, start, random.Between(0.008f, 0.03f), random.Between(1800, 5200),
              random.Between(0.2f, 1) * (1 - start / 1.9));
    }
    track.Reverberate(1, 0.3f);
    return track;
}

}  // namespace Sounds
