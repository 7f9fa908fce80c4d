/*
 * Connects the wheel to the tutorial and to the achievements. One stage leaves a preset on the
 * wheel for its next draw, the other listens for prizes being taken.
 */
#include "orders/casino/CasinoStages.h"

#include "engine/log/Log.h"
#include "orders/casino/EntityCasino.h"

namespace Tolvar::SDK {

void TutorialPresetRouletteReward::Describe(TypeBuilder<TutorialPresetRouletteReward>& type) {
    type.Base<TutorialCondition>()
        .Constant("Name", "Roulette/PresetReward")
        .Constant("Description", "Выпадает конкретная награда")
        .Field("rewardIndex", &TutorialPresetRouletteReward::rewardIndex)
        .Field("dropReward", &TutorialPresetRouletteReward::dropReward);
}

void TutorialPresetRouletteReward::Begin() {
    const Ref<EntityCasino> casino = EntityCasino::Find();
    const auto* generator = casino ? dynamic_cast<CasinoWeightedRewardGenerator*>(&casino->Generator()) : nullptr;
    if (generator != nullptr) {
        const auto& prizes = generator->WeightedRewards();
        // The index refers to the generator's list, not to the sectors. With three prizes, 2
        // presets the last one, while 3 or the default -1 clears an earlier preset.
        casino->PresetReward = ExList::IsInRange(prizes, rewardIndex) ? prizes[rewardIndex] : nullptr;
    } else {
        Log::Error("There is no wheel with a list of prizes to preset one from");
    }
    // Completes after an error too, so a missing wheel doesn't hold up the tutorial.
    Complete();
}

void AchievementConditionCasinoReward::Describe(TypeBuilder<AchievementConditionCasinoReward>& type) {
    type.Base<AchievementCondition>()
        .Constant("Name", "Achievements/CasinoReward")
        .Constant("Description", "Выдано вознаграждение в казино.");
}

void AchievementConditionCasinoReward::Begin() {
    AchievementCondition::Begin();
    // Passes 1 whatever the multiplier was, so a doubled prize counts once.
    Listen(EntityCasino::OnTakeReward, [this] { CompleteWith(1); });
}

}  // namespace Tolvar::SDK
