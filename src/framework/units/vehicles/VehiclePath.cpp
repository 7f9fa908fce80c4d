/*
 * Registers the fields of routes and their points under fixed names, and works out the two values
 * that have fallbacks: a point's display name and a route's duration.
 */
#include "units/vehicles/VehiclePath.h"

#include "engine/animation/Sequence.h"
#include "engine/scene/SceneObject.h"

namespace Tolvar::SDK {

void VehiclePathPoint::Describe(TypeBuilder<VehiclePathPoint>& type) {
    type.Field("name", &VehiclePathPoint::name)
        .Field("target", &VehiclePathPoint::Target)
        .Field("speed", &VehiclePathPoint::Speed)
        .Field("accelerate", &VehiclePathPoint::Accelerate)
        .Field("angleAccelerate", &VehiclePathPoint::AngleAccelerate)
        .Field("independent", &VehiclePathPoint::Independent)
        .Field("angleFromSpeed", &VehiclePathPoint::AngleFromSpeed)
        .Field("useHardBreaking", &VehiclePathPoint::UseHardBreaking)
        .Field("hardControl", &VehiclePathPoint::HardControl)
        .Field("tolerance", &VehiclePathPoint::Tolerance)
        .Field("limit", &VehiclePathPoint::Limit);
}

std::string VehiclePathPoint::Name() const {
    // A name of nothing but whitespace counts as missing; any other is returned untrimmed.
    if (name.find_first_not_of(" \t\r\n") != std::string::npos) return name;
    return Target ? Target->Name() : "Empty";
}

void VehiclePath::Describe(TypeBuilder<VehiclePath>& type) {
    type.Name("Tolvar.SDK.World.VehiclePath")
        .Base<Component>()
        .Field("color", &VehiclePath::color)
        .Field("points", &VehiclePath::points)
        .Field("timelineAnimation", &VehiclePath::timelineAnimation)
        .Field("timeForRoute", &VehiclePath::timeForRoute);
}

int64_t VehiclePath::TimeForRoute() const {
    // A sequence takes precedence, and `timeForRoute` is then ignored. The cast drops the
    // fraction, so a length of 12.9 becomes 12.
    return IsTimeline() ? static_cast<int64_t>(timelineAnimation->Length()) : timeForRoute;
}

}  // namespace Tolvar::SDK
