#pragma once

#include "characters/events/EventsController.h"

namespace Tolvar::SDK {

/// An `EventsController` that also saves the `ConstructionSite` on an event's object. Each event's entry is an array of
/// the event's own record and, if there is a site, the site's record.
class ConstructionEventsController final : public EventsController {
public:
    static void Describe(TypeBuilder<ConstructionEventsController>& type);

private:
    Value WriteEvent(const MapEvent& event) const override;
    void ReadEvent(MapEvent& event, const Value& saved) const override;
};

}  // namespace Tolvar::SDK
