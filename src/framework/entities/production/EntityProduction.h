#pragma once

#include "core/runtime/Deadline.h"
#include "items/stacks/Item.h"

namespace Tolvar::SDK {

/// An amount of an item that an entity is producing or has produced.
class EntityProduction : public Counted, public ISerializable<> {
public:
    EntityProduction() = default;
    EntityProduction(int itemId, double count) : id(itemId), Count(count) {}

    int id = Item::NoID;
    double Count = 0;

    /// Returns null if the id has no record, which can happen with ids read from a save.
    const Ref<ItemData>& AsItem() const { return Item::Get(id); }
    Shared<Item> ToItem() const { return MakeShared<Item>(id, Count); }

    Shared<JsonObject> Serialize() const override;
    void Deserialize(const Shared<JsonObject>& saved) override;
};

/// A running or queued production job. A job without an item is only a timer.
class EntityJob final : public EntityProduction {
public:
    EntityJob() = default;
    EntityJob(int itemId, double count, const Deadline& end, int length)
        : EntityProduction(itemId, count), endingTime(end), Length(length) {}

    Deadline endingTime;
    int Length = 0;  // The duration in seconds.

    /// Returns the remaining time in seconds.
    int Timer() const { return endingTime.SecondsLeft(); }
    bool IsDone() const { return endingTime.IsOver(); }

    Shared<JsonObject> Serialize() const override;
    void Deserialize(const Shared<JsonObject>& saved) override;
};

/// A finished product that is waiting to be collected.
class EntityDrop final : public EntityProduction {
public:
    using EntityProduction::EntityProduction;

    bool isBonus = false;  // Bonus drops expire. This flag is not saved.
};

}  // namespace Tolvar::SDK
