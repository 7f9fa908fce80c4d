#pragma once

#include "entities/components/CustomComponent.h"
#include "items/stacks/Item.h"

namespace Tolvar::SDK {

/// Something is being built: when it is ready, and what opening it costs and brings. It goes when the building is open.
class CCBuildingData final : public CustomComponent {
public:
    static void Describe(TypeBuilder<CCBuildingData>& type);

    CCBuildingData() = default;
    CCBuildingData(int seconds, ItemList openingPrice, ItemList rewards);

    /// On the scale of Clocks::time.
    int64_t EndTime() const { return endTime; }
    int BuildTime() const { return buildTime; }
    const ItemList& Price() const { return price; }
    /// It waits for the player to open it.
    bool IsReadyForComplete() const;
    /// The player has just opened it.
    bool IsOpening() const { return isOpening; }
    /// For gems. The player still opens it himself.
    void SpeedUp();

    void Init(EntityBase& entity) override;
    void DeInit() override;

private:
    friend class EntityBuildingController;

    void OnBuildComplete(EntityBase& entity);

    int64_t endTime = 0;
    int buildTime = 0;
    ItemList price, buildRewards;

    bool isOpening = false;
};

}  // namespace Tolvar::SDK
