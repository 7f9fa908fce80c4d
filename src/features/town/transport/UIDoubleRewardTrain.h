#pragma once

#include "itemgui/rewards/UIDoubleEntitiesDrop.h"

namespace Tolvar::SDK {

class EntityTrain;

/// Offers a video that doubles the rewards of the trains just collected. It waits until no other window is open.
class UIDoubleRewardTrain final : public UIDoubleRewardPresent {
public:
    static void Describe(TypeBuilder<UIDoubleRewardTrain>& type);

    void OnCreate() override;
    void OnDestroy() override;

private:
    void OnCollectReward(EntityTrain& train);
    void ScheduleOffer();
    Routine<> ShowUI();

    ItemList collectedItems;
    RoutineRef<> showCorutine;
    Subscriptions waiting;
};

}  // namespace Tolvar::SDK
