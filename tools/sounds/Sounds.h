/*
 * Offers the sounds as functions without parameters, each returning a whole stereo Track by value.
 * Those in Vehicles.cpp synthesise it anew on every call, with fixed seeds for the noise, so
 * repeated calls give equal samples.
 */
#pragma once

#include "Track.h"

namespace Sounds {

Track Tap();
Track Pop();
Track Coins();
Track Building();
Track Ready();
Track Unveil();
Track Lift();
Track PutDown();
Track LevelUp();
Track WindowOpens();
Track WindowCloses();
Track Error();
Track Harvest();
Track Sow();
Track Splash();
Track Cow();
Track Hen();
Track Puppy();
Track Oven();
Track Pan();
Track Loom();
Track Saucer();
Track Chop();
Track Strike();
Track Sawing();
Track LandOpens();
Track VanStarts();
Track VanHorn();
Track ShipHorn();
Track TrainWhistle();
Track PlaneEngine();
Track ShopBell();
Track Rocket();
Track Bang();
Track Crackle();

// These tracks loop.
Track Morning();
Track Evening();
Track Festival();
Track Meadow();
Track Mower();
Track Water();

}  // namespace Sounds
