#pragma once

#include "core/data/Expression.h"
#include "core/runtime/Deadline.h"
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
    /// Returns when the next batch is due. It isn't set while the item is full.
    const Deadline& Timer() const { return timer; }
    bool IsTimerRun() const { return timer.IsSet(); }
    int SecondsTill() const { return timer.SecondsLeft(); }
    int TimeUpkeep() const;

    /// Adds all batches that are due. Returns when the next one is due, if there is one.
    const Deadline& CheckState();

    Shared<JsonObject> Serialize() const override;
    void Deserialize(const Shared<JsonObject>& saved) override;

protected:
    /// Returns when the first batch would be due if the count fell below the target now.
    virtual Deadline FirstTime() const = 0;
    /// Returns when the batch after the one that was due at `previous` is due.
    virtual Deadline NextTime(const Deadline& previous) const = 0;

private:
    int CurrentCount() const;
    double EffectValue() const;
    double GetTargetCount() const;

    std::string id;
    Ref<ItemData> item;
    Ref<EffectData> effectData;  // its value is the target
    Expression targetCount = "0", itemCount = "1", timeUpkeep;
    Deadline timer;
};

/// Adds a batch at a fixed interval.
class TimeoutUpkeep final : public RegeneratedItemController {
public:
    static void Describe(TypeBuilder<TimeoutUpkeep>& type);

private:
    Deadline FirstTime() const override { return Deadline::In(TimeUpkeep()); }
    Deadline NextTime(const Deadline& previous) const override { return previous + TimeUpkeep(); }
};

/// Adds a batch once a day, at a given number of seconds after midnight.
class TimerUpkeep final : public RegeneratedItemController {
public:
    static void Describe(TypeBuilder<TimerUpkeep>& type);

private:
    Deadline FirstTime() const override;
    Deadline NextTime(const Deadline& previous) const override;
};

}  // namespace Tolvar::SDK
