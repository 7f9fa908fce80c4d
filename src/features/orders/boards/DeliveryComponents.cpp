/*
 * Two components that live off an order board's events. The first ties groups of sub-tasks to the
 * board's current requests and does so afresh after each generation pass, since the request
 * objects may have been replaced. The second prepares one reward task per step when requests are
 * generated, pays the steps reached when the vehicle is sent, and then clears the slots. Both save
 * their tasks under numbered keys, but the first loads them in a delayed `Restore`.
 */
#include "orders/boards/DeliveryComponents.h"

#include <algorithm>
#include <ranges>

#include "core/data/JSONHelper.h"
#include "core/extensions/ExList.h"
#include "core/runtime/Delay.h"
#include "engine/log/Log.h"
#include "itemgui/lootboxes/LootboxController.h"
#include "items/tasks/Tasks.h"
#include "orders/boards/DeliveryController.h"
#include "orders/boards/DeliveryRequests.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

namespace {

/// Returns the first of the `unbound` requests that belongs to the group's target, and replaces it by null. Returns
/// null if there is none.
Shared<QuestInfo> TakeRequestFor(const TaskGroup& group, const IHaveDeliveryTarget& board,
                                 std::vector<Shared<QuestInfo>>& unbound) {
    // The null left by a taken request stays in the list, so `TargetOf` is also asked about null
    // candidates. Two groups with the same key get two different requests.
    const auto request = std::ranges::find_if(unbound, [&](const Shared<QuestInfo>& candidate) {
        const DeliveryTarget* const target = board.TargetOf(candidate);
        return target != nullptr && target->Name.Tag() == group.Key();
    });
    return request != unbound.end() ? std::exchange(*request, nullptr) : nullptr;
}

std::string SubTaskKey(size_t group, size_t task) { return fmt::format("t{}_{}", group, task); }

std::string RowStepKey(size_t step) { return fmt::format("g{}", step); }

}  // namespace

// CCDeliveryTaskGroup -------------------------------------------------------------------------------------------------

void CCDeliveryTaskGroup::Describe(TypeBuilder<CCDeliveryTaskGroup>& type) {
    type.Name("CCDeliveryTaskGroup").Base<CustomComponent>().Field("groups", &CCDeliveryTaskGroup::groups);
}

void CCDeliveryTaskGroup::Init(EntityBase& entity) {
    // A second call for the same owner would subscribe `BindGroups` twice.
    if (IsInitialized() && Owner() == &entity) return;
    CustomComponent::Init(entity);
    if (auto* user = dynamic_cast<ITaskUserEx*>(&entity)) {
        BindGroups();
        subscriptions.Add<&CCDeliveryTaskGroup::BindGroups>(user->OnGenerateTasks, this);
    }
}

void CCDeliveryTaskGroup::DeInit() {
    CustomComponent::DeInit();
    subscriptions.Clear();
    UnbindGroups();
}

void CCDeliveryTaskGroup::OnRemove() {
    CustomComponent::OnRemove();
    subscriptions.Clear();
    UnbindGroups();
}

void CCDeliveryTaskGroup::UnbindGroups() {
    for (const Shared<TaskGroup>& group : groups) group->DeInit();
}

// Groups may still be bound when this runs, so all are unbound first. A group whose key matches no
// remaining request stays unbound until a later pass.
void CCDeliveryTaskGroup::BindGroups() {
    UnbindGroups();
    auto* const board = dynamic_cast<IHaveDeliveryTarget*>(Owner().Get());
    if (board == nullptr) return;
    std::vector<Shared<QuestInfo>> unbound = board->GetTasks();
    for (const Shared<TaskGroup>& group : groups) {
        if (Shared<QuestInfo> request = TakeRequestFor(*group, *board, unbound)) group->Init(board, std::move(request));
    }
}

Shared<JsonObject> CCDeliveryTaskGroup::Serialize() const {
    // A save made before `Restore` has run must write the loaded record back, since the groups
    // don't hold its sub-tasks yet.
    if (unrestored) return unrestored;
    const auto saved = MakeShared<JsonObject>();
    for (size_t group = 0; group < groups.size(); ++group) {
        const std::vector<Shared<QuestInfo>> tasks = groups[group]->GetTasks();
        for (size_t task = 0; task < tasks.size(); ++task) {
            saved->Set(SubTaskKey(group, task), DeliveryRequests::Save(*tasks[task]));
        }
    }
    return saved;
}

void CCDeliveryTaskGroup::Deserialize(const Shared<JsonObject>& saved) {
    unrestored = saved;
    Delay::Call(Action(this, [this] { Restore(); }));
}

// The record is taken out of `unrestored` before the checks, so `Serialize` writes the live
// sub-tasks from here on, even if nothing could be restored.
void CCDeliveryTaskGroup::Restore() {
    const Shared<JsonObject> saved = std::exchange(unrestored, nullptr);
    auto* const board = dynamic_cast<IHaveDeliveryTarget*>(Owner().Get());
    if (!saved || !IsInitialized() || board == nullptr) return;

    UnbindGroups();
    std::vector<Shared<QuestInfo>> unbound = board->GetTasks();
    for (size_t index = 0; index < groups.size(); ++index) {
        TaskGroup& group = *groups[index];
        std::vector<Shared<QuestInfo>> tasks;
        // The number of tasks loaded so far is the next number to look up. With `t1_0` and `t1_1`
        // saved, group 1 stops at the missing `t1_2`, so the numbers must have no gaps.
        while (const auto record = JSONHelper::GetRecord(saved, SubTaskKey(index, tasks.size()))) {
            tasks.push_back(DeliveryRequests::Load(record));
            DeliveryRequests::Register(tasks.back(), *Tasks::Get(Owner()->Player()));
        }
        group.SetTasks(std::move(tasks));  // Without any, the group generates its own.
        group.Init(board, TakeRequestFor(group, *board, unbound));
    }
}

