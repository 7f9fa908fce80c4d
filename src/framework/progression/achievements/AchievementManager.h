#pragma once

#include "engine/events/Subscriptions.h"
#include "player/profile/PlayerStored.h"
#include "progression/achievements/Achievement.h"

namespace Tolvar::SDK {

/// Holds and saves the player's achievements, starts their observers after each load, and reports their progress to
/// the platform's game services.
class AchievementManager final : public PlayerStored<AchievementManager> {
public:
    static constexpr const char* NameShort = "ac";
    static constexpr const char* NameFull = "Achievements";
    static void Describe(TypeBuilder<AchievementManager>& type);

    /// These repeat the events of Achievement.
    static StaticEvent<Achievement&> OnStepsChanged, OnUnlocked, OnCompleted, OnRewardReady, OnRewardReceived;
    /// Raised when rewards may be waiting that OnRewardReady hasn't announced: after a load, and after a change of
    /// level, when the count may already be past the next goal.
    static StaticEvent<> OnRefresh;

    /// Returns the player level from which achievements are shown. They count from the start of the game.
    int AppearLevel() const { return appearLevel; }
    bool IsAvailable() const;
    /// Returns the ids of the records that are in play.
    const std::vector<int>& AchievementIds() const { return achievementIds; }
    /// Returns the saved achievements in the order of the save, followed by the new ones.
    const std::vector<Shared<Achievement>>& Achievements() const { return achievements; }
    /// Returns null if the player has no achievement with this record id.
    Shared<Achievement> GetAchievement(int id) const;
    /// Returns the highest level index of a waiting reward, or -1 if none waits.
    int GetRewardReadyLevel() const;

    // These ignore an unknown id. -------------------------------------------------------------------------------------

    void Unlock(int id);
    void Increment(int id, int stepsToIncrement);
    void Set(int id, int steps);
    void Discard(int id);

    /// Creates the missing achievements and restarts all observers.
    void Init();
    void Clear();

    // Reports to the game services ------------------------------------------------------------------------------------

    static void ReportProgress(double percent, const AchievementLevel& level);
    /// Reports the current level.
    static void ReportProgress(const Achievement& achievement);
    /// Reports the passed levels and the current one.
    static void ReportFullProgress(const Achievement& achievement);

    bool IsMultiplayer() const override { return true; }
    void OnActivated() override;
    void OnDeactivated() override { subscriptions.Clear(); }
    void Unload() override;
    Shared<JsonObject> Serialize() const override;
    void Deserialize(const Shared<JsonObject>& saved) override;
    void OnDestroy() override;

private:
    bool CanAdd(int id) const;
    Shared<JsonArray> ConvertLegacy(const Shared<JsonObject>& saved) const;

    int appearLevel = 1;
    bool autoCollectReward = false;
    std::vector<int> achievementIds;  // Old saves refer to the positions in this list.

    std::vector<Shared<Achievement>> achievements;
    Subscriptions subscriptions;
};

}  // namespace Tolvar::SDK
