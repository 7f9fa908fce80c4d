/*
 * Refills an item up to a target in batches, with one deadline as the state of each controller.
 * CheckState compares the inventory with the target, gets the first or the next deadline from the
 * subclass and adds the batches that have come due. It has to be called for a refill to happen.
 * Only the deadline is saved, so the first check after a load catches up.
 */
#include "items/regeneration/RegeneratedItemController.h"

#include <cmath>

#include "core/data/JSONHelper.h"
#include "core/runtime/Clocks.h"
#include "engine/math/Rounding.h"
#include "items/inventory/PlayerItems.h"
#include "player/effects/PlayerEffects.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

// Raised in the loop of CheckState before the timer moves on, so a listener still reads the
// elapsed deadline.
StaticEvent<> RegeneratedItemController::OnAddItem;

void RegeneratedItemController::Describe(TypeBuilder<RegeneratedItemController>& type) {
    type.Name("Tolvar.SDK.Items.RegeneratedItemController")
        .Field("id", &RegeneratedItemController::id)
        .Field("item", &RegeneratedItemController::item)
        .Field("effectData", &RegeneratedItemController::effectData)
        .Field("targetCount", &RegeneratedItemController::targetCount)
        .Field("itemCount", &RegeneratedItemController::itemCount)
        .Field("timeUpkeep", &RegeneratedItemController::timeUpkeep);
}

void TimeoutUpkeep::Describe(TypeBuilder<TimeoutUpkeep>& type) {
    type.Name("Tolvar.SDK.Items.TimeoutUpkeep").Base<RegeneratedItemController>();
}

void TimerUpkeep::Describe(TypeBuilder<TimerUpkeep>& type) {
    type.Name("Tolvar.SDK.Items.TimerUpkeep").Base<RegeneratedItemController>();
}

namespace {

constexpr int64_t SecondsPerDay = 86'400;

double PlayerLevel() { return Player::Active() ? Player::Active()->Level() : 1; }

}  // namespace

int RegeneratedItemController::CurrentCount() const {
    return item ? ToInt(PlayerItems::Current()->ItemCount(item->ID())) : 0;
}

double RegeneratedItemController::EffectValue() const {
    return effectData ? PlayerEffects::Current()->GetEffectValue(*effectData) : 0;
}

double RegeneratedItemController::GetTargetCount() const {
    if (effectData) return EffectValue();
    return targetCount.EvaluateToInt({{"L", PlayerLevel()}, {"C", static_cast<double>(CurrentCount())}});
}

int RegeneratedItemController::TimeUpkeep() const {
    return timeUpkeep.EvaluateToInt({{"L", PlayerLevel()}, {"V", EffectValue()}});
}

// Each round pays one batch and evaluates the formulas again. With target 10, count 4, batches of
// 3 and two deadlines passed, the count goes to 7, then to 10, and the third round clears the
// timer.
const Deadline& RegeneratedItemController::CheckState() {
    while (true) {
        const double count = CurrentCount(), missing = GetTargetCount() - count;
        if (missing <= 0) return timer = {};
        if (!IsTimerRun()) timer = FirstTime();
        if (timer.IsRunning()) return timer;
        const double batch = itemCount.EvaluateToInt({{"L", PlayerLevel()}, {"C", count}, {"V", EffectValue()}});
        if (batch > 0) {
            // The cap keeps the last batch from passing the target: a batch of 5 with 2 missing
            // adds 2.
            PlayerItems::Current()->AddItem(Item(item, std::min(batch, missing)), nullptr, ProcessMethod::NoCheck,
                                            DisplayType::Hidden);
        }
        if (CurrentCount() <= count) return timer = {};  // avoids an endless loop if the formula adds nothing
        OnAddItem.Raise();
        timer = NextTime(timer);
    }
}

Shared<JsonObject> RegeneratedItemController::Serialize() const {
    return MakeShared<JsonObject>(std::initializer_list<JsonObject::Member>{{"t", timer.End()}});
}

void RegeneratedItemController::Deserialize(const Shared<JsonObject>& saved) {
    timer = Deadline(JSONHelper::Get<int64_t>(saved, "t"));
}

// The offset is negative once today's time has gone by: an upkeep of 3600 at 10:00 gives 3600 -
// 36000 = -32400, which is 01:00 today. NextTime relies on getting today's batch in either case.
Deadline TimerUpkeep::FirstTime() const {
    return Deadline::In(TimeUpkeep() - Clocks::DateTimeNow().Seconds() % SecondsPerDay);
}

// Counts the days from today's batch, because the clock that deadlines follow may have moved away from the calendar's:
// it doesn't go back when summer time ends.
Deadline TimerUpkeep::NextTime(const Deadline& previous) const {
    const Deadline today = FirstTime();
    // Rounding absorbs a shift of an hour: a batch 169200 seconds before today's gives 1.96, so 2
    // days, and the next one is due 1 - 2 = -1 day from today's, which is yesterday.
    const double daysAgo = static_cast<double>(today.End() - previous.End()) / SecondsPerDay;
    return today + (1 - std::llround(daysAgo)) * SecondsPerDay;
}

}  // namespace Tolvar::SDK
