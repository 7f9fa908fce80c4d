#pragma once

namespace Game {

/// From now on, "Show me" leads to the exit while the player is away from home and the item can't be had where they
/// are.
void LeadHomeForItems();

}  // namespace Game
