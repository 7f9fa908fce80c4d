#pragma once

#include <optional>

#include "engine/events/Subscriptions.h"
#include "entities/base/EntityBase.h"
#include "items/stacks/ItemDynamic.h"

namespace Tolvar::SDK {
class EffectData;
}

namespace Tolvar::SDK::DailyBonus {

enum class RewardStatus { NotCollected, Collected, WeeklyReward };

namespace DailyRewardUtils {
/// Maps a day counter onto a table of `max` days that repeats: 1 to `max`, then 1 again. Below 1 it gives 1.
int ClampNumber(int num, int max);
}  // namespace DailyRewardUtils

/// The rewards of one day. In their formulas, `L` is the current player's level.
struct DailyReward {
    static void Describe(TypeBuilder<DailyReward>& type);

    int Day = 0;
    std::vector<ItemDynamic> rewards, alternativeRewards;
    bool useAlternativeRewards = false;

    bool HasAlternativeRewards() const { return !alternativeRewards.empty(); }
    /// Has no effect on a day without alternative rewards.
    void SetUseAlternativeReward(bool use) { useAlternativeRewards = use && HasAlternativeRewards(); }
    ItemList NormalRewards() const;
    ItemList AlternativeRewards() const;
    ItemList Rewards() const { return useAlternativeRewards ? AlternativeRewards() : NormalRewards(); }
};

/// The daily bonus. Its counter moves on by one whenever a load or a save finds that the day has changed, however many
/// days have passed.
class EntityDaily final : public EntityBase {
public:
    static void Describe(TypeBuilder<EntityDaily>& type);
    /// Returns the current player's first daily bonus, or null.
    static Ref<EntityDaily> Find();

    Event<> OnBeforeCollected, OnCollected;
    /// Raised after the counter has moved on.
    Event<> OnDataUpdate;

    bool IsCollected = false;

    int CurrentDay() const { return currentDay; }
    int CurrentDayClamped() const;
    /// The table of days, which repeats.
    const std::vector<DailyReward>& DailyRewards() const { return dailyRewards; }
    /// The rewards for exact values of the counter.
    const std::vector<DailyReward>& WeeklyRewards() const { return weeklyRewards; }
    const std::string& AdTag() const { return adTag; }
    bool NeedToCollectReward() const { return needToCollectReward; }
    /// Returns whether the entity still needs a repair of either kind.
    bool IsBroken() const;

    ItemList TodayRewards() const;
    /// Grants today's rewards, once, whether or not they fit. With flags, even none, a reward window also shows them.
    void CollectReward(const std::optional<std::vector<std::string>>& weeklyRewardsTag = {});
    void MoveToNextDay();

    Shared<JsonObject> Serialize() override;
    void Deserialize(const Shared<JsonObject>& saved) override;

private:
    void Init() override;
    void Deinit() override;
    void ChooseRewards();

    std::vector<ItemDynamic> guaranteedEverydayList;
    Ref<EffectData> bonusEffect;  // While it is active, `bonusList` is added to every day.
    std::vector<ItemDynamic> bonusList;
    Ref<EffectData> alternativeBonusEffect;  // While it is active, days give their alternative rewards.
    std::vector<DailyReward> dailyRewards, weeklyRewards;
    bool resetOnWeeklyRewards = true;  // The counter starts again after the largest weekly day.
    bool savePlayerOnCollectionRewards = true;
    std::string adTag = "daily_bonus";
    bool needToCollectReward = false;  // The counter moves on only from a collected day.

    int currentDay = 1;
    Subscriptions subscriptions;
};

}  // namespace Tolvar::SDK::DailyBonus
