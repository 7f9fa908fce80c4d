#include "entities/production/EntityProduction.h"

#include <algorithm>
#include <limits>

#include "core/data/JSONHelper.h"
#include "core/runtime/Clocks.h"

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
    Count = count >= 0 ? count : 1;
}

int EntityJob::Timer() const {
    return static_cast<int>(std::clamp<int64_t>(endingTime - Clocks::time, 0, std::numeric_limits<int>::max()));
}

bool EntityJob::IsDone() const { return Clocks::time >= endingTime; }

Shared<JsonObject> EntityJob::Serialize() const {
    const Shared<JsonObject> saved = EntityProduction::Serialize();
    saved->Set("t", endingTime);
    saved->Set("l", Length);
    return saved;
}

void EntityJob::Deserialize(const Shared<JsonObject>& saved) {
    EntityProduction::Deserialize(saved);
    endingTime = JSONHelper::Get(saved, "t", Clocks::time);
    Length = JSONHelper::Get(saved, "l", -1);
}

}  // namespace Tolvar::SDK
