#pragma once

#include "core/data/ISerializable.h"
#include "progression/achievements/AchievementData.h"

namespace Tolvar::SDK {

class AchievementObserver;

enum class AchievementState : uint8_t { Hidden, Revealed, Unlocked, Completed };

/// The player's progress in one achievement. It counts steps until the goal of the current level is reached, waits for
/// the level's reward to be taken, and then goes on to the next level.
class Achievement final : public Counted, public ISerializable<> {
public:
    /// OnUnlocked is raised when a level is passed, while it is still the current one. OnNextLevel follows it, or
    /// OnCompleted after the last level. OnRewardReady is raised at every change of steps while the reward waits.
    static StaticEvent<Achievement&> OnStepsChanged, OnRewardReady, OnRewardReceived, OnUnlocked, OnNextLevel,
        OnCompleted;

    explicit Achievement(int recordId);
    explicit Achievement(const AchievementData& record) : Achievement(record.ID()) {}
    explicit Achievement(const Shared<JsonObject>& saved) { Deserialize(saved); }
    ~Achievement() override;

    /// The position of the id in the manager's list.
    int Order = 0;

    int ID() const { return id; }
    void SetID(int recordId);
    /// Returns none for an unknown id, and after Dispose.
    const Ref<AchievementData>& Data() const { return data; }
    bool IsUnlimited() const { return data && data->IsUnlimited(); }
    bool IsIncremental() const { return data->IsIncremental(); }
    bool IsMultiplayer() const { return data->IsMultiplayer(); }

    // Levels ----------------------------------------------------------------------------------------------------------

    const AchievementLevel& Level() const { return level; }
    const std::vector<AchievementLevel>& AllLevels() const { return data->Levels(); }
    int LevelIndex() const { return levelIndex; }
    /// Selects a level without raising events or changing the steps. An index out of range selects the first level.
    void SetLevelIndex(int index);
    int MaxLevelIndex() const;
    int MaxSteps() const { return level.Goal; }
    const AchievementId& SocialID() const { return level.SocialID; }

    // State -----------------------------------------------------------------------------------------------------------

    /// Returns whether the goal of the current level is reached.
    bool IsUnlocked() const { return steps >= level.Goal; }
    /// Returns whether the reward of the current level counts as received.
    bool IsRewarded() const { return rewardIndex >= levelIndex; }
    bool IsRewardReady() const { return IsUnlocked() && !IsRewarded(); }
    bool IsCompleted() const { return levelIndex == MaxLevelIndex() && IsRewarded(); }
    bool IsHidden() const { return !IsUnlocked() && data->IsHidden(); }
    AchievementState State() const;
    /// Returns the steps as a share of the goal, without clamping. A goal of 0 gives 1.
    double Progress() const { return level.Goal != 0 ? static_cast<double>(steps) / level.Goal : 1; }

    // Localised texts and the icon ------------------------------------------------------------------------------------

    std::string Title() const;
    std::string TitleWithNeedCount() const { return WithGoal(data->Title()); }
    std::string Description() const { return WithGoal(data->Description()); }
    /// These use the keys "TITLE_INDEX" and "TITLE_INDEX_description"; an endless achievement omits the index.
    std::string LevelTitle() const;
    std::string LevelDescription() const { return WithGoal(LevelKey() + "_description"); }
    const Ref<Sprite>& Icon() const { return data->Icon(); }

    // Counting --------------------------------------------------------------------------------------------------------

    int Steps() const { return steps; }
    /// Sets the count and calls TryUnlock if it reaches the goal.
    void Set(int newSteps);
    void Increment(int stepsToIncrement);
    /// Sets the count back to the level's initial steps.
    void Discard() { Set(level.InitSteps); }

    /// Forced::Yes counts the reward as received without paying it, for callers that pay their own.
    enum class Forced { No, Yes };
    /// Passes the current level. Raises OnRewardReady and returns false instead if its reward hasn't been taken.
    bool TryUnlock(Forced forced = Forced::No);
    /// Passes the current level if its goal is reached; otherwise sets the steps to the goal.
    void Unlock();
    /// Pays the current level's reward, whose items fly from `parent`, and passes the level. Does nothing if the reward
    /// doesn't fit into the storages. The caller checks that the goal is reached.
    void GetReward(SceneObject* parent = nullptr);

    // The observer ----------------------------------------------------------------------------------------------------

    /// Starts the observer, unless the achievement is completed or doesn't count in the town that is shown.
    void Init();
    void Deinit();
    /// Destroys the observer and forgets the record.
    void Dispose();

    Shared<JsonObject> Serialize() const override;
    void Deserialize(const Shared<JsonObject>& saved) override;

private:
    std::string LevelKey() const;
    std::string WithGoal(std::string_view key) const;
    void MarkRewarded() { rewardIndex = std::max(rewardIndex, levelIndex); }
    void DestroyObserver();

    int id = 0, steps = 0, levelIndex = 0;
    int rewardIndex = -1;  // the last level whose reward counts as received
    bool isPaying = false;
    AchievementLevel level;
    Ref<AchievementData> data;
    Ref<AchievementObserver> observer;
};

}  // namespace Tolvar::SDK
