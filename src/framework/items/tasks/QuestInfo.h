#pragma once

#include "core/runtime/Deadline.h"
#include "engine/events/Event.h"
#include "items/inventory/DisplayType.h"
#include "items/stacks/ItemLight.h"

namespace Tolvar::SDK {

class Player;
class TaskData;

enum class QuestState : uint8_t {
    None,     // not running: an empty slot, or cancelled
    Pending,  // a main task whose sub-tasks are all done
    Active,
    Complete  // finished or rejected
};

/// How windows present a reward. It has no effect on what is paid.
enum class QuestRewardVisibility : uint8_t { None, Normal, Hidden, Mystery };

/// An item that a task requests.
class QuestTask final : public Item {
public:
    using Item::Item;
    QuestTask() = default;
    explicit QuestTask(const Item& item) : Item(item) {}
};

/// An item that a task pays.
class QuestReward final : public Item {
public:
    QuestReward() = default;
    QuestReward(int itemId, double amount, QuestRewardVisibility shown) : Item(itemId, amount), Visibility(shown) {}
    QuestReward(const Ref<ItemData>& data, double amount, QuestRewardVisibility shown)
        : Item(data, amount), Visibility(shown) {}
    QuestReward(const Item& item, QuestRewardVisibility shown) : Item(item), Visibility(shown) {}
    explicit QuestReward(const Shared<JsonObject>& saved) { Deserialize(saved); }

    QuestRewardVisibility Visibility = QuestRewardVisibility::None;

    std::string ToString() const override;
    Shared<JsonObject> Serialize() const override;
    void Deserialize(const Shared<JsonObject>& saved) override;
};

/// A request to the player: items to hand over, and the rewards paid for them. Its owner, such as an order board, saves
/// it and restores it through Tasks::AddQuest.
class QuestInfo : public Counted, public ISerializable<> {
public:
    /// Raised on every SetState of any task, even if the state doesn't change.
    static StaticEvent<QuestInfo&> OnStateChange;

    int8_t questGiver = -1;  // the owner's slot that holds the task
    /// Copies of a premade task share their entries with the designer's data. Replace entries; never modify them.
    std::vector<Shared<QuestTask>> Tasks;
    /// In a task generated with TaskData::Split::Separate, a null entry separates the rewards of each requested item.
    std::vector<Shared<QuestReward>> Rewards;
    bool IsSkipable = true;
    bool IsBuyable = true;   // whether the missing items can be bought
    bool IsDoubled = false;  // whether a video has earned twice the rewards, which come when the items are paid
    int OwnerID = -1;        // the id of the generator
    int16_t ID = -1;         // the id of the premade task within its generator; -1 for a random task
    Deadline time{-1};       // the end of a wait that the owner defines

    QuestState State() const { return state; }
    void SetState(QuestState newState);
    bool IsComplete() const { return state == QuestState::Complete; }
    /// Returns whether the task is complete, or the current player holds all the requested items.
    bool Ready() const;
    /// Returns whether all requested items and rewards exist in the item database.
    bool IsValid() const;

    /// Returns the generator, or none if it doesn't exist.
    Ref<TaskData> Owner() const;
    void SetOwner(const Ref<TaskData>& generator);
    /// Returns the id that identifies a premade task among those of all generators, or -1 for a random task.
    int ComplexID() const { return MakeComplexID(ID, OwnerID); }
    static constexpr int MakeComplexID(int id, int owner) { return id | (owner + 1) << 16; }
    static constexpr int GetOwnerID(int complexId) { return (complexId >> 16) - 1; }
    static constexpr int GetQuestID(int complexId) { return complexId & 0xFFFF; }

    /// These return the entries of Tasks and Rewards in order, without separators.
    ItemList TaskItems() const;
    ItemList RewardItems() const;

    /// Returns a shallow copy of the same class.
    virtual Shared<QuestInfo> Clone() const { return MakeShared<QuestInfo>(*this); }
    std::string ToString() const;
    virtual std::string GetLabel() const;

    Shared<JsonObject> Serialize() const override;
    /// Requested items that no longer exist or are above the player's level are replaced by others of the generator.
    void Deserialize(const Shared<JsonObject>& saved) override;

protected:
    /// These write and read everything but the two lists. WriteHeader leaves "id" to the caller.
    void WriteHeader(JsonObject& saved) const;
    void ReadHeader(const Shared<JsonObject>& saved);

private:
    void ReplaceInvalidTasks();

    QuestState state = QuestState::None;
};

/// A task written by a designer. A generator hands out copies of its premade tasks before any random ones.
class PremadeQuest final : public QuestInfo {
public:
    static void Describe(TypeBuilder<PremadeQuest>& type);

    uint8_t Level = 1;
    std::vector<int> PreviousQuests;  // premade tasks of the same generator that must be finished first
    std::vector<int> RequiredQuests;  // story quests that must be running or complete

    /// Sets the owner, and builds Tasks and Rewards from the designer's lists.
    void Link(int generatorId);

    Shared<QuestInfo> Clone() const override { return MakeShared<PremadeQuest>(*this); }
    /// The lists are not saved, because they come from the generator.
    Shared<JsonObject> Serialize() const override;
    void Deserialize(const Shared<JsonObject>& saved) override { ReadHeader(saved); }

private:
    std::vector<ItemLight> requested, rewards, hiddenRewards, mysteryRewards;
};

namespace QuestHelper {

/// Returns the non-null entries of a task or reward list in reverse order.
template<class TItem>
ItemList ToItems(const std::vector<Shared<TItem>>& list) {
    ItemList items;
    for (auto entry = list.rbegin(); entry != list.rend(); ++entry) {
        if (*entry) items.push_back(*entry);
    }
    return items;
}

struct Exchange {
    Action<> onSuccess = {}, onReject = {};
    Ref<Player> player = {};                       // the current player by default
    Ref<SceneObject> target = {};                  // where item animations start
    ProcessMethod method = ProcessMethod::Reject;  // decides whether the rewards fit
};
/// Charges the requested items, offering to buy the missing ones, and pays the rewards. The state of the task is left
/// to the caller.
void TryExchangeItems(const QuestInfo& quest, Exchange exchange);

}  // namespace QuestHelper

}  // namespace Tolvar::SDK
