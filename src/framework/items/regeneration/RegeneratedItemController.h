#pragma once

#include "core/data/Expression.h"
#include "engine/events/Event.h"
#include "items/stacks/Item.h"
#include "player/effects/EffectData.h"

namespace Tolvar::SDK {

/// Refills one item of the player up to a target, a batch at a time.
///
/// Formulas know the player's level as "L", the count as "C" and the value of the effect as "V".
class RegeneratedItemController : public Counted, public ISerializable<> {
public:
    static void Describe(TypeBuilder<RegeneratedItemController>& type);

    /// After each batch of each item.
    static StaticEvent<> OnAddItem;

    /// Saves know it by this.
    const std::string& ID() const { return id; }
    const Ref<ItemData>& ItemRecord() const { return item; }
    /// When the next batch is due, on the scale of Clocks::time; 0 while none is.
    int64_t Timer() const { return timer; }
    bool IsTimerRun() const { return timer > 0; }
    int64_t SecondsTill() const;
    int TimeUpkeep() const;

    /// Adds all batches that are due. The seconds until the next one, or 0 when there is none.
    int64_t CheckState();

    Shared<JsonObject> Serialize() const override;
    void Deserialize(const Shared<JsonObject>& saved) override;

protected:
    /// When the first batch is due if the count falls below the target now.
    virtual int64_t FirstTime() const = 0;
    /// Seconds from batch to batch.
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

/// A batch every so many seconds.
class TimeoutUpkeep final : public RegeneratedItemController {
public:
    static void Describe(TypeBuilder<TimeoutUpkeep>& type);

private:
    int64_t FirstTime() const override;
    int64_t Period() const override { return TimeUpkeep(); }
};

/// A batch every day, so many seconds after midnight.
class TimerUpkeep final : public RegeneratedItemController {
public:
    static void Describe(TypeBuilder<TimerUpkeep>& type);

private:
    static constexpr int64_t Day = 86400;

    int64_t FirstTime() const override;
    int64_t Period() const override { return Day; }
};

}  // namespace Tolvar::SDK
