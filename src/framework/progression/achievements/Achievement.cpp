/*
 * Takes an achievement from counting to payment and on to its next level. Set stores the count,
 * reports it and calls TryUnlock at the goal. TryUnlock passes the level through Unlock, or
 * announces a reward that is still due and leaves the rest to GetReward. These methods call each
 * other, so the order in which they change state and raise events matters. Counting is fed by an
 * observer object, which Init builds from the record's holder and which is destroyed on completion
 * or disposal.
 */
#include "progression/achievements/Achievement.h"

#include <algorithm>
#include <climits>

#include "core/data/JSONHelper.h"
#include "core/localisation/Language.h"
#include "core/runtime/Restored.h"
#include "engine/log/Log.h"
#include "items/inventory/PlayerItems.h"
#include "player/profile/Player.h"
#include "progression/achievements/AchievementManager.h"
#include "progression/achievements/AchievementObserver.h"

namespace Tolvar::SDK {

// Being constant-initialised, the events are ready before any dynamic initialisation runs.
constinit StaticEvent<Achievement&> Achievement::OnStepsChanged, Achievement::OnRewardReady,
    Achievement::OnRewardReceived, Achievement::OnUnlocked, Achievement::OnNextLevel, Achievement::OnCompleted;

Achievement::Achievement(int recordId) {
    // The record comes first, because SetLevelIndex reads the levels from it.
    SetID(recordId);
    SetLevelIndex(0);
}

Achievement::~Achievement() { Dispose(); }

void Achievement::SetID(int recordId) {
    id = recordId;
    data = AchievementDatabase::GetRecord(id);
}

void Achievement::SetLevelIndex(int index) {
    levelIndex = index >= 0 && index <= MaxLevelIndex() ? index : 0;
    if (IsUnlimited()) {
        level = data->GetUnlimitedLevel(levelIndex);
    } else {
        // Without a record the maximum is -1, so index 0 gets an empty level and AllLevels(),
        // which needs the record, isn't called.
        level = levelIndex <= MaxLevelIndex() ? AllLevels()[levelIndex] : AchievementLevel();
    }
}

int Achievement::MaxLevelIndex() const {
    if (IsUnlimited()) return INT_MAX;
    // The -1 also keeps an achievement without a record from counting as completed, since
    // levelIndex is never negative.
    return data ? static_cast<int>(AllLevels().size()) - 1 : -1;
}

AchievementState Achievement::State() const {
    // Tested first, because a completed achievement is normally still at its goal and would pass
    // as Unlocked.
    if (IsCompleted()) return AchievementState::Completed;
    if (IsUnlocked()) return AchievementState::Unlocked;
    return IsHidden() ? AchievementState::Hidden : AchievementState::Revealed;
}

// Texts ---------------------------------------------------------------------------------------------------------------

std::string Achievement::Title() const { return Language::Get(data->Title()); }

std::string Achievement::LevelTitle() const { return Language::Get(LevelKey()); }

std::string Achievement::LevelKey() const {
    return IsUnlimited() ? data->Title() : fmt::format("{}_{}", data->Title(), levelIndex);
}

std::string Achievement::WithGoal(std::string_view key) const {
    return Language::Get(key, {std::to_string(level.Goal)});
}

// Counting ------------------------------------------------------------------------------------------------------------

void Achievement::Set(int newSteps) {
    steps = newSteps;
    OnStepsChanged.Raise(*this);
    if (IsUnlocked()) TryUnlock();
}

void Achievement::Increment(int stepsToIncrement) {
    // The sum is formed in 64 bits and then clamped: 2147483640 + 10 gives 2147483647 instead of
    // overflowing.
    Set(static_cast<int>(std::clamp<int64_t>(int64_t{steps} + stepsToIncrement, INT_MIN, INT_MAX)));
}

bool Achievement::TryUnlock(Forced forced) {
    if (forced == Forced::No && !level.Reward.empty() && !IsRewarded()) {
        // The reward can't be taken below the goal. Reaching the goal announces it.
        if (IsUnlocked()) {
            OnRewardReady.Raise(*this);
        } else {
            // Set calls TryUnlock again, which now finds the goal reached and raises
            // OnRewardReady.
            Set(level.Goal);
        }
        return false;
    }
    // Must precede Unlock. Below the goal, Unlock goes through Set and TryUnlock, which would
    // otherwise stop at the unpaid reward.
    MarkRewarded();
    Unlock();
    return true;
}

void Achievement::Unlock() {
    if (!IsUnlocked()) return Set(level.Goal);
    OnUnlocked.Raise(*this);
    // The index stays at the last level, which IsCompleted() relies on.
    if (levelIndex >= MaxLevelIndex()) {
        DestroyObserver();
        return OnCompleted.Raise(*this);
    }
    const int passedGoal = level.Goal;
    SetLevelIndex(levelIndex + 1);
    // After a goal of 10, a level that starts at 0 sets the count back, while one that starts at
    // 10 keeps a count of 12.
    if (level.InitSteps < passedGoal) Set(level.InitSteps);
    OnNextLevel.Raise(*this);
}

void Achievement::GetReward(SceneObject* parent) {
    if (IsRewarded()) {
        if (IsUnlocked()) Unlock();
        return;
    }
    // The paid items may count for this very achievement, which then announces the same reward again.
    if (isPaying) return;
    {
        // The flag is restored at the end of the block, also on the early return, so a payment
        // that didn't fit can be tried again.
        const Restored paying(isPaying, true);
        if (!PlayerItems::Current()->AddItems(ItemLight::AsItems(level.Reward), parent)) return;
    }
    // Marked before the event, so that a handler that calls GetReward can't have it paid twice.
    MarkRewarded();
    OnRewardReceived.Raise(*this);
    Unlock();
}

// The observer --------------------------------------------------------------------------------------------------------

void Achievement::Init() {
    if (IsCompleted() || (Player::Active() != Player::Current() && !IsMultiplayer()) || !data->Holder()) return;
    // An observer that was ended by Deinit is kept and begins again here.
    if (!observer) {
        // Checked on the holder before building, so that no useless object is created.
        if (!data->Holder()->Root().Find<AchievementObserver>()) {
            return Log::Error("The holder of the achievement {} has no AchievementObserver", data->Name());
        }
        SceneObject& object = data->Holder()->Build(&AchievementManager::Current()->GetObject());
        object.SetActive(true);
        observer = object.Find<AchievementObserver>();
    }
    observer->Begin(this);
}

void Achievement::Deinit() {
    if (observer) observer->End();
}

void Achievement::Dispose() {
    DestroyObserver();
    data = nullptr;
}

void Achievement::DestroyObserver() {
    Deinit();
    // The member is cleared before the object is destroyed, so nothing called meanwhile can reach
    // the old observer through it.
    if (const Ref<AchievementObserver> ended = std::exchange(observer, nullptr)) ended->GetObject().Destroy();
}

// Saving --------------------------------------------------------------------------------------------------------------

Shared<JsonObject> Achievement::Serialize() const {
    auto saved = MakeShared<JsonObject>();
    saved->Set("id", id);
    saved->Set("stp", steps);
    saved->Set("lvl", levelIndex);
    saved->Set("rew", rewardIndex);
    return saved;
}

void Achievement::Deserialize(const Shared<JsonObject>& saved) {
    SetID(JSONHelper::Get(saved, "id", -1));
    // Assigned directly, since Set would raise events and could pass levels while loading.
    steps = JSONHelper::Get(saved, "stp", 0);
    SetLevelIndex(JSONHelper::Get(saved, "lvl", 0));
    // The record may have fewer levels than when it was saved: a saved 4 becomes 2 if three levels
    // are left.
    rewardIndex = std::min(JSONHelper::Get(saved, "rew", -1), MaxLevelIndex());
}

}  // namespace Tolvar::SDK