// CCDeliveryTaskRow ---------------------------------------------------------------------------------------------------

void CCDeliveryTaskRow::Reward::Describe(TypeBuilder<Reward>& type) {
    type.Field("StepNumber", &Reward::StepNumber).Field("AdditionalArgs", &Reward::AdditionalArgs);
}

void CCDeliveryTaskRow::Describe(TypeBuilder<CCDeliveryTaskRow>& type) {
    type.Name("CCDeliveryTaskRow")
        .Base<CustomComponent>()
        .Field("rewardsSetting", &CCDeliveryTaskRow::rewardsSetting)
        .Field("taskData", &CCDeliveryTaskRow::taskData)
        .Field("rewardLootbox", &CCDeliveryTaskRow::rewardLootbox);
}

void CCDeliveryTaskRow::Init(EntityBase& entity) {
    CustomComponent::Init(entity);
    board = dynamic_cast<EntityDelivery*>(&entity);
    if (!board) {
        return Log::Warning("CCAdditionalDeliveryReward attached not to EntityDelivery, Entity: {} {}", entity.Name(),
                            entity.EntityData().ID());
    }
    subscriptions.Add<&CCDeliveryTaskRow::GenerateRewards>(DeliveryController::OnGenerate, this);
    subscriptions.Add<&CCDeliveryTaskRow::FinishSend>(DeliveryController::OnAllRequestComplete, this);
}

void CCDeliveryTaskRow::DeInit() {
    CustomComponent::DeInit();
    subscriptions.Clear();
}

// Compares the entity data and the player, not the address, so another board of the kind passes
// too.
bool CCDeliveryTaskRow::IsSameKind(const EntityDelivery& other) const {
    return other.EntityData().ID() == board->EntityData().ID() && other.Player() == board->Player();
}

// The list gets one entry per step in the same order, because `PayRow` and the saved keys find a
// step's task by its index.
void CCDeliveryTaskRow::GenerateRewards(EntityDelivery& generated) {
    if (!IsSameKind(generated)) return;
    generatedRewards.clear();
    for (const Reward& step : rewardsSetting) {
        TaskData::ArgumentList arguments;
        for (const auto& [name, value] : step.AdditionalArgs) arguments.emplace_back(name, value);
        generatedRewards.push_back(Tasks::Get(board->Player())->AddQuest(taskData, arguments));
    }
}

void CCDeliveryTaskRow::FinishSend(EntityDelivery& sender) {
    if (!IsSameKind(sender)) return;
    // The count must be taken before the slots are emptied. With the slots null, no request is
    // left to complete when the vehicle parks, so the requests' own rewards aren't paid on top.
    PayRow(board->CountRequests(QuestState::Pending));
    std::ranges::fill(board->Requests, nullptr);
}

// The steps ascend, so missing the first one means that none is reached and no box opens. With
// steps at 3, 6 and 9 and 7 requests handed over, the loop skips 9 and pays both 6 and 3.
void CCDeliveryTaskRow::PayRow(int handedOver) const {
    if (rewardsSetting.empty() || handedOver < rewardsSetting.front().StepNumber) return;
    ItemList items;
    for (int step = static_cast<int>(rewardsSetting.size()) - 1; step >= 0; --step) {
        const Shared<QuestInfo> task = ExList::Get(generatedRewards, step);
        if (!task || rewardsSetting[step].StepNumber > handedOver) continue;
        Tasks::Get(board->Player())->QuestComplete(task);
        AddItemsToListWithoutDuplicates(task->RewardItems(), items);
    }
    // The board may send by itself when its time is over, so the box waits for the player's other windows.
    LootboxBuilder(rewardLootbox).SetPresetReward(std::move(items)).SetOpenInQueue(true).TryOpen();
}

void CCDeliveryTaskRow::ForceGenerate() {
    if (!board || !board->IsWaitTakeReward() || board->IsTimerInProgress()) return;
    // `GenerateRequests` refuses to run while a reward waits, so the delivered requests are marked
    // spent first.
    for (const Shared<QuestInfo>& request : board->GetTasks() | std::views::reverse) {
        if (request) request->SetState(QuestState::None);
    }
    DeliveryController::GenerateRequests(*board, true);
    // Set last, because the generation may clear `arriveTime`. `AllRequestComplete` tests for a
    // negative end, which makes the next send instant on a board with `FirstInstantSend`.
    board->arriveTime = Deadline(-1);
}

Shared<JsonObject> CCDeliveryTaskRow::Serialize() const {
    const auto saved = MakeShared<JsonObject>();
    for (size_t step = 0; step < generatedRewards.size(); ++step) {
        // A step without a task leaves a gap, such as `g0` and `g2`. Loading goes by the step's
        // number, so later tasks keep their place.
        if (generatedRewards[step]) saved->Set(RowStepKey(step), DeliveryRequests::Save(*generatedRewards[step]));
    }
    return saved;
}

void CCDeliveryTaskRow::Deserialize(const Shared<JsonObject>& saved) {
    generatedRewards.clear();
    for (size_t step = 0; step < rewardsSetting.size(); ++step) {
        generatedRewards.push_back(DeliveryRequests::Load(JSONHelper::GetRecord(saved, RowStepKey(step))));
    }
}

}  // namespace Tolvar::SDK
