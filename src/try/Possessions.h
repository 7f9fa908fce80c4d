#pragma once

#include <string>

/// Compares what the player owns at two moments, or in two runs of the game.
namespace Try::Possessions {

/// Saves the game, and lists everything in the save except what is sure to change by itself: one value a line, with
/// the names of its section and records, such as "Items/st/barn/i/coin/c = 150". Leaves out what lies in other scenes.
std::string List();

/// Returns the lines that only one of the lists has: those of `before` with a minus, and those of `now` with a plus.
std::string Compare(const std::string& before, const std::string& now);

}  // namespace Try::Possessions
