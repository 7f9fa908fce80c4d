#pragma once

namespace Samples {

/// Registers the classes that the sample scenes name, and those of the game.
void RegisterSampleTypes();

}  // namespace Samples
