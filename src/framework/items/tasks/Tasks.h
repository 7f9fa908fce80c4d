#pragma once

#include "items/inventory/PlayerItems.h"
#include "items/tasks/TaskDatabase.h"

namespace Tolvar::SDK {

/// Starts and ends the player's tasks, and reports the items that they request to the inventory.
///
/// It saves only which premade tasks are finished. Owners save their own tasks and add them back on every load.
class Tasks final : public PlayerStored<Tasks>, public PlayerItems::IItemRequester {
public:
    static constexpr const char* NameShort = "cq";
    static constexpr const char* NameFull = "Tasks";
    static void Describe(TypeBuilder<Tasks>& type);

    using QuestList = std::vector<Shared<QuestInfo>>;

    // Each change raises its global event, then the two update events, then its own event.
    static StaticEvent<Tasks&, QuestInfo&> OnGlobalQuestNew, OnGlobalQuestComplete, OnGlobalQuestReject;
    static StaticEvent<Tasks&> OnGlobalUpdate;
    Event<> OnTasksChanged;
    Event<QuestInfo&> OnQuestNew, OnQuestComplete, OnQuestReject;

    /// The seconds between two tasks of a character who gives them on a timer; "L" is the player's level.
    Expression QuestWaitTime = "60 + L * 5";
    int AppearLevel = 0;

    /// Returns whether the player's level has reached AppearLevel.
    bool IsAvailable() const;
    bool IsReady() const { return IsAvailable(); }
    const QuestList& ActiveQuests() const { return activeQuests; }
    /// These return the first active task with this premade id, or that requests this item; null if there is none.
    Shared<QuestInfo> FindQuest(int premadeId) const;
    Shared<QuestInfo> FindQuest(const Ref<ItemData>& item) const;

    // Adding. A generator's available premade tasks come before its random ones. --------------------------------------

    void AddQuest(const Shared<QuestInfo>& quest);
    /// Returns null if there is no generator.
    Shared<QuestInfo> AddQuest(const Ref<TaskData>& generator, Expression::Args arguments = {});
    /// Restores a saved task, and activates it unless it is complete. Returns null if its premade task was removed.
    Shared<QuestInfo> AddQuest(const Shared<JsonObject>& saved);
    /// Adds `count` tasks, or fewer if the generator runs out. Random ones request one item each. Raises no event.
    QuestList AddQuests(const Ref<TaskData>& generator, int count);
    /// Adds a task whose rewards are computed separately for each requested item.
    Shared<QuestInfo> AddQuestMultipleTask(const Ref<TaskData>& generator);

    // Ending. These return false for a null task. ---------------------------------------------------------------------

    /// A silent completion raises no event; the owner calls CallQuestComplete when the reward is taken.
    enum class Notify { Listeners, Silent };
    bool QuestComplete(Shared<QuestInfo> quest, Notify notify = Notify::Listeners);
    void CallQuestComplete(Shared<QuestInfo> quest);
    /// Drops the task for good. Returns false and does nothing if it is not skipable.
    bool QuestReject(Shared<QuestInfo> quest);
    /// Withdraws the task. A premade task will be offered again.
    bool QuestCancel(Shared<QuestInfo> quest);
    bool QuestIsComplete(const Shared<QuestInfo>& quest) const;

    // Premade tasks. The getters return a copy in the state None, or null. --------------------------------------------

    bool QuestIsAvaliable(const PremadeQuest& premade) const;
    Shared<QuestInfo> GetPremade(const std::vector<Shared<PremadeQuest>>& list) const;
    Shared<QuestInfo> GetPremade(const Ref<TaskData>& generator) const;
    bool GotPremade(const Ref<TaskData>& generator) const { return static_cast<bool>(GetPremade(generator)); }
    static Shared<QuestInfo> GetPremadeById(int complexId);
    void ResetCompletionFlag(int complexId) { std::erase(completePremades, complexId); }

    double GetItemRequested(int id) const override;
    Event<>& OnRequestsChanged() override { return OnTasksChanged; }

    Shared<JsonObject> Serialize() const override;
    void BeforeDeserialize(const Shared<JsonObject>& saved) override;
    void Deserialize(const Shared<JsonObject>& saved) override;
    bool LaunchPadTest() override;

private:
    bool IsFinished(int complexId) const;
    void Finish(const Shared<QuestInfo>& quest);
    void Announce(const StaticEvent<Tasks&, QuestInfo&>& global, const Event<QuestInfo&>& own, QuestInfo& quest);
    void CountRequests();

    QuestList activeQuests;
    std::vector<int> completePremades;  // complex ids of finished and rejected premade tasks
    std::vector<double> requestList;    // indexed by item id
};

namespace TasksHelpers {

inline Ref<SDK::Tasks> Tasks(const Ref<Player>& player) { return SDK::Tasks::Get(player); }

}  // namespace TasksHelpers

}  // namespace Tolvar::SDK
