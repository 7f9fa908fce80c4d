#pragma once

#include <unordered_set>

#include "engine/events/Subscriptions.h"
#include "interior/rooms/IRoom.h"
#include "items/inventory/ItemTargets.h"

namespace Tolvar::SDK {

/// Marks the items that the offered stages of the background room cost.
class RoomTargetSetter : public AbstractTargetsSetter {
public:
    static void Describe(TypeBuilder<RoomTargetSetter>& type) { type.Base<AbstractTargetsSetter>(); }

    void Init() override;
    void DeInit() override { subscriptions.Clear(); }
    bool Contains(const ItemData& data) const override { return items.contains(data.ID()); }
    void Refresh() override;

private:
    virtual Shared<IRoom> TargetRoom() const;
    void NotePick();

    std::unordered_set<int> items;
    Subscriptions subscriptions;
};

/// Marks the items that the offered stages of the first unfinished room cost.
class RoomTargetUncompletedSetter final : public RoomTargetSetter {
public:
    static void Describe(TypeBuilder<RoomTargetUncompletedSetter>& type) { type.Base<RoomTargetSetter>(); }

private:
    Shared<IRoom> TargetRoom() const override;
};

}  // namespace Tolvar::SDK
