/*
 * Holds the background music as text and plays it into tracks that loop. A Song first reads one
 * chord per bar, which fixes the length of the piece; Melody, Broken, Roots and Held then add
 * parts that begin at a bar counted from zero. Melody takes its notes from the text, while the
 * others derive theirs from the chords. All of them go through Play, and Finish comes last,
 * because it gives the track away.
 */
#include <sstream>
#include <stdexcept>

#include "Instruments.h"
#include "Sounds.h"

namespace Sounds {

namespace {

// Which key of the octave a letter from A to G names.
int Letter(char letter) {
    // The position in the string is the number of semitones above C: E is at 4, B at 11. There is
    // no sign for sharps, and small letters throw.
    const size_t place = std::string_view("C D EF G A B").find(letter);
    if (place == std::string_view::npos) throw std::logic_error(std::string("no such note: ") + letter);
    return static_cast<int>(place);
}

/// A piece of music that starts over at its end, written down in letters.
class Song {
public:
    Song(int beatsPerMinute, int beatsInBar, const std::string& chordPerBar)
        : beat(60.0 / beatsPerMinute), beatsInBar(beatsInBar), track(0) {
        std::istringstream text(chordPerBar);
        // The first letter is the root and a final "m" makes the chord minor, so "Am" is root 9,
        // minor.
        for (std::string name; text >> name;) chords.push_back({Letter(name[0]), name.ends_with('m')});
        // The length is known only now that the chords are counted, hence the empty track above.
        // Five spare seconds take the notes and the reverberation that ring on past the last bar.
        track = Track(Seconds(Bars()) + 5);
    }

    /// "E5:1.5" is an E for one and a half beats, "-:1" a rest, "|" the end of a bar.
    void Melody(Instrument instrument, int bar, const std::string& notes, double loudness, float pan = 0) {
        std::istringstream text(notes);
        // Counts beats from the start of `bar` and runs on over the bar lines, so Play gets values
        // beyond one bar.
        double at = 0;
        for (std::string word; text >> word;) {
            if (word == "|") {
                // Only proves that whole bars have passed since the start. Comparing with zero is
                // exact for halves and quarters; a length such as 0.33 would fail. The last bar is
                // checked only if a "|" follows it.
                if (std::remainder(at, beatsInBar) != 0)
                    throw std::logic_error("a wrong bar before beat " + std::to_string(at));
                continue;
            }
            const double beats = std::stod(word.substr(word.find(':') + 1));
            // The octave must be one digit right after the letter: E5 gives 4 + 12 * 5 + 12 = 76.
            // A rest plays nothing but still moves the beat on.
            if (word[0] != '-')
                Play(instrument, bar, at, beats, Letter(word[0]) + 12 * (word[1] - '0') + 12, loudness, pan);
            at += beats;
        }
    }

    /// Plays an arpeggio in each bar. `tones` are indices of chord tones, counted from the root.
    void Broken(Instrument instrument, int firstBar, int bars, const std::vector<int>& tones, double loudness,
                float pan) {
        for (int bar = firstBar; bar < firstBar + bars; bar++) {
            // The tones share the bar evenly: eight of them in four beats take half a beat each.
            const double step = static_cast<double>(beatsInBar) / static_cast<double>(tones.size());
            for (size_t i = 0; i < tones.size(); i++) {
                // A negative entry is a rest that keeps its place in the bar.
                if (tones[i] < 0) continue;
                // Semitones above the root: root, fifth, octave, the third above that, the fifth
                // above that and the second octave. Entries of `tones` must therefore stay below
                // 6.
                const int steps[] = {0, 7, 12, chords[bar].minor ? 15 : 16, 19, 24};
                // Root picks the chord's root from the twelve keys 40 to 51, so C is 48. The first
                // tone of each bar is a fifth louder.
                Play(instrument, bar, static_cast<double>(i) * step, step, Root(bar, 40) + steps[tones[i]],
                     loudness * (i == 0 ? 1.2 : 1), pan);
            }
        }
    }

    /// The root at the given beats of each bar.
    void Roots(int firstBar, int bars, std::initializer_list<double> beats, double loudness) {
        // The roots lie within the twelve keys from 33: C is 36 and G is 43.
        for (int bar = firstBar; bar < firstBar + bars; bar++)
            for (const double at : beats) Play(Bass, bar, at, 1, Root(bar, 33), loudness, 0);
    }

    /// The whole chord for the whole bar, each tone as near as possible to where it was.
    void Held(Instrument instrument, int firstBar, int bars, double loudness) {
        // Folds each tone into the keys 55 to 66, which keeps the steps between chords small. C
        // major becomes 60, 64, 55 and F major 65, 57, 60, so the C stays where it is.
        for (int bar = firstBar; bar < firstBar + bars; bar++)
            for (const int tone : {0, chords[bar].minor ? 3 : 4, 7})
                Play(instrument, bar, 0, beatsInBar, 55 + (chords[bar].root + tone + 5) % 12, loudness, 0);
    }

