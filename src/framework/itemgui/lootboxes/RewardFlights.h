#pragma once

#include "engine/events/Event.h"
#include "items/inventory/PlayerItems.h"

namespace Tolvar::SDK {

class AttractedParticles;
class GUIList;

/// The item animations that the lootbox windows share.
namespace RewardFlights {

/// Lets each item drop from the widget at the same index and fly to its counter. The inventory doesn't change.
void Drop(const ItemList& items, const GUIList& widgets, double factor = 1);

/// Sends a pooled copy of `effect` from the world position `start` to `widget`. The flag of `onHit` is true for the
/// last particle. If nothing flies, that hit is reported at once and the result is null.
Ref<AttractedParticles> Send(const Ref<AttractedParticles>& effect, const Item& item, Vec3 start, SceneObject& widget,
                             const Action<bool>& onHit);

/// Returns the number that a widget shows after a hit: a fifth of the way from `shown` to `actual`.
inline double Approach(double shown, double actual) { return 0.2 * actual + 0.8 * shown; }

}  // namespace RewardFlights

}  // namespace Tolvar::SDK
