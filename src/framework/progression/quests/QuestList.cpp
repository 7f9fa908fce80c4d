/*
 * Chooses the quests of a group, starts them as instances of their templates and moves on when one
 * stops. Begin is the main loop: it takes queued quests first, then what GetNext finds, and marks
 * each complete, offers it or starts it. BeginQuest hooks HandleStop to the instance, and
 * HandleStop records the completion and has the manager begin its groups again, possibly while an
 * outer Begin is still running. Running and completed quests are noted twice, here for the group
 * and in Owner across groups, so code that changes one side has to mind the other.
 */
#include "progression/quests/QuestList.h"

#include <algorithm>

#include "core/extensions/FlagScope.h"
#include "core/runtime/Clocks.h"
#include "core/runtime/Restored.h"
#include "engine/chance/Random.h"
#include "engine/log/Log.h"
#include "engine/types/Copier.h"
#include "items/inventory/PlayerItems.h"
#include "player/conditions/QuestProgress.h"
#include "player/profile/Player.h"
#include "progression/quests/QuestLogic.h"
#include "progression/quests/QuestManager.h"

namespace Tolvar::SDK {

void QuestList::Describe(TypeBuilder<QuestList>& type) {
    type.Field("Name", &QuestList::Name)
        .Field("Key", &QuestList::Key)
        .Field("IgnoreCommonMaxCount", &QuestList::IgnoreCommonMaxCount)
        .Field("multiplayerQuests", &QuestList::multiplayerQuests)
        .Field("quests", &QuestList::quests)
        .Field("category", &QuestList::category)
        .Field("UseQuestPending", &QuestList::UseQuestPending)
        .Field("MaxActive", &QuestList::MaxActive)
        .Field("Timeout", &QuestList::Timeout);
}

void QuestList::RuntimeInit() {
    // The running quests must go while Owner is still set, because Stop does nothing without it.
    Stop();
    timer.Stop();
    OnBegin.Clear();
    OnEnd.Clear();
    Owner = nullptr;
    // Gives the described fields, the list of quests among them, the values of a fresh group.
    // State that Describe doesn't name is reset by hand around this line.
    Copier().CopyFields(*MakeShared<QuestList>(), *this);
    designerOrder = customOrder = std::nullopt;
    queued.clear();
    completeLocal.clear();
    savegames.clear();
    lastJson = nullptr;
}

// The order -----------------------------------------------------------------------------------------------------------

const std::vector<Ref<QuestData>>& QuestList::DesignerOrder() const {
    if (designerOrder) return *designerOrder;
    designerOrder = quests;
    if (category.IsDefined() && QuestDatabase::Instance()) {
        std::vector<Ref<QuestData>> more = QuestDatabase::Instance()->GetByCategory(category.Hash());
        // Quests of equal level keep the database's order: levels 3, 1, 3 become 1, 3, 3 with the
        // two 3s as they were. The quests listed by hand stay in front, unsorted.
        std::ranges::stable_sort(more, {}, [](const Ref<QuestData>& quest) { return quest->Level; });
        designerOrder->insert(designerOrder->end(), more.begin(), more.end());
    }
    return *designerOrder;
}

bool QuestList::Contains(const Ref<QuestData>& quest) const { return quest && std::ranges::count(Quests(), quest) > 0; }

void QuestList::Shuffle() {
    // Starts from a copy of the designer's order, not from an earlier shuffle, so Deshuffle can go
    // back to the untouched one.
    customOrder = DesignerOrder();
    Random::Shared().Shuffle(*customOrder);
}

// State ---------------------------------------------------------------------------------------------------------------

Ref<QuestActionsOrder> QuestList::GetActive(const Ref<QuestData>& quest) const {
    for (const Ref<QuestActionsOrder>& order : active) {
        if (order && order->OwnerQuest == quest) return order;
    }
    return nullptr;
}

bool QuestList::IsComplete(const Ref<QuestData>& quest) const { return std::ranges::count(completeLocal, quest) > 0; }

bool QuestList::IsPending(const Ref<QuestData>& quest) const {
    return Owner && std::ranges::count(Owner->questsQueued, quest) > 0;
}

// The first match wins, so a quest that is marked complete while it still runs is reported as
// Complete.
QuestList::QuestStatus QuestList::GetQuestStatus(const Ref<QuestData>& quest) const {
    if (!quest) return QuestStatus::Inactive;
    if (IsComplete(quest)) return QuestStatus::Complete;
    if (IsActive(quest)) return QuestStatus::Active;
    return IsPending(quest) ? QuestStatus::Pending : QuestStatus::Inactive;
}

// Counts the running quests of all groups, leaving out exempt ones. Owner must be set.
int QuestList::CountRunningInCommon() const {
    const auto counts = [this](const Ref<QuestActionsOrder>& order) {
        return order && !Owner->IsIgnoredInCommonCount(order->OwnerQuest);
    };
    return static_cast<int>(std::ranges::count_if(Owner->activeQuests, counts));
}

int QuestList::GetActiveQuestsCount() const {
    const auto counts = [this](const Ref<QuestData>& quest) { return !Owner->IsIgnoredInCommonCount(quest); };
    return CountRunningInCommon() + static_cast<int>(std::ranges::count_if(Owner->questsQueued, counts));
}

// Choosing ------------------------------------------------------------------------------------------------------------

bool QuestList::CheckConditions(const QuestData& quest) const {
    // A null requirement counts as met. The group's own completions are tried first, which also
    // works without an Owner.
    const auto isMet = [this](const Ref<QuestData>& required) {
        const auto hasIt = [&](const Shared<QuestList>& group) { return group && group->IsComplete(required); };
        return !required || IsComplete(required) || (Owner && std::ranges::any_of(Owner->AllQuests, hasIt));
    };
    return Player::Current()->Level() >= quest.Level && std::ranges::all_of(quest.RequiredQuests, isMet);
}

Ref<QuestData> QuestList::GetNext() const {
    for (const Ref<QuestData>& quest : Quests()) {
        if (!quest || GetQuestStatus(quest) != QuestStatus::Inactive) continue;
        // Queued quests are passed over, because Begin takes them by itself and HandleStop would
        // otherwise queue them twice.
        if (std::ranges::count(queued, quest) == 0 && CheckConditions(*quest)) return quest;
    }
    return nullptr;
}

bool QuestList::CanBegin() const {
    // The two flags must differ: a group with multiplayerQuests off needs the player at home, and
    // one with it on needs the player away.
    return Player::IsAtHome() != multiplayerQuests && !timer.IsRunning() && Owner && Owner->IsOfCurrentPlayer() &&
           !IsCutsceneActive();
}

bool QuestList::IsFull() const {
    const auto offered =
        std::ranges::count_if(Owner->questsQueued, [this](const auto& each) { return Contains(each); });
    // Offers take up places too: with a MaxActive of 3, two running quests and one offered quest
    // fill the group.
    return std::ssize(active) + offered >= MaxActive ||
           (!IgnoreCommonMaxCount && GetActiveQuestsCount() >= Owner->MaxQuestsActive);
}

// A quest that was only chosen to start next has a record without progress.
bool QuestList::WasRunning(const Ref<QuestData>& quest) const {
    const Shared<JsonObject> saved = GetSavegame(quest);
    return saved && saved->Find("s") != nullptr;
}

bool QuestList::ShouldAbandon(const Ref<QuestData>& quest) const {
    if (WasRunning(quest)) return false;  // It has its own objectives, which check themselves when they begin.
    // Stages also makes this quest the owner of the template, which matters when several quests
    // share it.
    for (const Ref<QuestActions>& act : quest->Stages()) {
        for (const Ref<QuestLogic>& logic : act->logic) {
            logic->InitObjectives(true);
            if (logic->ShouldAbandon()) return true;
        }
    }
    return false;
}

void QuestList::Restore() {
    // Loops over a copy, because the body erases from `queued`, and a quest that stops while it
    // starts may add to it.
    for (const Ref<QuestData>& quest : std::deque(queued)) {
        if (!CanBegin()) return;
        // Quests without progress stay queued for Begin, which holds them to the limits.
        if (!WasRunning(quest)) continue;
        std::erase(queued, quest);
        if (!IsComplete(quest) && !IsActive(quest)) BeginQuest(quest, Timeouts::Ignore);
    }
}

// A quest may complete while it starts, which calls this again, so every pass reads the lists again.
void QuestList::Begin(Timeouts timeouts) {
    if (!CanBegin()) return;
    for (Ref<QuestData> previous; !IsFull();) {
        const bool wasQueued = !queued.empty();
        if (!wasQueued && active.empty() && completeLocal.empty()) OnBegin.Raise();
        const Ref<QuestData> quest = wasQueued ? queued.front() : GetNext();
        if (wasQueued) queued.pop_front();
        // Getting the same quest twice in a row means that the last pass changed nothing, for
        // example because the quest has no acts and BeginQuest returned at once. Leaving here
        // prevents an endless loop.
        if (!quest || std::exchange(previous, quest) == quest) return;
        if (IsComplete(quest) || IsActive(quest)) continue;

        // GetNext has already made sure that the player's level is high enough, so a difference
        // means the player is past it: a quest bound to level 5 is written off for a player on
        // level 7. Queued quests were chosen earlier and are let through.
        if (quest->LevelBinding && !wasQueued && quest->Level != Player::Current()->Level()) {
            MarkCompleteInternal(quest);
        } else if (ShouldAbandon(quest)) {
            MarkCompleteInternal(quest);
            if (completeLocal.size() < DesignerOrder().size()) continue;
            // A listener to OnEnd may call Begin again. The flag is set while the event is raised
            // and keeps this branch from raising it inside itself.
            if (checkInfiniteLoop) return;
            const FlagScope raising(checkInfiniteLoop);
            return OnEnd.Raise();
        } else if ((UseQuestPending || quest->UsePending) && !GotSavegame(quest)) {
            // A quest with a saved record doesn't come here, so one that was already chosen isn't
            // offered again.
            if (!IsPending(quest)) Owner->PendingEnqueue(quest);
        } else {
            BeginQuest(quest, timeouts);
            // CanBegin was asked on entry only, and the start may have set off the cool-down or a
            // cutscene since.
            if ((timer.IsRunning() && timeouts == Timeouts::Apply) || IsCutsceneActive()) return;
        }
    }
}

// Running -------------------------------------------------------------------------------------------------------------

bool QuestList::BeginPending(const Ref<QuestData>& quest) {
    if (!Owner || !Contains(quest) || IsActive(quest) || IsComplete(quest)) return false;
    // Both limits look at running quests alone, unlike IsFull. With a MaxActive of 1, the offer
    // itself makes the group full, and it could never be started if offers counted here.
    if (std::ssize(active) >= MaxActive) return false;
    if (!IgnoreCommonMaxCount && CountRunningInCommon() >= Owner->MaxQuestsActive) return false;
    BeginQuest(quest, Timeouts::Apply);
    return true;
}

void QuestList::BeginQuest(const Ref<QuestData>& quest, Timeouts timeouts) {
    if (!Owner || !Owner->IsOfCurrentPlayer() || !quest || quest->Stages().empty()) return;
    Ref<QuestActionsOrder> order;
    // Order sets this quest as the template's owner right before the instance is made. GetActive
    // and HandleStop later read the owner from the instance.
    Guard(quest.Get(), [&] { order = &quest->Order()->Instantiate(&Owner->GetObject()); });
    if (!order) {
        Log::Error("An error occured while starting quest {} (act{}).", quest->Name(), quest->ID());
        // A failed start sets off the cool-down whatever `timeouts` says, which holds back another
        // try while it runs.
        return StartTimer();
    }
    const Shared<JsonObject> saved = GetSavegame(quest);
    // The record is used up here. `saved` still holds it and tells a resumed quest from a new one
    // below.
    savegames.erase(quest->ID());
    Guard(order.Get(), [&] { order->Deserialize(saved); });

    QuestActionsOrder& running = *order;
    running.OnStartEvent.Add(this,
                             [&running](Ref<QuestActions> act) { QuestManager::OnQuestStage.Raise(running, act); });
    running.OnStopEvent.Add(this, [this, &running] { HandleStop(running); });
    // The handlers and both lists must be ready before Begin, because a quest may stop while it
    // starts, and HandleStop then has to be called and find it.
    Owner->activeQuests.push_back(order);
    active.push_back(order);
    running.Begin();
    QuestManager::OnQuestBegin.Raise(running, !saved);
    QuestProgress::OnQuestBegin.Raise(quest->ID(), !saved);
    if (!saved && timeouts == Timeouts::Apply) StartTimer();
}

void QuestList::HandleStop(QuestActionsOrder& order) {
    const Ref<QuestData> quest = order.OwnerQuest;
    // The quest is recorded as complete first, because a listener to the items may save the game.
    Forget(&order);
    MarkCompleteInternal(quest);
    if (!order.IsComplete) {
        PlayerItems::Current()->AddItems(quest->RewardItems(), nullptr, ProcessMethod::NoCheck);
    }
    Owner->QuestComplete(order);
    order.GetObject().Destroy();

    // Searched after the stopped quest was recorded, so quests that require it can be found now.
    const Ref<QuestData> next = GetNext();
    if (!next && active.empty()) OnEnd.Raise();
    // A bound quest whose level has passed is not queued, because Begin lets queued quests
    // through. Begin finds it by GetNext instead and marks it complete.
    if (next && (!next->LevelBinding || next->Level == Player::Current()->Level())) queued.push_back(next);
    // All groups get a turn, since a place under the common limit is free and a requirement
    // elsewhere may now be met.
    Owner->BeginAll(Timeouts::Apply);
}

// The argument must not refer to an element of these lists, as erasing would change it midway.
// Stop makes a copy first for that reason.
void QuestList::Forget(const Ref<QuestActionsOrder>& order) {
    std::erase(active, order);
    if (!Owner) return;
    std::erase(Owner->activeQuests, order);
    std::erase(Owner->pendingReward, order);
}

void QuestList::Stop() {
    if (!Owner) return;
    const Restored stopping(Owner->isStopping, true);
    // Each order leaves the lists before it is destroyed, so the loop comes to an end even if
    // destroying one fails.
    while (!active.empty()) {
        const Ref<QuestActionsOrder> order = active.back();
        Forget(order);
        if (order) Guard(order.Get(), [&] { order->Destroy(); });
    }
}

bool QuestList::Stop(const Ref<QuestData>& quest) {
    const Ref<QuestActionsOrder> order = GetActive(quest);
    if (order) order->Stop();
    return static_cast<bool>(order);
}

void QuestList::MarkComplete(const Ref<QuestData>& quest) {
    if (Contains(quest)) MarkCompleteInternal(quest);
}

void QuestList::MarkCompleteInternal(const Ref<QuestData>& quest) {
    if (Owner) Owner->completeQuests.insert(quest);
    // Kept free of duplicates, because Begin compares the size of this list with the number of
    // listed quests.
    if (!IsComplete(quest)) completeLocal.push_back(quest);
}

void QuestList::EraseProgress() {
    for (const Ref<QuestData>& quest : std::exchange(completeLocal, {})) {
        if (Owner) Owner->completeQuests.erase(quest);
    }
}

void QuestList::StartTimer() {
    // The routine runs on the manager, so Owner must be set. It holds a share of the group, which
    // keeps the group alive during the wait. A Timeout of 0 means no cool-down.
    if (Timeout > 0 && !timer.IsRunning()) timer = Owner->Start(Timer(Shared<QuestList>(this)));
}

Routine<> QuestList::Timer(Shared<QuestList> group) {
    co_await Until([end = Deadline::In(group->Timeout)] { return end.IsOver(); });
    // Cleared before Begin, because this routine is still running here and CanBegin would refuse.
    group->timer = {};
    group->Begin();
}

}  // namespace Tolvar::SDK
