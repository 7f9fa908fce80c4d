#pragma once

#include "player/conditions/QuestProgress.h"
#include "player/profile/PlayerStored.h"
#include "progression/quests/QuestList.h"

namespace Tolvar::SDK {

/// Runs and saves the player's quests. It owns the global quest groups, adds those of the current scene, offers quests
/// to the player and pays their rewards.
class QuestManager final : public PlayerStored<QuestManager> {
public:
    static constexpr const char* NameShort = "qm";
    static constexpr const char* NameFull = "Quests";
    static constexpr const char* SceneDataKey = "qst";
    static void Describe(TypeBuilder<QuestManager>& type);
    /// Start-up hook. Relays the objectives' progress and answers QuestProgress.
    static void SubscribeEvents();

    using QuestList = SDK::QuestList;
    using Groups = std::vector<Shared<QuestList>>;

    /// Raised when another quest has reached the head of the queue of offers.
    static StaticEvent<QuestData&> OnQuestPending;
    /// Raised after the first act has begun, with false if the quest was restored from a save.
    static StaticEvent<QuestActionsOrder&, bool> OnQuestBegin;
    /// Raised after an act has begun. The act is null if the quest ended in the same call.
    static StaticEvent<QuestActionsOrder&, Ref<QuestActions>> OnQuestStage;
    /// The act is null for an objective that isn't part of a quest.
    static StaticEvent<Ref<QuestActions>, QuestLogic&> OnQuestUpdateProgress;
    struct ProgressReady {
        Ref<QuestActions> act;
        QuestLogic& logic;
        bool isReady;
    };
    static StaticEvent<const ProgressReady&> OnQuestProgressReady;
    static StaticEvent<QuestActionsOrder&> OnQuestComplete;
    static StaticEvent<QuestData&> OnQuestWaitForClaim;
    /// Raised with the items that were paid, which may be none.
    static StaticEvent<QuestData&, const ItemList&> OnQuestClaimed;

    /// The limit on running and offered quests, summed over all groups that don't ignore it.
    int MaxQuestsActive = 3;
    /// The groups that run in every scene.
    Groups QuestGroups;
    /// QuestGroups, followed by the groups of the current scene.
    Groups AllQuests;

    static Groups SceneQuestGroups();
    void CacheAllQuests();

    bool IsEnabled() const { return isEnabled; }
    /// Begins or stops all groups.
    void SetQuestsEnabled(bool isOn);
    bool IsLoaded() const { return isLoaded; }

    // Queries. All of them accept a null quest. -----------------------------------------------------------------------

    /// Returns whether the quest was completed, in any scene.
    bool IsComplete(const Ref<QuestData>& quest) const { return completeQuests.contains(quest); }
    bool IsPlaying(const Ref<QuestData>& quest) const { return static_cast<bool>(GetActive(quest)); }
    bool IsPlayingOrComplete(const Ref<QuestData>& quest) const { return IsComplete(quest) || IsPlaying(quest); }
    /// Returns whether the quest is complete, or is running the act at `actIndex` or a later one.
    bool HasReached(const Ref<QuestData>& quest, int actIndex) const;
    Ref<QuestActionsOrder> GetActive(const Ref<QuestData>& quest) const;
    bool IsIgnoredInCommonCount(const Ref<QuestData>& quest) const;

    // Commands --------------------------------------------------------------------------------------------------------

    /// Starts a quest at once, regardless of its conditions and the limits. Returns false if it is already running.
    bool QuestBegin(const Ref<QuestData>& quest);
    /// Marks a quest as complete. If it is running, it stops and pays its reward unless that was claimed.
    void MarkComplete(const Ref<QuestData>& quest);
    /// Raises the completion events.
    void QuestComplete(QuestActionsOrder& order);
    /// Destroys the running quests and forgets all others.
    void ResetQuests();

    // Offers ----------------------------------------------------------------------------------------------------------

    /// Returns the quest that is being offered, or null.
    Ref<QuestData> QuestPending() const { return questsQueued.empty() ? nullptr : questsQueued.front(); }
    void PendingEnqueue(const Ref<QuestData>& quest);
    /// Starts the quest that is being offered. If no group can start it, returns false and withdraws the offer.
    bool QuestPendingBegin();

    // Rewards ---------------------------------------------------------------------------------------------------------

    /// Makes the reward of the current act available for a claim.
    void PutReward(const Ref<QuestActionsOrder>& order);
    const std::vector<Ref<QuestActionsOrder>>& GetRewardsPending() const { return pendingReward; }
    /// Returns whether GetReward would pay: the reward is available, the objectives are met, and it wasn't paid before.
    bool WouldPay(const Ref<QuestActionsOrder>& order) const;
    /// Claims the reward and stores what was paid in `paid`. Returns false if the objectives aren't met. Otherwise it
    /// succeeds, but pays nothing unless WouldPay.
    bool GetReward(const Ref<QuestActionsOrder>& order, ItemList* paid = nullptr);

    void OnActivated() override;
    void OnDeactivated() override;
    bool IsMultiplayer() const override { return true; }
    bool CanSave() const override { return true; }
    void Unload() override;
    SerializationSystem GetSerializationSystem() const override { return SerializationSystem::MultiScene; }
    Shared<JsonObject> Serialize() const override;
    Shared<JsonObject> SerializeScene() override;
    void BeforeDeserialize(const Shared<JsonObject>& saved) override;
    void DeserializeScene(const Shared<JsonObject>& saved) override;
    void Deserialize(const Shared<JsonObject>& saved) override;
    void DeserializeCompatibility(const Shared<JsonObject>& data, const Shared<JsonObject>& sceneData, bool isMainScene,
                                  SerializationSystem previous) override;
    bool LaunchPadTest() override;

private:
    friend class SDK::QuestList;

    static QuestProgress::State GetState(const Player& player, int questId);
    static void RelayProgress(QuestLogic& logic);
    static void RelayProgressReady(QuestLogic& logic, bool isReady);
    static Shared<JsonObject> SerializeGroups(const Groups& groups);

    bool IsOfCurrentPlayer() const;
    void RestoreAll();
    void BeginAll(QuestList::Timeouts timeouts);
    void OnStartNoTimeout();
    void OnTutorEnd();
    /// Returns false unless this is the local player's manager.
    bool DeserializeGroups(const Groups& groups, const Shared<JsonObject>& section);
    void AddCompleteOfAllScenes();
    /// The operations for designer events and scripts, which name the quest's record.
    void BeginNamed(std::string_view name) { QuestBegin(QuestDatabase::Instance()->Get(name)); }
    void CompleteNamed(std::string_view name) { MarkComplete(QuestDatabase::Instance()->Get(name)); }

    bool isEnabled = false;

    bool isLoaded = false;
    bool isStopping = false;  // The acts that stop meanwhile must not start other quests.
    std::vector<Ref<QuestActionsOrder>> activeQuests, pendingReward;
    std::unordered_set<Ref<QuestData>> completeQuests;
    std::vector<Ref<QuestData>> questsQueued;  // the offers, oldest first
    Subscriptions subscriptions;
};

class QuestHelpers {
public:
    /// Returns null if there is no player.
    static Ref<QuestManager> Quests(const Ref<Player>& player) { return QuestManager::Get(player); }
};

}  // namespace Tolvar::SDK
