#pragma once

#include "engine/time/DateTime.h"

namespace Engine {

/// What the device's clock shows; players set it as they like, so it may jump either way.
struct WallTime {
    DateTime universal;
    /// How far the zone's winter time is ahead of universal time, in seconds.
    int64_t zoneOffset = 0;
    bool daylightSaving = false;

    /// Local time is one hour further on while daylight saving lasts.
    DateTime Local() const { return ToLocal(universal); }
    DateTime ToLocal(DateTime moment) const { return moment.PlusSeconds(zoneOffset + (daylightSaving ? 3600 : 0)); }
};

/// The wall clock. Tests and scripts put their own time in its place and move it on by hand.
class WallClock {
public:
    static WallTime Now();
    /// From here on this is the time, standing still until it is set again.
    static void Set(const WallTime& time);
    /// Back to the device's own clock.
    static void Reset();
};

}  // namespace Engine
