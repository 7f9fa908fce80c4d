#pragma once

#include <climits>
#include <map>

#include "core/config/DataManager.h"
#include "items/inventory/PlayerItems.h"
#include "items/stacks/ItemDynamic.h"

namespace Tolvar::SDK {

/// How much experience each level takes and what the player gets for it. Experience is an item; what the player holds
/// of it is the progress within the current level.
///
/// Formulas know the level as "L", and its place in its block, from 0 on, as "LL".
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

    /// Something that a level needs beside experience.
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

    /// Describes the levels from its own up to the next block's.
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

    /// Whether all conditions of the current level are met.
    static StaticEvent<bool> OnLevelUpConditionUpdated;

    /// The highest one.
    static int Maxlevel() { return Instance() ? Instance()->maxLevel : INT_MAX; }
    /// What the current level takes; -1 when nothing is known of it.
    static double MaxExp();
    static double ExpAtLevel(int level);
    static double ExpBetweenLevels(int from, int to);
    static Rewards RewardsAtLevel(int level);
    static std::vector<Shared<Condition>> CurrentLevelUpConditions();
    static Rewards CurrentLevelUpRewards();

    static bool IsLevelUpAvailable();
    /// Raises the level as often as the experience suffices; false when it doesn't, or a condition fails.
    static bool TryIncreaseLevel();
    /// The bar has shown the new level.
    static void LevelUpAnimationFinished();
    /// Shows the rewards of the last levels, at an object or nowhere in particular.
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
    void HandleItems(int id, double count);

    int maxLevel = 999;
    std::vector<LevelData> levels;  // by level
    bool AutomaticLevelUp = true;
    bool ClearExtraExpOnLevelUp = false;
    bool customRewardsApplying = false;  // somebody else gives them

    const LevelData* currentLevelData = nullptr;
    Shared<PlayerItems::EffectStack> lastRewardStack;
    bool isIncreasing = false;
};

/// What the experience of a player is worth.
class PlayerExperienceHelper {
public:
    /// How much is missing to the next level, or to any.
    static double ExpNeedToLevel(Player& player);
    static double ExpNeedToLevel(Player& player, int level);
    /// Gives it.
    static void LevelUp(Player& player);
    /// How many quarters of the current level are done: 0 to 3.
    static int LevelQuater(Player& player);
};

}  // namespace Tolvar::SDK
