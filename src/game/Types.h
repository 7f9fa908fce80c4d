#pragma once

namespace Game {

/// Puts the classes of this folder on the list, so that data files can name them.
void RegisterGameTypes();

}  // namespace Game
