#pragma once

#include "items/stacks/Item.h"

namespace Tolvar::SDK {

/// So much of an item that an entity makes, or has made.
class EntityProduction : public Counted, public ISerializable<> {
public:
    EntityProduction() = default;
    EntityProduction(int itemId, double count) : id(itemId), Count(count) {}

    int id = Item::NoID;
    double Count = 0;

    /// None for an id without a record, which may come from a save.
    const Ref<ItemData>& AsItem() const { return Item::Get(id); }
    Shared<Item> ToItem() const { return MakeShared<Item>(id, Count); }

    Shared<JsonObject> Serialize() const override;
    void Deserialize(const Shared<JsonObject>& saved) override;
};

/// Something in the making. One without an item only measures time.
class EntityJob final : public EntityProduction {
public:
    EntityJob() = default;
    EntityJob(int itemId, double count, int64_t end, int length)
        : EntityProduction(itemId, count), endingTime(end), Length(length) {}

    int64_t endingTime = 0;  // on the scale of Clocks::time
    int Length = 0;          // in seconds

    /// The seconds that are left.
    int Timer() const;
    bool IsDone() const;

    Shared<JsonObject> Serialize() const override;
    void Deserialize(const Shared<JsonObject>& saved) override;
};

/// A finished product that waits for the player.
class EntityDrop final : public EntityProduction {
public:
    using EntityProduction::EntityProduction;

    bool isBonus = false;  // it may go away again; not saved
};

}  // namespace Tolvar::SDK
