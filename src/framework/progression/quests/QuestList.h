#pragma once

#include <deque>
#include <map>
#include <unordered_set>

#include "core/data/StringHashed.h"
#include "progression/quests/QuestActionsOrder.h"
#include "progression/quests/QuestData.h"

namespace Tolvar::SDK {

class QuestManager;

/// A group of quests. It goes through them in order and starts those whose level and required quests are met, within
/// its own limit and the manager's. When a quest stops, the group records it as complete and looks for the next one.
class QuestList final : public Counted {
public:
    static void Describe(TypeBuilder<QuestList>& type);

    enum class QuestStatus { Inactive, Pending, Active, Complete };
    /// Whether a newly started quest starts the group's cool-down. A running cool-down blocks starts either way.
    enum class Timeouts { Apply, Ignore };

    /// Raised when the group looks for a quest while none is running or complete, and when it has nothing left to run.
    Event<> OnBegin, OnEnd;

    /// Set when the profile loads. The group does nothing before that.
    Ref<QuestManager> Owner;
    std::string Name = "Quests";
    /// The key of the group's record in the save.
    std::string Key = "qst";
    /// Whether the group's quests are exempt from the manager's limit.
    bool IgnoreCommonMaxCount = false;
    /// Whether the group runs during visits to other towns instead of at home.
    bool multiplayerQuests = false;
    /// Whether all quests are offered to the player before they start.
    bool UseQuestPending = false;
    /// The limit on running and offered quests.
    int MaxActive = 1;
    /// The cool-down between two starts, in seconds.
    int Timeout = 0;

    // The order -------------------------------------------------------------------------------------------------------

    /// Returns the custom order if there is one, and otherwise the designer's.
    const std::vector<Ref<QuestData>>& Quests() const { return customOrder ? *customOrder : DesignerOrder(); }
    bool Contains(const Ref<QuestData>& quest) const;
    void Shuffle();
    void Deshuffle() { customOrder.reset(); }

    // State -----------------------------------------------------------------------------------------------------------

    const std::vector<Ref<QuestActionsOrder>>& GetCurrents() const { return active; }
    /// Returns the current act of the first running quest, or null.
    Ref<QuestActions> GetCurrent() const { return active.empty() ? nullptr : active.front()->Active(); }
    Ref<QuestActionsOrder> GetActive(const Ref<QuestData>& quest) const;
    bool IsActive(const Ref<QuestData>& quest) const { return static_cast<bool>(GetActive(quest)); }
    bool IsComplete(const Ref<QuestData>& quest) const;
    bool IsPending(const Ref<QuestData>& quest) const;
    QuestStatus GetQuestStatus(const Ref<QuestData>& quest) const;
    /// Returns the quests completed in this group, in order of completion.
    const std::vector<Ref<QuestData>>& CompleteQuestsLocal() const { return completeLocal; }
    /// Returns the number of running and offered quests of all groups that count towards the manager's limit.
    int GetActiveQuestsCount() const;
    static bool IsCutsceneActive() { return QuestActions::IsCutsceneActive(); }

    // Starting and stopping -------------------------------------------------------------------------------------------

    /// Returns whether the player has the quest's level, and has completed its required quests in a loaded group.
    bool CheckConditions(const QuestData& quest) const;
    /// Returns the first quest that could start, or null.
    Ref<QuestData> GetNext() const;
    /// Starts the quests again that were running when the game was saved, regardless of the limits.
    void Restore();
    /// Starts or offers as many quests as the limits allow.
    void Begin(Timeouts timeouts = Timeouts::Apply);
    /// Starts a quest regardless of its conditions and the limits.
    void BeginQuest(const Ref<QuestData>& quest, Timeouts timeouts);
    /// Starts a quest that was offered. Returns false if this group doesn't list it or has already run it, or if a
    /// limit is reached.
    bool BeginPending(const Ref<QuestData>& quest);
    /// Destroys the running quests without completing them.
    void Stop();
    /// Stops a running quest, which completes it. Returns false if it isn't running here.
    bool Stop(const Ref<QuestData>& quest);
    /// Records a quest of this group as complete, without a reward or an event.
    void MarkComplete(const Ref<QuestData>& quest);
    void EraseProgress();
    /// Resets all settings and state to their defaults.
    void RuntimeInit();

    // Saving ----------------------------------------------------------------------------------------------------------

    Shared<JsonObject> Serialize();
    /// Queues the saved quests. They are restored by the next Begin.
    void Deserialize(const Shared<JsonObject>& saved);
    /// Return whether a quest still waits to be restored, and its record or null.
    bool GotSavegame(const Ref<QuestData>& quest) const { return static_cast<bool>(GetSavegame(quest)); }
    Shared<JsonObject> GetSavegame(const Ref<QuestData>& quest) const;

private:
    friend class QuestManager;

    /// Returns the quests whose ids are listed, skipping unknown ones.
    static std::vector<Ref<QuestData>> ReadQuests(const Shared<JsonArray>& ids);
    static Routine<> Timer(Shared<QuestList> group);

    const std::vector<Ref<QuestData>>& DesignerOrder() const;
    bool CanBegin() const;
    bool IsFull() const;
    int CountRunningInCommon() const;
    bool WasRunning(const Ref<QuestData>& quest) const;
    /// Generates the objectives on the quest's template, and returns whether one of them can't be met.
    bool ShouldAbandon(const Ref<QuestData>& quest) const;
    void StartTimer();
    void HandleStop(QuestActionsOrder& order);
    void Forget(const Ref<QuestActionsOrder>& order);
    void MarkCompleteInternal(const Ref<QuestData>& quest);
    static Shared<JsonObject> SerializeRunning(const Ref<QuestActionsOrder>& order);

    std::vector<Ref<QuestData>> quests;
    StringHashed category;  // The database's quests of this category follow `quests`, sorted by level.

    mutable std::optional<std::vector<Ref<QuestData>>> designerOrder;  // built on first use
    std::optional<std::vector<Ref<QuestData>>> customOrder;
    std::deque<Ref<QuestData>> queued;  // taken before the order is searched
    std::vector<Ref<QuestActionsOrder>> active;
    std::vector<Ref<QuestData>> completeLocal;
    std::map<int, Shared<JsonObject>> savegames;  // by quest id
    Shared<JsonObject> lastJson;                  // written again during a visit
    bool checkInfiniteLoop = false;
    RoutineRef<> timer;
};

/// The quest groups of one scene, stored in its SceneData under "qst".
class SceneQuests final : public Counted {
public:
    static void Describe(TypeBuilder<SceneQuests>& type) { type.Field("groups", &SceneQuests::groups); }

    std::vector<Shared<QuestList>> groups;
};

}  // namespace Tolvar::SDK
