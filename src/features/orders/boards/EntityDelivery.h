#pragma once

#include <string>
#include <vector>

#include "core/data/Expression.h"
#include "core/localisation/StringLocale.h"
#include "core/runtime/Deadline.h"
#include "engine/events/Subscriptions.h"
#include "entities/base/EntityBase.h"
#include "items/inventory/DisplayType.h"
#include "items/tasks/ITaskUser.h"
#include "items/tasks/QuestInfo.h"

namespace Engine {
class Sprite;
}  // namespace Engine

namespace Tolvar::SDK {

class EffectData;

/// A customer who gives orders to a board. The giver of a request is an index into the board's list of these.
struct DeliveryTarget {
    static void Describe(TypeBuilder<DeliveryTarget>& type);

    StringLocale Name;  // The key also identifies the target to bubbles and task groups.
    Ref<Sprite> Image;
    int TaskId = 0;    // the id of the target's task generator
    int MaxTasks = 1;  // With this many open requests, other targets are preferred.
    int Level = 1;
};

/// An owner of requests that come from delivery targets.
class IHaveDeliveryTarget : public ITaskUserEx {
public:
    virtual const std::vector<DeliveryTarget>& GetDeliveryTargets() const = 0;

    /// Returns the target that gave `request`, or null if the request is null or its giver is out of range.
    const DeliveryTarget* TargetOf(const Shared<QuestInfo>& request) const;
};

/// A window that can show one request selected.
class IUIQuestBoard {
public:
    virtual ~IUIQuestBoard() = default;
    virtual void SelectQuest(QuestInfo& request) = 0;
};

/// An order board: a row of slots with requests, whose items a vehicle takes away. This class holds the settings and
/// the state; `DeliveryController` has all operations that change a board.
///
/// A request is `Active` while it waits for items, `Pending` while it travels, and `Complete` while its reward waits. A
/// request in the state `None` is replaced once its `time` has passed. With a negative `time` it is "blocked", and is
/// replaced only after a reward has been collected. A request without a giver is a placeholder left by a load.
///
/// The inherited `OnRequestComplete` is raised for the hand-overs of all boards with the same `NeedAllTaskComplete`. A
/// board that needs all requests raises it once for each send, with a blank request.
class EntityDelivery : public EntityBase, public IHaveDeliveryTarget, public IOnRequestCompleteController {
public:
    static void Describe(TypeBuilder<EntityDelivery>& type);

    using ITaskUserEx::OnRequestComplete;

    // State -----------------------------------------------------------------------------------------------------------

    std::vector<Shared<QuestInfo>> Requests;  // An empty slot is null.
    uint8_t DroppedRequests = 0;              // Selects the entry of each list of time formulas.
    int TasksCurrent = 0;                     // collected rewards that count toward the next bonus
    int SendCount = 0, SendCountToday = 0;
    Deadline arriveTime{-1};  // the end of the trip; -1 before the first one, and 0 while no vehicle is out
    Deadline availableTime;   // the end of the availability window, if there is one
    bool wasFirstTasks = false;
    bool leftLoaded = false;  // whether the last vehicle took anything along

    // Settings --------------------------------------------------------------------------------------------------------

    const std::vector<DeliveryTarget>& DeliveryTargets() const { return deliveryTargets; }
    const Ref<EffectData>& RewardModificator() const { return rewardModificator; }
    int BonusLootbox() const { return bonusLootbox; }
    const std::string& CharacterTag() const { return characterTag; }
    bool CanAddOversizeItems() const { return canAddOversizeItems; }
    bool FirstFreeReward() const { return firstFreeReward; }
    bool FirstInstantSend() const { return firstInstantSend; }
    bool UseAvailableTime() const { return useAvailableTime; }
    bool ClearActiveRequests() const { return clearActiveRequests; }
    DisplayType RewardDisplayType() const { return rewardDisplayType; }
    /// Returns true if the vehicle waits for all requests, and false if each request sends it.
    bool NeedAllTaskComplete() const { return needAllTaskComplete; }
    bool UseUniqueRequests() const { return useUniqueRequests; }
    uint8_t NumCycles() const { return numCycles; }

    // Formulas. Durations are in seconds. -----------------------------------------------------------------------------

    int BoxCount() const;
    int TasksToBonus() const;
    /// Returns the wait before a dropped request is replaced, or -1 without a formula.
    int Timeout() const { return Evaluate(timeout, -1); }
    int DeliveryTime() const { return Evaluate(deliveryTime, 0); }
    /// Returns the length of the availability window, or -1 without a formula.
    int AvailableTimeout() const { return Evaluate(availableTimeout, -1); }
    /// Returns the factor for reward counts: the value of the reward effect while that is active, and otherwise 1.
    double RewardFactor() const;
    Shared<Item> GetSpeedUpPrice() const;
    /// Returns the generator of the first delivery target.
    Ref<TaskData> DefaultRequestGenerator() const;

    // Queries ---------------------------------------------------------------------------------------------------------

    int SecondsTillArrival() const { return arriveTime.SecondsLeft(); }
    int SecondsAvailable() const { return availableTime.SecondsLeft(); }
    bool IsTimerInProgress() const { return SecondsTillArrival() > 0; }
    bool IsTimerFinished() const { return arriveTime.IsSet() && arriveTime.IsOver(); }

    int CountRequests(QuestState requestState) const;
    bool HasRequest(const QuestInfo& request) const;
    bool AreSlotsEmpty() const;
    /// Returns whether none of the `BoxCount` slots holds back the vehicle.
    virtual bool IsAllRequestsComplete() const;
    /// Returns whether some request has been handed over, whether or not it has been delivered.
    virtual bool IsSomeRequestsComplete() const;
    /// Returns whether some request has not been handed over.
    virtual bool IsWaitRequests() const;
    /// Returns whether no request has been handed over.
    virtual bool IsWaitAnyRequests() const;
    virtual bool IsWaitTakeReward() const;
    /// Returns whether all requests, if there are any, are on their way.
    virtual bool IsWaitArrive() const;

    const std::vector<DeliveryTarget>& GetDeliveryTargets() const override { return deliveryTargets; }
    Ref<TaskData> GetTaskGenerator() const override { return DefaultRequestGenerator(); }
    std::vector<Shared<QuestInfo>> GetTasks() const override { return Requests; }

    Shared<JsonObject> Serialize() override;
    void Deserialize(const Shared<JsonObject>& saved) override;

protected:
    void Init() override;
    void Deinit() override;

private:
    friend class DeliveryController;

    int Evaluate(const Expression& formula) const;
    int Evaluate(const std::vector<Expression>& formulas, int otherwise) const;
    Shared<QuestInfo> MakePlaceholder() const;
    void ForwardRequestComplete(EntityDelivery& sender, QuestInfo& request);
    void HandleLevelUp(SDK::Player& player);
    void HandleRepaired(EntityBase& repaired);

    std::vector<DeliveryTarget> deliveryTargets;
    Expression boxCount = "3", tasksToBonus = "5";
    std::vector<Expression> timeout, deliveryTime, availableTimeout;
    bool firstFreeReward = false, firstInstantSend = true, needAllTaskComplete = true, canAddOversizeItems = false;
    bool useAvailableTime = false, clearActiveRequests = true, useUniqueRequests = false;
    uint8_t numCycles = 10;
    DisplayType rewardDisplayType = DisplayType::Normal;
    Ref<EffectData> rewardModificator;
    int bonusLootbox = -1;
    std::string characterTag;

    Subscriptions subscriptions;
};

}  // namespace Tolvar::SDK
