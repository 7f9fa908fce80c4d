/*
 * Restores the designed highway and path points before rebuilding the house fences, and skips
 * whichever of the three has no instance.
 */
#include "game/migrations/VCRoads.h"

#include "town/fences/HouseFenceBuilder.h"
#include "town/roads/RoadKinds.h"

namespace Tolvar::SDK {

void VCRoads::Apply(const VCPackBase&) {
    if (Highway::Instance()) Highway::Instance()->RestoreDesignedPoints();
    if (Path::Instance()) Path::Instance()->RestoreDesignedPoints();
    if (HouseFenceBuilder::Instance()) HouseFenceBuilder::Instance()->ReBuild();
}

}  // namespace Tolvar::SDK