    int Bars() const { return static_cast<int>(chords.size()); }

    Track Finish() {
        // Reverberation goes first, so that its tail is already on the track when the loop is
        // made. The loop's length is that of the bars alone, without the spare seconds.
        track.Reverberate(1.8, 0.35f);
        track.MakeLoop(Seconds(Bars()));
        // A member is not moved by a plain return, so the move is spelled out. The song has no
        // usable track afterwards.
        return std::move(track);
    }

private:
    struct Chord {
        int root;
        bool minor;
    };

    double Seconds(int bars) const { return bars * beatsInBar * beat; }
    /// The chord's root in the octave that starts at a key.
    int Root(int bar, int lowest) const { return lowest + (chords[bar].root - lowest % 12 + 12) % 12; }
    // Plays a note with slightly randomised timing and loudness.
    void Play(Instrument instrument, int bar, double at, double beats, int key, double loudness, float pan) {
        // Notes come up to 12 ms late but never early, so the first note cannot start before zero.
        // All parts draw from one `random`, so adding a note changes the timing of those played
        // after it.
        instrument(track, {.start = Seconds(bar) + at * beat + random.Between(0, 0.012f),
                           .length = beats * beat,
                           .key = static_cast<double>(key),
                           .loudness = loudness * random.Between(0.85f, 1.05f),
                           .pan = pan});
    }

