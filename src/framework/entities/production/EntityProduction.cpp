/*
 * Converts productions and jobs to and from the JSON of a save, where a job adds its end time and
 * length to the fields its base class writes.
 */
#include "entities/production/EntityProduction.h"

#include "core/data/JSONHelper.h"

namespace Tolvar::SDK {

Shared<JsonObject> EntityProduction::Serialize() const {
    const auto saved = MakeShared<JsonObject>();
    saved->Set("i", id);
    if (Count > 0) saved->Set("c", Count);
    return saved;
}

void EntityProduction::Deserialize(const Shared<JsonObject>& saved) {
    id = JSONHelper::Get(saved, "i", Item::NoID);
    const int count = JSONHelper::Get(saved, "c", 1);
    // A negative count is replaced by 1, the same value that a missing one gets.
    Count = count >= 0 ? count : 1;
}

Shared<JsonObject> EntityJob::Serialize() const {
    const Shared<JsonObject> saved = EntityProduction::Serialize();
    saved->Set("t", endingTime.End());
    saved->Set("l", Length);
    return saved;
}

void EntityJob::Deserialize(const Shared<JsonObject>& saved) {
    EntityProduction::Deserialize(saved);
    endingTime = Deadline(JSONHelper::Get(saved, "t", Clocks::time));
    Length = JSONHelper::Get(saved, "l", -1);
}

}  // namespace Tolvar::SDK
