#pragma once

#include "Track.h"

namespace Sounds {

struct Note {
    double start = 0, length = 1;  // in seconds
    double key = 60;               // the MIDI note number; 60 is middle C
    double loudness = 1;
    float pan = 0;
};

using Instrument = void (*)(Track&, const Note&);

// These instruments decay naturally.
void Marimba(Track& track, const Note& note);
void Kalimba(Track& track, const Note& note);
void Guitar(Track& track, const Note& note);
void Bells(Track& track, const Note& note);
void Bass(Track& track, const Note& note);
// These instruments sustain for the length of the note.
void Flute(Track& track, const Note& note);
void Strings(Track& track, const Note& note);

}  // namespace Sounds
