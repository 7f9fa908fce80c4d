#pragma once

#include <string>

#include "entities/base/EntityBase.h"
#include "items/stacks/Item.h"

namespace Tolvar::SDK {

/// Constructs an entity that the player has placed, either immediately or under a tent that the player opens once the
/// construction time is over.
class EntityBuildingController {
public:
    static StaticEvent<EntityBase&> OnStartBuild, OnReadyForComplete;
    static constexpr StaticEvent<EntityBase&>& OnComplete = EntityBase::OnComplete;

    struct Terms {
        int seconds = 0;
        ItemList openingPrice = {}, rewards = {};
        std::string sound = {};
        bool takeMoney = true;  // False if the entity comes from storage and is already built.
    };
    static void BuildStart(EntityBase& owner, Terms terms);
    /// Raises `OnReadyForComplete` if the construction time is over; otherwise schedules another check for the end
    /// time.
    static void CheckTime(EntityBase& owner);
    /// Opens the finished building. Repeated calls do nothing.
    static void BuildingComplete(EntityBase& owner);
    /// Skips the remaining construction time free of charge.
    static void FreeSpeedUp(EntityBase& owner);

private:
    static void BuildAtOnce(EntityBase& owner, const ItemList& rewards);
    static void Open(EntityBase& owner);
};

}  // namespace Tolvar::SDK
