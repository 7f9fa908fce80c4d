/*
 * Stores a map event together with the construction site on its object, and restores both. Writer
 * and reader depend on the same positions in the array, with the base class's record first and the
 * site's second.
 */
#include "town/buildings/ConstructionEventsController.h"

#include "characters/events/MapEvent.h"
#include "construction/sites/ConstructionSite.h"

namespace Tolvar::SDK {

void ConstructionEventsController::Describe(TypeBuilder<ConstructionEventsController>& type) {
    type.Base<EventsController>().Constant(Optional, true);
}

Value ConstructionEventsController::WriteEvent(const MapEvent& event) const {
    const auto records = MakeShared<JsonArray>();
    records->push_back(EventsController::WriteEvent(event));
    const Ref<ConstructionSite> site = event.GetObject().Find<ConstructionSite>();
    // If the site has nothing to save, the array keeps one element, just as it does without a
    // site.
    if (const Shared<JsonObject> saved = site ? site->Serialize() : nullptr) records->emplace_back(saved);
    return records;
}

void ConstructionEventsController::ReadEvent(MapEvent& event, const Value& saved) const {
    // A profile that the base class has written holds the event's record without an array.
    const JsonArray* records = saved.List();
    // An empty array is handed to the base class as it is.
    EventsController::ReadEvent(event, records != nullptr && !records->empty() ? records->front() : saved);
    const Ref<ConstructionSite> site = event.GetObject().Find<ConstructionSite>();
    // If the second record is absent or isn't an object, the site keeps its current state.
    if (site && records != nullptr && records->size() > 1 && (*records)[1].Map() != nullptr) {
        site->Deserialize(Shared<JsonObject>((*records)[1].Map()));
    }
}

}  // namespace Tolvar::SDK
