#pragma once

#include "engine/chance/Random.h"
#include "try/autoplay/Gestures.h"

namespace Try {

/// Taps, drags and changes the clock at random, to find crashes and logged errors. It prefers buttons, cards and
/// buildings to empty places, so that it gets deep into the game.
class RandomPlayer {
public:
    RandomPlayer(Gestures::Runner runner, uint64_t seed) : hands(std::move(runner)), random(seed) {}

    void Play(int moves);

private:
    void MakeMove();
    void VisitEntity();
    /// Returns a target of the script language.
    std::string AnyPoint();
    /// Returns the place of a `T` that a press would reach, or any point if there is none.
    template<class T>
    std::string AnyReachable();

    Gestures hands;
    Random random;
};

}  // namespace Try
