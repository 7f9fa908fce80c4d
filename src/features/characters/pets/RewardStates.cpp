/*
 * Runs the two pet states that make the player wait for a reward: one prepares a present for a set
 * time, the other offers a list to pick from. CheckStatus is the hub of both. It runs on
 * activation, after loading and from the queued call, and decides from the ready time whether to
 * announce, wait or begin. Taking a reward pays first, then raises OnTaken, and only then
 * schedules the move to the next state. Deactivate clears the ready time and the taken flag, so
 * the next activation starts afresh.
 */
#include "characters/pets/RewardStates.h"

#include "characters/pets/EntityCompanion.h"
#include "core/data/JSONHelper.h"
#include "core/runtime/Delay.h"
#include "items/inventory/PlayerItems.h"
#include "items/payment/GamePricing.h"
#include "items/payment/Payment.h"
#include "items/tasks/TaskDatabase.h"
#include "items/tasks/Tasks.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

// TimedCompanionState -------------------------------------------------------------------------------------------------

void TimedCompanionState::Deactivate() {
    // A check left in the queue would run after the state has ended. In RewardState it would find
    // no ready time and start a new present.
    Delay::RemoveQueue(this);
    readyTime = {};
    isTaken = false;
}

void TimedCompanionState::QueueCheck() {
    Delay::CallInQueueAt(readyTime, Action(this, [this] { CheckStatus(); }), this);
}

bool TimedCompanionState::TryPay(const ItemList& items, ProcessMethod method) {
    // The flag is set before the items are added, so a second call made during AddItems is
    // refused. The result then replaces it: if the items don't fit, it returns to false and the
    // player can try again.
    if (std::exchange(isTaken, true)) return false;
    SceneObject* const view = Owner()->ViewGameObject().Get();
    isTaken = PlayerItems::Current()->AddItems(items, view, method, DisplayType::Hidden);
    return isTaken;
}

void TimedCompanionState::FinishSoon() {
    Delay::Call(Action(this, [this] {
        if (isTaken) Owner()->NextState();  // The flag is cleared if the state has ended meanwhile.
    }));
}

// RewardState ---------------------------------------------------------------------------------------------------------

constinit StaticEvent<RewardState&> RewardState::OnGenerationStart, RewardState::OnReady;
constinit StaticEvent<RewardState&, const ItemList&> RewardState::OnTaken;

void RewardState::Describe(TypeBuilder<RewardState>& type) {
    type.Name("Tolvar.SDK.Entities.Companion.RewardState")
        .Base<TimedCompanionState>()
        .Field("rewards", &RewardState::rewards)
        .Field("timeout", &RewardState::timeout);
}

// The level is read at each call, so a present can change if the player levels up during the wait.
ItemList RewardState::Rewards() const {
    const Expression::Arg level[] = {{"L", static_cast<double>(Owner()->Player()->Level())}};
    return ItemDynamic::AsItems(rewards, level);
}

Item RewardState::SpeedupPrice() const { return {Item::Gem(), GamePricing::SpeedUpPrice(readyTime.SecondsLeft())}; }

// Without a ready time there is no run, so the state isn't ready whatever IsOver() returns.
bool RewardState::IsReady() const { return IsGenerating() && readyTime.IsOver(); }

// With a timeout of 60, the first call finds no ready time and starts a run, and the queued call
// 60 seconds later raises OnReady. Further calls raise it again until the state ends, so listeners
// must bear repeats.
void RewardState::CheckStatus() {
    if (IsReady()) {
        OnReady.Raise(*this);
    } else if (IsGenerating()) {
        QueueCheck();
    } else {
        Generate();
    }
}

void RewardState::Generate() {
    // The ready time must be set before the event, because listeners read it to show the time
    // left.
    readyTime = Deadline::In(timeout);
    QueueCheck();
    OnGenerationStart.Raise(*this);
}

bool RewardState::TryTake() {
    // Evaluated once, so that the listeners get exactly what was paid.
    const ItemList items = Rewards();
    if (!TryPay(items)) return false;
    OnTaken.Raise(*this, items);
    FinishSoon();
    return true;
}

void RewardState::SpeedUp() {
    const auto finish = [this] {
        readyTime.Finish();
        OnReady.Raise(*this);
    };
    Payment::PaySpeedUp(readyTime, Action<>(this, finish), Owner()->EntityData().Settings().PaymentTag,
                        Owner()->ViewGameObject().Get());
}

Shared<JsonObject> RewardState::Serialize() const {
    const auto saved = MakeShared<JsonObject>();
    // Written as text, while DailyRewardState stores a number under the same key. A change of form
    // must include ReadReadyTime.
    saved->Set("rt", std::to_string(readyTime.End()));
    return saved;
}

