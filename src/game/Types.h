#pragma once

namespace Game {

/// Puts the classes of this folder on the list, so that data files can name them.
/// Registers all classes and layers that content may name, and the start-up hooks and resets of all libraries.
void RegisterGameTypes();

}  // namespace Game
