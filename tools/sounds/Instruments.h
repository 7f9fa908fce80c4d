#pragma once

#include "Track.h"

namespace Sounds {

struct Note {
    double start = 0, length = 1;  // in seconds
    double key = 60;               // 60 is the C in the middle of a piano
    double loudness = 1;
    float pan = 0;
};

using Instrument = void (*)(Track&, const Note&);

// These ring out by themselves.
void Marimba(Track& track, const Note& note);
void Kalimba(Track& track, const Note& note);
void Guitar(Track& track, const Note& note);
void Bells(Track& track, const Note& note);
void Bass(Track& track, const Note& note);
// These sound as long as the note.
void Flute(Track& track, const Note& note);
void Strings(Track& track, const Note& note);

}  // namespace Sounds