Deadline RewardState::ReadReadyTime(const Shared<JsonObject>& saved) {
    return Deadline(JSONHelper::Get<int64_t>(saved, "rt"));
}

void RewardState::Deserialize(const Shared<JsonObject>& saved) {
    // Activate may already have queued a check for a run of its own. If the saved time is over,
    // CheckStatus queues nothing that would replace it.
    Delay::RemoveQueue(this);
    readyTime = ReadReadyTime(saved);
    CheckStatus();
}

// DailyRewardState ----------------------------------------------------------------------------------------------------

constinit StaticEvent<DailyRewardState&> DailyRewardState::OnGenerated, DailyRewardState::OnSelected,
    DailyRewardState::OnReady;
constinit StaticEvent<DailyRewardState&, const Item&> DailyRewardState::OnTaken;

void DailyRewardState::Describe(TypeBuilder<DailyRewardState>& type) {
    type.Name("Tolvar.SDK.Entities.Companion.DailyRewardState")
        .Base<TimedCompanionState>()
        .Field("generator", &DailyRewardState::generator);
}

bool DailyRewardState::IsReady() const { return IsSelected() && readyTime.IsOver(); }

// Generating can use up a premade task, so it waits until it is known that no list was saved.
void DailyRewardState::Activate() {
    if (!Owner()->IsRestoring()) CheckStatus();
}

void DailyRewardState::OnRestored() {
    if (!rewards) CheckStatus();
}

void DailyRewardState::Deactivate() {
    TimedCompanionState::Deactivate();
    rewards.reset();
    rewardIndex = -1;
}

// A list without a pick matches no branch: the state then waits for TrySelect.
void DailyRewardState::CheckStatus() {
    if (IsReady()) {
        OnReady.Raise(*this);
    } else if (IsSelected()) {
        QueueCheck();
    } else if (!rewards) {
        rewards = Generate();
        rewardIndex = -1;
        OnGenerated.Raise(*this);
    }
}

std::optional<ItemList> DailyRewardState::Generate() const {
    const Ref<TaskData> source = TaskDatabase::GetGenerator(generator);
    if (!source) return std::nullopt;
    const Shared<QuestInfo> premade = Tasks::Current()->GetPremade(source);
    if (premade) Tasks::Current()->QuestComplete(premade, Tasks::Notify::Silent);
    ItemList items = (premade ? premade : source->Generate())->RewardItems();
    // The clones keep the offered list separate from the items that the task holds.
    for (Shared<Item>& item : items) item = item->Clone();
    return items;
}

bool DailyRewardState::TrySelect(int position) {
    // With three rewards, positions 0 to 2 are valid. Picking the current one again returns false
    // and raises no event.
    if (IsReady() || !rewards || position < 0 || position >= std::ssize(*rewards) || position == rewardIndex) {
        return false;
    }
    rewardIndex = position;
    // Changing the pick doesn't prolong the wait. A pick three hours before the date change is
    // ready in three hours; another pick an hour later gets two hours, which is the same moment.
    readyTime = Deadline::In(Player::TimeTillDateChange());
    QueueCheck();
    OnSelected.Raise(*this);
    return true;
}

bool DailyRewardState::TryTake(int multiplier) {
    if (!IsSelected()) return false;
    // The product goes into a new item, so a failed payment leaves the offer as it was. A reward
    // of 5 with a multiplier of 2 pays 10, and a retry starts from 5 again.
    const auto paid = MakeShared<Item>(SelectedReward()->ID(), SelectedReward()->Count() * multiplier);
    // A video has been watched for more than one, so they are also paid into a full storage.
    if (!TryPay({paid}, multiplier > 1 ? ProcessMethod::NoCheck : ProcessMethod::Reject)) return false;
    OnTaken.Raise(*this, *paid);
    FinishSoon();
    return true;
}

Shared<JsonObject> DailyRewardState::Serialize() const {
    const auto saved = MakeShared<JsonObject>();
    saved->Set("rt", readyTime.End());
    saved->Set("ri", rewardIndex);
    if (rewards) saved->Set("r", JSONHelper::Serialize(*rewards));
    return saved;
}

void DailyRewardState::Deserialize(const Shared<JsonObject>& saved) {
    readyTime = Deadline(JSONHelper::Get<int64_t>(saved, "rt", 0));
    rewardIndex = JSONHelper::Get(saved, "ri", -1);
    // An empty list counts as none, so CheckStatus can generate one. A saved index outside the
    // list is harmless: IsSelected() rejects it and the player picks again.
    if (ItemList list = JSONHelper::Deserialize<Item>(saved, "r"); !list.empty()) rewards = std::move(list);
    CheckStatus();
}

}  // namespace Tolvar::SDK
