#pragma once

#include "entities/views/IEntityView.h"
#include "items/inventory/PlayerItems.h"
#include "orders/daily/EntityDaily.h"

namespace Tolvar::SDK {
class ModeSwitcher;
}

namespace Tolvar::SDK::DailyBonus {

/// Shows a bubble while today's bonus waits, and lets the collected items drop from the building.
class EntityDailyView final : public Component, public IEntityView {
public:
    static void Describe(TypeBuilder<EntityDailyView>& type);

    void Init(EntityBase& entity, const EntityData& data) override;
    void OnEnable() override { Refresh(); }
    void OnDestroy() override { subscriptions.Clear(); }

private:
    void Refresh();
    void OnCollected();

    Ref<SceneObject> itemDropPoint;
    float dropTimeout = 0.5f;            // the seconds before the items drop
    Ref<ModeSwitcher> viewModeSwitcher;  // Optional; its modes are RewardStatus values.
    bool staticBubbleIcon = false;       // If not set, the bubble shows one of today's rewards.
    Ref<Sprite> staticBubbleSprite;

    Ref<EntityDaily> daily;
    Subscriptions subscriptions;
};

}  // namespace Tolvar::SDK::DailyBonus
