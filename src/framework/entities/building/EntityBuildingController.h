#pragma once

#include <string>

#include "entities/base/EntityBase.h"
#include "items/stacks/Item.h"

namespace Tolvar::SDK {

/// Builds what the player has placed: at once, or under a tent that he opens when the time is over.
class EntityBuildingController {
public:
    static StaticEvent<EntityBase&> OnStartBuild, OnReadyForComplete;
    static constexpr StaticEvent<EntityBase&>& OnComplete = EntityBase::OnComplete;

    struct Terms {
        int seconds = 0;
        ItemList openingPrice = {}, rewards = {};
        std::string sound = {};
        bool takeMoney = true;  // else it comes from what the player has put away, and is built already
    };
    static void BuildStart(EntityBase& owner, Terms terms);
    /// Tells when it is ready, now or later.
    static void CheckTime(EntityBase& owner);
    /// The player opens it. A second time does nothing.
    static void BuildingComplete(EntityBase& owner);
    /// Makes it ready.
    static void FreeSpeedUp(EntityBase& owner);

private:
    static void BuildAtOnce(EntityBase& owner, const ItemList& rewards);
    static void Open(EntityBase& owner);
};

}  // namespace Tolvar::SDK
