#pragma once

// The pet states that pay the player.

#include <optional>

#include "characters/pets/CompanionState.h"
#include "core/runtime/Deadline.h"
#include "items/stacks/Item.h"
#include "items/stacks/ItemDynamic.h"

namespace Tolvar::SDK {

/// Base of the states that wait for a reward to become ready and end when the player has taken it.
class TimedCompanionState : public CompanionState {
public:
    static void Describe(TypeBuilder<TimedCompanionState>& type) { type.Base<CompanionState>(); }

    const Deadline& ReadyTime() const { return readyTime; }
    /// Announces a ready reward, starts the state's work if it hasn't begun, or queues a check for the ready time.
    virtual void CheckStatus() = 0;

protected:
    void Deactivate() override;
    /// Replaces the state's queued call by a CheckStatus at the ready time.
    void QueueCheck();
    /// Adds all of the items or none, without displaying them. Returns false if the reward has already been taken.
    bool TryPay(const ItemList& items, ProcessMethod method = ProcessMethod::Reject);
    /// Moves the pet on in the next frame.
    void FinishSoon();

    Deadline readyTime;

private:
    bool isTaken = false;
};

/// A present that the pet prepares for a fixed time. The player can pay gems to skip the wait.
class RewardState final : public TimedCompanionState {
public:
    static void Describe(TypeBuilder<RewardState>& type);

    static StaticEvent<RewardState&> OnGenerationStart, OnReady;
    static StaticEvent<RewardState&, const ItemList&> OnTaken;

    /// Evaluates the rewards for the owner's level.
    ItemList Rewards() const;
    Item SpeedupPrice() const;
    int Timeout() const { return timeout; }
    bool IsGenerating() const { return readyTime.IsSet(); }
    bool IsReady() const;

    void CheckStatus() override;
    /// Starts a new run.
    void Generate();
    /// Gives the present, whether or not it is ready. Returns false if it doesn't fit or has already been taken.
    bool TryTake();
    /// Finishes the run for gems, or opens the bank if the player lacks them.
    void SpeedUp();

    Shared<JsonObject> Serialize() const override;
    void Deserialize(const Shared<JsonObject>& saved) override;
    /// Returns the ready time in a saved record, where it is stored as text. It isn't set if the text isn't a number.
    static Deadline ReadReadyTime(const Shared<JsonObject>& saved);

private:
    void Activate() override { CheckStatus(); }

    std::vector<ItemDynamic> rewards;
    int timeout = 0;  // seconds
};

/// Offers the rewards of a generated task. The one that the player picks is ready when the next game day starts.
class DailyRewardState final : public TimedCompanionState {
public:
    static void Describe(TypeBuilder<DailyRewardState>& type);

    static StaticEvent<DailyRewardState&> OnGenerated, OnSelected, OnReady;
    /// Raised with what was paid, including the multiplier.
    static StaticEvent<DailyRewardState&, const Item&> OnTaken;

    ItemList Rewards() const { return rewards.value_or(ItemList()); }
    bool IsSelected() const { return rewards && rewardIndex >= 0 && rewardIndex < std::ssize(*rewards); }
    int SelectedIndex() const { return IsSelected() ? rewardIndex : -1; }
    Shared<Item> SelectedReward() const {
        return IsSelected() ? (*rewards)[static_cast<size_t>(rewardIndex)] : nullptr;
    }
    bool IsReady() const;

    void CheckStatus() override;
    /// Picks a reward. The player can change the pick until it is ready.
    bool TrySelect(int position);
    /// Gives the pick, whether or not it is ready. Returns false if it doesn't fit or has already been taken.
    bool TryTake(int multiplier);

    Shared<JsonObject> Serialize() const override;
    void Deserialize(const Shared<JsonObject>& saved) override;

private:
    void Activate() override;
    void Deactivate() override;
    void OnRestored() override;
    /// Uses up a premade task of the generator if there is one. Returns nothing without a generator.
    std::optional<ItemList> Generate() const;

    int generator = -1;
    std::optional<ItemList> rewards;
    int rewardIndex = -1;
};

}  // namespace Tolvar::SDK
