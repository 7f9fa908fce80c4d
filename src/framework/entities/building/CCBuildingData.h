#pragma once

#include "core/facades/PushNotifications.h"
#include "core/runtime/Deadline.h"
#include "entities/components/CustomComponent.h"
#include "items/stacks/Item.h"

namespace Tolvar::SDK {

/// Marks an entity as under construction. Stores the end time and the price and rewards for opening the finished
/// building. The component is removed when the building is opened.
class CCBuildingData final : public CustomComponent, public PushNotifications::ISender {
public:
    static void Describe(TypeBuilder<CCBuildingData>& type);

    CCBuildingData() = default;
    CCBuildingData(int seconds, ItemList openingPrice, ItemList rewards);

    /// Returns when construction ends.
    const Deadline& EndTime() const { return endTime; }
    int BuildTime() const { return buildTime; }
    const ItemList& Price() const { return price; }
    /// Whether the construction time is over, so that the player can open the building.
    bool IsReadyForComplete() const;
    /// Whether the player has just opened the building.
    bool IsOpening() const { return isOpening; }
    /// Skips the remaining construction time for gems. The player still has to open the building.
    void SpeedUp();
    PushNotifications::Messages PushMessage() const override;

    void Init(EntityBase& entity) override;
    void DeInit() override;
    /// Drops items that no longer exist from the price and the rewards.
    void Deserialize(const Shared<JsonObject>& saved) override;

private:
    friend class EntityBuildingController;

    void OnBuildComplete(EntityBase& entity);

    Deadline endTime;
    int buildTime = 0;
    ItemList price, buildRewards;

    bool isOpening = false;
};

}  // namespace Tolvar::SDK
