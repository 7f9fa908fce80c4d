#pragma once

#include <string>
#include <vector>

#include "core/runtime/Deadline.h"
#include "engine/events/Action.h"
#include "engine/events/Subscriptions.h"
#include "entities/base/EntityBase.h"
#include "items/tasks/ITaskUser.h"

namespace Tolvar::SDK {

class EntityRailway;
class Train;

/// A train that the player buys once. It waits at the station until all of its requests are filled, pays their rewards
/// together, and comes back with a new set after the railway's cooldown.
class EntityTrain : public EntityBase, public ITaskUser {
public:
    static void Describe(TypeBuilder<EntityTrain>& type);

    /// The value of NextArriveTime for a train whose wait has been skipped.
    static constexpr Deadline SpedUp{-1};

    bool IsBought = false;
    int Level = 1;  // the player level that it needs
    std::vector<ItemLight> Price;
    std::vector<Shared<QuestInfo>> Requests;  // An empty slot is null.
    Deadline NextArriveTime;                  // not set unless the train is away

    /// Raised when the rewards have been paid. The argument calls TrySend, which the train has already done itself.
    Event<Action<>> OnCollectReward;
    /// Raised after OnCollectReward, while the slots still hold the requests.
    static StaticEvent<EntityTrain&> OnGlobalCollectReward;
    /// Raised after a set of requests has been generated or loaded.
    Event<> OnGenerate;
    /// Raised when this train has arrived at the station.
    Event<> OnThisAvailable;
    /// Raised when any train arrives or is sent.
    static StaticEvent<> OnAvaliableChanged;

    Ref<EntityRailway> Railway() const;
    int SecondsTillArrival() const { return NextArriveTime.SecondsLeft(); }
    bool doubleRewardActive() const;
    /// Returns whether the vehicle stands at the station and hasn't been told to leave.
    bool IsAtStation() const;
    bool IsAvailable() const { return !vehicle || IsAtStation(); }
    /// Returns whether the railway is repaired and the player has the level for this train.
    bool IsUnlocked() const;
    /// Returns false if a slot is empty, but true if there are no slots.
    bool IsAllCompleted() const;
    bool IsReward() const;
    /// Returns the rewards of all requests, with equal items merged and without the doubling effect.
    ItemList RewardItems() const;

    Ref<TaskData> GetTaskGenerator() const override;
    std::vector<Shared<QuestInfo>> GetTasks() const override { return Requests; }

    // The player's actions --------------------------------------------------------------------------------------------

    /// Charges the price and calls the train to the station.
    void Unlock();
    /// Charges the items of an open request and completes it.
    void FillRequest(const Shared<QuestInfo>& request);
    /// Pays the rewards and sends the train away. If they don't fit, a storage upgrade is offered instead.
    void TakeRewards();
    /// Ends the wait free of charge.
    void SpeedUp();

    // The steps of the cycle ------------------------------------------------------------------------------------------

    void Generate();
    /// Sends a loaded train away for the cooldown, or an empty one for new requests.
    void TrySend();
    void SendTrain();
    /// Starts the cycle or shows the offer to buy, once the train is unlocked.
    void RefreshTrain(SDK::Player& player);
    void StartWaitTimer();
    void StopWaitTimer() { waitRoutine.Stop(); }

    Shared<JsonObject> Serialize() override;
    void Deserialize(const Shared<JsonObject>& saved) override;

protected:
    void Init() override;
    void Deinit() override;
    Ref<SceneObject> ViewObjectInstantiate(const SDK::EntityData& shown) override;
    void OnViewEnable() override;
    void OnViewDisable() override;

private:
    bool IsOwn() const;
    bool HasAnyRequest() const;
    void SplitPremade(const Shared<QuestInfo>& premade);
    void Resume();
    void CallIn();
    Routine<> WaitForArrival();

    int requestGenerator = 0;
    bool autoCompleteFirstQuest = false;
    std::string doubleReward;  // the name of the effect that doubles the rewards

    mutable Ref<EntityRailway> entityRailway;
    Ref<Train> vehicle;
    RoutineRef<> waitRoutine;
    Subscriptions viewSubscriptions;
};

}  // namespace Tolvar::SDK
