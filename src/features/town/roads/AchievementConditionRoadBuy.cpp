/*
 * Passes the number of paid cells to CompleteWith whenever an edit is confirmed;
 * RoadBase::OnRoadBuyed is static, so purchases on every road count.
 */
#include "town/roads/AchievementConditionRoadBuy.h"

#include "town/roads/RoadBase.h"

namespace Tolvar::SDK {

void AchievementConditionRoadBuy::Describe(TypeBuilder<AchievementConditionRoadBuy>& type) {
    type.Base<AchievementCondition>()
        .Constant("Name", "Achievements/RoadBuy")
        .Constant("Description", "Купить дорогу для выполнения условия достижения.");
}

void AchievementConditionRoadBuy::Begin() {
    AchievementCondition::Begin();
    Listen(RoadBase::OnRoadBuyed, [this](int cellCount) { CompleteWith(cellCount); });
}

}  // namespace Tolvar::SDK
