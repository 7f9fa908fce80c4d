#pragma once

#include <climits>
#include <map>

#include "core/config/DataManager.h"
#include "items/inventory/ItemChange.h"
#include "items/inventory/PlayerItems.h"
#include "items/stacks/ItemDynamic.h"

namespace Tolvar::SDK {

/// Defines the experience required for each level and its rewards. Experience is an item, and the player's count of it
/// is the progress within the current level.
///
/// In formulas, "L" is the level and "LL" is its zero-based index within its block.
class PlayerExperience final : public DataAssetInstance<PlayerExperience> {
public:
    static void Describe(TypeBuilder<PlayerExperience>& type);

    enum class RewardType {
        Main,
        Secondary,
        Hidden,  // given, but not listed
        Highlight
    };
    class Reward : public Item {
    public:
        using Item::Item;
        Reward(const Item& item, RewardType type) : Item(item), rewardType(type) {}

        RewardType GetRewardType() const { return rewardType; }
        void CopyFrom(const Item& source) override;

    private:
        RewardType rewardType = RewardType::Main;
    };
    using Rewards = std::vector<Shared<Reward>>;

    /// A requirement for levelling up, in addition to experience.
    class Condition : public Counted {
    public:
        struct Hint {
            Ref<Sprite> Icon;
            std::string Description;
            Action<> ShowMeAction;
        };
        static void Describe(TypeBuilder<Condition>& type);

        Event<Condition&> OnUpdate;

        double Progress() const { return progress; }
        double Required() const { return required.Evaluate(GetArguments()); }
        bool IsReady() const { return Progress() >= Required(); }
        virtual std::string GetHint(std::span<const std::string> values) const;
        virtual std::vector<Hint> GetHelp() const = 0;

        void Init(Expression::Args newArguments);
        void Deinit();

    protected:
        void SetProgress(double value);
        virtual Expression::Args GetArguments() const { return arguments; }
        virtual void Begin() = 0;
        virtual void End() = 0;

    private:
        Expression required = "1";
        std::vector<Expression::Arg> arguments;
        double progress = 0;
        bool isInitialized = false;
    };

    /// Describes a block of levels, from its own level up to the next block's.
    struct LevelData {
        static void Describe(TypeBuilder<LevelData>& type);

        int Level = 0;
        Expression experienceExpression = "L * 100";
        std::map<RewardType, std::vector<ItemDynamic>> RewardDynamicList;
        std::vector<Shared<Condition>> Conditions;

        std::array<Expression::Arg, 2> Arguments(int level) const;
        double Experience(int level) const { return experienceExpression.Evaluate(Arguments(level)); }
        Rewards GetRewards(int level) const;
    };

    /// Raised with whether all conditions of the current level are met.
    static StaticEvent<bool> OnLevelUpConditionUpdated;

    /// Returns the highest level.
    static int Maxlevel() { return Instance() ? Instance()->maxLevel : INT_MAX; }
    /// Returns the experience required to complete the current level, or -1 if the level is not defined.
    static double MaxExp();
    static double ExpAtLevel(int level);
    static double ExpBetweenLevels(int from, int to);
    static Rewards RewardsAtLevel(int level);
    static std::vector<Shared<Condition>> CurrentLevelUpConditions();
    static Rewards CurrentLevelUpRewards();

    static bool IsLevelUpAvailable();
    /// Raises the level as many times as the experience allows. Returns false if it is insufficient or a condition
    /// fails.
    static bool TryIncreaseLevel();
    /// Called when the experience bar has reached `level`, which may be below the player's level.
    static void LevelUpAnimationFinished(int level);
    /// Plays the reward effects of the levels just gained at `target`, which may be null.
    static void ApplyRewardEffects(SceneObject* target);

    void OnLoaded() override;

private:
    static const LevelData* GetLevelData(int level);
    void InitConditions(int level);
    void DeinitConditions();
    void UpdateConditions();
    void GiveRewards();
    void HandleLoaded(Player& player);
    void HandleUnload(Player& player);
    void HandleLoadFinished(Player& player);
    void HandleItems(const ItemChange& change);

    int maxLevel = 999;
    std::vector<LevelData> levels;  // sorted by level
    bool AutomaticLevelUp = true;
    bool ClearExtraExpOnLevelUp = false;
    bool customRewardsApplying = false;  // other code gives the rewards

    const LevelData* currentLevelData = nullptr;
    Shared<PlayerItems::EffectStack> lastRewardStack;
    bool isIncreasing = false;
};

/// Calculations on a player's experience.
class PlayerExperienceHelper {
public:
    /// Returns the experience still needed for the next level, or for `level`.
    static double ExpNeedToLevel(Player& player);
    static double ExpNeedToLevel(Player& player, int level);
    /// Gives the player the experience needed for the next level.
    static void LevelUp(Player& player);
    /// Returns the number of completed quarters of the current level, from 0 to 3.
    static int LevelQuater(Player& player);
};

}  // namespace Tolvar::SDK