    // Seconds per beat, about 0.714 at 84 beats a minute.
    double beat;
    int beatsInBar;
    std::vector<Chord> chords;
    Track track;
    Engine::Random random;
};

}  // namespace

Track Morning() {
    // 28 bars of four beats, 80 s in all. The bar numbers below follow these rows, and `chords` is
    // read without a range check, so no part built on chords may reach past bar 28.
    Song song(84, 4,
              "C Am F G  C Am Dm G "  // marimba
              "C Am F G  C Am G C "   // marimba, ending on the tonic
              "F C Dm Am  F C G G "   // flute
              "F G C G");             // transition back to the beginning
    song.Melody(Marimba, 0,
                "E5:1.5 G5:.5 A5:1 G5:1 | E5:1.5 D5:.5 C5:2 | A4:1 C5:1 D5:1.5 C5:.5 | D5:3 -:1 | "
                "E5:1.5 G5:.5 A5:1 C6:1 | A5:1.5 G5:.5 E5:2 | D5:1 A5:1 G5:1 E5:1 | D5:3 -:1 |",
                0.8, -0.1f);
    song.Melody(Marimba, 8,
                "E5:1.5 G5:.5 A5:1 G5:1 | E5:1.5 D5:.5 C5:1 E5:1 | A5:1 C6:1 A5:1 G5:1 | D5:1.5 E5:.5 G5:2 | "
                "E5:1.5 D5:.5 C5:1 G4:1 | A4:1 C5:1 E5:2 | D5:1.5 E5:.5 D5:1 G4:1 | C5:3 -:1 |",
                0.8, -0.1f);
    song.Melody(Flute, 16,
                "A5:2 C6:1 A5:1 | G5:3 E5:1 | D5:1 A5:1.5 G5:.5 E5:1 | E5:3 -:1 | "
                "A5:2 C6:1 D6:1 | C6:1.5 A5:.5 G5:2 | G5:1 E5:1 D5:1 E5:1 | D5:3 -:1 |",
                0.21, 0.15f);
    song.Melody(Bells, 24, "-:1 C6:1 A5:1 C6:1 | -:1 D6:1 G5:1 D6:1 | -:1 E6:1 C6:1 G5:1 | D6:2 -:2 |", 0.4, 0.3f);
    // Accompaniment: the marimba for the flute, and the flute for the marimba.
    song.Broken(Marimba, 16, 8, {-1, 3, -1, 4, -1, 3, -1, 4}, 0.22, -0.4f);
    // Long notes under the last four bars of the second marimba tune.
    song.Melody(Flute, 12, "G5:4 | E5:4 | D5:2 G5:2 | E5:3 -:1 |", 0.16, 0.3f);

    song.Broken(Guitar, 0, 8, {0, 1, 2, 3, 4, 3, 2, 1}, 0.23, 0.25f);
    song.Broken(Guitar, 8, 8, {0, 2, 3, 2, 4, 2, 3, 2}, 0.23, 0.25f);
    song.Broken(Guitar, 16, 8, {0, 1, 2, 4, 3, 4, 2, 1}, 0.23, 0.25f);
    song.Broken(Guitar, 24, 4, {0, 1, 2, 3}, 0.26, 0.25f);
    song.Roots(0, 8, {0}, 0.5);
    // The second stroke falls half a beat after the third beat and gives the middle sections more
    // drive than the outer ones.
    song.Roots(8, 16, {0, 2.5}, 0.5);
    song.Roots(24, 4, {0}, 0.5);
    song.Held(Strings, 0, 28, 0.1);
    return song.Finish();
}

Track Evening() {
    Song song(88, 3,
              "G Em C D  G Em Am D "
              "G Em C D  G C D G "
              "Em G C G  Em G C D "
              "C G Am Em  C G Am D "
              "G Em C D  G C D G");
    // Played at bars 8 and 32, which have the same eight chords; a change to one of those rows
    // must be made in the other too.
    const std::string home =
        "D5:2 E5:1 | G5:2 B5:1 | A5:1 G5:1 E5:1 | D5:2 A4:1 | B4:1 D5:1 G5:1 | E5:2 D5:1 | A4:1 B4:1 A4:1 | G4:3 |";
    song.Melody(Kalimba, 0,
                "D5:2 E5:1 | G5:2 E5:1 | E5:1 G5:1 E5:1 | D5:3 | B4:2 D5:1 | E5:2 B4:1 | A4:1 E5:1 D5:1 | A4:2 B4:1 |",
                0.55, 0.1f);
    song.Melody(Kalimba, 8, home, 0.55, 0.1f);
    song.Melody(Flute, 16,
                "B5:2 A5:1 | G5:1 A5:1 B5:1 | G5:2 E5:1 | D5:3 | B5:2 A5:1 | G5:1 A5:1 D6:1 | E5:2 G5:1 | A5:2 -:1 |",
                0.24, -0.15f);
    song.Melody(Bells, 24,
                "-:1 E5:1 G5:1 | -:1 D5:1 G5:1 | -:1 E5:1 A5:1 | B5:3 | -:1 E5:1 G5:1 | -:1 D5:1 B5:1 | A5:1 G5:1 E5:1 "
                "| D5:3 |",
                0.42, -0.3f);
    song.Melody(Kalimba, 32, home, 0.55, 0.1f);
    song.Melody(Flute, 32, "B4:3 | B4:3 | C5:3 | A4:3 | D5:3 | C5:3 | D5:3 | B4:3 |", 0.12, -0.3f);

    song.Broken(Guitar, 0, 24, {0, 2, 3, 4, 3, 2}, 0.24, -0.25f);
    // Three tones instead of six slow the guitar to one per beat while the bells play.
    song.Broken(Guitar, 24, 8, {0, 2, 3}, 0.24, -0.25f);
    song.Broken(Guitar, 32, 8, {0, 2, 3, 4, 3, 2}, 0.24, -0.25f);
    song.Roots(0, 40, {0}, 0.5);
    song.Held(Strings, 0, 40, 0.11);
    return song.Finish();
}

// A waltz for the whole town.
Track Festival() {
    Song song(132, 3,
              "C G Am F  C F G C "   // flute
              "C G Am F  C F G C "   // marimba and bells
              "F C Dm Am  F C G G "  // flute
              "C G Am F  C F G C");
    // Used at bars 0, 8 and 24, all over the same row of chords, by the flute once and the marimba
    // twice.
    const std::string dance =
        "E5:2 G5:1 | D5:2 G5:1 | C5:1 E5:1 A5:1 | A5:2 G5:1 | E5:1 G5:1 C6:1 | A5:2 F5:1 | D5:1 B4:1 D5:1 | C5:3 |";
    song.Melody(Flute, 0, dance, 0.24, -0.1f);
    song.Melody(Marimba, 8, dance, 0.75, -0.1f);
    song.Melody(Bells, 8, "-:3 | B5:3 | -:3 | C6:3 | -:3 | C6:3 | B5:3 | -:1 E6:1 C6:1 |", 0.32, 0.3f);
    song.Melody(Flute, 16,
                "C6:2 A5:1 | G5:1 A5:1 G5:1 | F5:2 A5:1 | E5:3 | C6:2 A5:1 | G5:1 C6:1 E6:1 | D6:3 | B5:2 -:1 |", 0.24,
                0.1f);
    song.Melody(Marimba, 24, dance, 0.7, -0.15f);
    song.Melody(Flute, 24, "C6:3 | B5:3 | A5:3 | C6:3 | C6:3 | A5:3 | B5:3 | C6:3 |", 0.17, 0.25f);
    song.Melody(Bells, 24, "-:3 | -:1 D6:1 B5:1 | -:3 | -:1 A5:1 C6:1 | -:3 | -:1 C6:1 A5:1 | -:3 | E6:1 G6:1 C6:1 |",
                0.3, 0.35f);
    // The guitar rests on the first beat, which the bass takes, and plays the other two: the usual
    // waltz pattern.
    song.Broken(Guitar, 0, 32, {-1, 3, 4}, 0.3, -0.3f);
    song.Broken(Kalimba, 16, 16, {2, 4, 3}, 0.16, 0.35f);
    song.Roots(0, 32, {0}, 0.6);
    song.Held(Strings, 0, 32, 0.12);
    return song.Finish();
}

}  // namespace Sounds
