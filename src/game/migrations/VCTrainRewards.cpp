#include "game/migrations/VCTrainRewards.h"

#include "entities/registry/PlayerEntities.h"
#include "town/transport/EntityTrain.h"

namespace Tolvar::SDK {

void VCTrainRewards::Apply(const VCPackBase&) {
    constexpr double Limit = 10;
    for (const Ref<EntityTrain>& train : PlayerEntities::Current()->FindAll<EntityTrain>()) {
        for (const Shared<QuestInfo>& request : train->Requests) {
            if (!request) continue;
            for (Shared<QuestReward>& reward : request->Rewards) {
                if (!reward || reward->Weight() != 0 || reward->Count() <= Limit) continue;
                // The entry is replaced, because a premade task shares its entries with the designer's data.
                reward = MakeShared<QuestReward>(reward->ID(), Limit, reward->Visibility);
            }
        }
    }
}

}  // namespace Tolvar::SDK
