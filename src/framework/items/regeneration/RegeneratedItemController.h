#pragma once

#include "core/data/Expression.h"
#include "engine/events/Event.h"
#include "items/stacks/Item.h"
#include "player/effects/EffectData.h"

namespace Tolvar::SDK {

/// Refills one item of the player up to a target, a batch at a time.
///
/// In formulas, "L" is the player's level, "C" the item count and "V" the effect's value.
class RegeneratedItemController : public Counted, public ISerializable<> {
public:
    static void Describe(TypeBuilder<RegeneratedItemController>& type);

    /// Raised after any item has received a batch.
    static StaticEvent<> OnAddItem;

    /// Returns the id that identifies this controller in saves.
    const std::string& ID() const { return id; }
    const Ref<ItemData>& ItemRecord() const { return item; }
    /// Returns the Clocks::time at which the next batch is due, or 0 if the timer isn't running.
    int64_t Timer() const { return timer; }
    bool IsTimerRun() const { return timer > 0; }
    int64_t SecondsTill() const;
    int TimeUpkeep() const;

    /// Adds all batches that are due. Returns the seconds until the next one, or 0 if there is none.
    int64_t CheckState();

    Shared<JsonObject> Serialize() const override;
    void Deserialize(const Shared<JsonObject>& saved) override;

protected:
    /// Returns when the first batch would be due if the count fell below the target now.
    virtual int64_t FirstTime() const = 0;
    /// Returns the seconds between batches.
    virtual int64_t Period() const = 0;

private:
    int CurrentCount() const;
    double EffectValue() const;
    double GetTargetCount() const;

    std::string id;
    Ref<ItemData> item;
    Ref<EffectData> effectData;  // its value is the target
    Expression targetCount = "0", itemCount = "1", timeUpkeep;
    int64_t timer = 0;
};

/// Adds a batch at a fixed interval.
class TimeoutUpkeep final : public RegeneratedItemController {
public:
    static void Describe(TypeBuilder<TimeoutUpkeep>& type);

private:
    int64_t FirstTime() const override;
    int64_t Period() const override { return TimeUpkeep(); }
};

/// Adds a batch once a day, at a given number of seconds after midnight.
class TimerUpkeep final : public RegeneratedItemController {
public:
    static void Describe(TypeBuilder<TimerUpkeep>& type);

private:
    static constexpr int64_t Day = 86400;

    int64_t FirstTime() const override;
    int64_t Period() const override { return Day; }
};

}  // namespace Tolvar::SDK
