#pragma once

#include <string>

#include "itemgui/rewards/UIDoubleEntitiesDrop.h"
#include "itemgui/speedup/UIBaseSpeedUp.h"
#include "orders/boards/EntityDelivery.h"

namespace Tolvar::SDK {

/// Shows what a board's vehicle will bring, and sells the rest of its trip.
class UISpeedUpMultiDelivery final : public UIBaseSpeedUp {
public:
    static void Describe(TypeBuilder<UISpeedUpMultiDelivery>& type);

    using UIBaseSpeedUp::Open;
    bool Open(const Ref<EntityBase>& entity) override;

private:
    void InitRewards() override;
    Routine<> UpdateTimer() override;
    void CouseBoatNow() override;
    void Pay();

    std::string effectSpeedUp, doubleReward;  // the names of the effects that make it free and that double the rewards
    Ref<EntityDelivery> entityMultiDelivery;
};

/// Opens by itself after a reward of one kind of board has been paid, and offers a video that doubles it.
class UIDoubleDelivery final : public UIDoubleRewardPresent {
public:
    static void Describe(TypeBuilder<UIDoubleDelivery>& type);

    void OnCreate() override;

private:
    void OnGetReward(EntityDelivery& board, const ItemList& paid);

    Ref<EntityData> entityData;
    ItemList offered;
};

}  // namespace Tolvar::SDK
