/*
 * Drives the quest groups of a player: it starts, stops and restores them, queues offers, and pays
 * rewards. Player and tutorial events lead to BeginAll or SetQuestsEnabled, which restore every
 * group before beginning any. An offer passes from PendingEnqueue to QuestPendingBegin, and a
 * reward from PutReward to GetReward. The lists of active, complete, offered and unpaid quests are
 * shared by all groups and are emptied together in ResetQuests. Loops that call into groups run
 * over copies of the group list, so a listener that rebuilds it can't invalidate them.
 */
#include "progression/quests/QuestManager.h"

#include <algorithm>

#include "core/config/SceneData.h"
#include "engine/log/Log.h"
#include "items/inventory/PlayerItems.h"
#include "player/profile/Player.h"
#include "progression/quests/QuestLogic.h"

namespace Tolvar::SDK {

// With constinit the events exist before any dynamic initialisation runs, so a static object of
// another source file can subscribe at any time.
constinit StaticEvent<QuestData&> QuestManager::OnQuestPending, QuestManager::OnQuestWaitForClaim;
constinit StaticEvent<QuestActionsOrder&, bool> QuestManager::OnQuestBegin;
constinit StaticEvent<QuestActionsOrder&, Ref<QuestActions>> QuestManager::OnQuestStage;
constinit StaticEvent<Ref<QuestActions>, QuestLogic&> QuestManager::OnQuestUpdateProgress;
constinit StaticEvent<const QuestManager::ProgressReady&> QuestManager::OnQuestProgressReady;
constinit StaticEvent<QuestActionsOrder&> QuestManager::OnQuestComplete;
constinit StaticEvent<QuestData&, const ItemList&> QuestManager::OnQuestClaimed;

void QuestManager::Describe(TypeBuilder<QuestManager>& type) {
    type.Base<PlayerStored<QuestManager>>()
        .Field("isEnabled", &QuestManager::isEnabled)
        .Field("MaxQuestsActive", &QuestManager::MaxQuestsActive)
        .Field("QuestGroups", &QuestManager::QuestGroups)
        .Operation("QuestBegin", &QuestManager::BeginNamed)
        .Operation("MarkComplete", &QuestManager::CompleteNamed);
}

void QuestManager::SubscribeEvents() {
    QuestLogic::OnGlobalProgressUpdate.Add<&QuestManager::RelayProgress>();
    QuestLogic::OnGlobalProgressReady.Add<&QuestManager::RelayProgressReady>();
    QuestProgress::OnStateRequested.Add<&QuestManager::GetState>();
}

void QuestManager::RelayProgress(QuestLogic& logic) { OnQuestUpdateProgress.Raise(logic.OwnerActions(), logic); }

void QuestManager::RelayProgressReady(QuestLogic& logic, bool isReady) {
    OnQuestProgressReady.Raise({logic.OwnerActions(), logic, isReady});
}

QuestProgress::State QuestManager::GetState(const Player& player, int questId) {
    const Ref<QuestManager> manager = Cast<QuestManager>(player.GetComponent(Type::Of<QuestManager>()));
    const Ref<QuestData> quest = QuestDatabase::GetQuest(questId);
    // An id without a quest and a player without this component both give Unknown. Completion is
    // tested before play, so a completed quest that runs again still counts as Complete.
    if (!manager || !quest) return QuestProgress::State::Unknown;
    if (manager->IsComplete(quest)) return QuestProgress::State::Complete;
    return manager->IsPlaying(quest) ? QuestProgress::State::Playing : QuestProgress::State::NotStarted;
}

// Life cycle ----------------------------------------------------------------------------------------------------------

bool QuestManager::IsOfCurrentPlayer() const { return GetPlayer() && GetPlayer()->IsCurrent(); }

QuestManager::Groups QuestManager::SceneQuestGroups() {
    const auto scene = SceneData::Get<Shared<SceneQuests>>(SceneDataKey);
    return scene ? scene->groups : Groups();
}

void QuestManager::CacheAllQuests() {
    AllQuests = QuestGroups;
    for (const Shared<QuestList>& group : SceneQuestGroups()) AllQuests.push_back(group);
}

void QuestManager::OnActivated() {
    ResetQuests();
    // Clearing first keeps a second activation from registering every handler twice.
    subscriptions.Clear();
    subscriptions.Add(Player::OnAfterLoaded, this, [this] { SetQuestsEnabled(isEnabled); });
    subscriptions.Add<&QuestManager::OnStartNoTimeout>(Player::OnLevelUpAnimation, this);
    subscriptions.Add<&QuestManager::OnTutorEnd>(TutorialBase::OnGlobalStopEvent, this);
}

void QuestManager::OnDeactivated() {
    // The subscriptions end before the groups stop, so events raised by the stopping acts no
    // longer reach OnTutorEnd and can't begin other quests.
    subscriptions.Clear();
    ResetQuests();
}

void QuestManager::Unload() {
    // This is cleared before the groups stop. The subscriptions are still in place here, and
    // BeginAll returns early without this flag.
    isLoaded = false;
    ResetQuests();
}

void QuestManager::ResetQuests() {
    // The groups stop before the lists are cleared, so anything that stopping adds to a list is
    // dropped too.
    for (const Shared<QuestList>& group : Groups(AllQuests)) {
        if (!group) continue;
        group->Stop();
        group->timer.Stop();
    }
    pendingReward.clear();
    questsQueued.clear();
    activeQuests.clear();
    completeQuests.clear();
}

// An exception would mark the profile's load as failed, and the game would never be saved again.
void QuestManager::SetQuestsEnabled(bool isOn) {
    isEnabled = isOn;
    if (isOn) RestoreAll();
    const Groups groups = AllQuests;
    for (size_t i = groups.size(); i-- > 0;) {
        if (groups[i]) {
            // Each group has its own guard, so one that throws doesn't keep the remaining groups
            // from beginning or stopping.
            Guard(this, [&] { isOn ? groups[i]->Begin() : groups[i]->Stop(); });
        } else {
            Log::Error("One fo AllQuest Link is Null at {} quest", i);
        }
    }
}

// A group that begins something new first would fill the common limit, and the others could restore nothing.
void QuestManager::RestoreAll() {
    for (const Shared<QuestList>& group : Groups(AllQuests)) {
        if (group) Guard(this, [&] { group->Restore(); });
    }
}

// Until the profile has loaded, the groups hold the state of another profile, or their objectives can't see the town.
void QuestManager::BeginAll(QuestList::Timeouts timeouts) {
    if (isStopping || !isLoaded || GetPlayer()->LoadingPhase() < Player::LoadPhase::AfterLoad) return;
    RestoreAll();
    for (const Shared<QuestList>& group : Groups(AllQuests)) {
        if (group) group->Begin(timeouts);
    }
}

void QuestManager::OnStartNoTimeout() {
    if (isEnabled) BeginAll(QuestList::Timeouts::Ignore);
}

void QuestManager::OnTutorEnd() { BeginAll(QuestList::Timeouts::Apply); }

bool QuestManager::LaunchPadTest() {
    // The list is rebuilt first, so the groups of the current scene are checked along with the
    // global ones. The result is true if a group link is null.
    CacheAllQuests();
    bool hasFailed = false;
    int count = 0;
    for (size_t i = AllQuests.size(); i-- > 0;) {
        if (!AllQuests[i]) {
            Log::Error("Quests. 2. One of AllQuest Link is Null at {} quest", i);
            hasFailed = true;
            continue;
        }
        const std::vector<Ref<QuestData>>& quests = AllQuests[i]->Quests();
        for (size_t position = quests.size(); position-- > 0;) {
            if (quests[position]) {
                ++count;
            } else {
                Log::Error("{}. 4. One of quest in list {} is Null at {}", NameFull, i, position);
            }
        }
    }
    if (!hasFailed) Log::Info("{} is Ok. Total: {} quests in {} groups", NameFull, count, AllQuests.size());
    return hasFailed;
}

// Queries and commands ------------------------------------------------------------------------------------------------

Ref<QuestActionsOrder> QuestManager::GetActive(const Ref<QuestData>& quest) const {
    for (const Shared<QuestList>& group : AllQuests) {
        if (const Ref<QuestActionsOrder> order = group ? group->GetActive(quest) : nullptr) return order;
    }
    return nullptr;
}

bool QuestManager::HasReached(const Ref<QuestData>& quest, int actIndex) const {
    const Ref<QuestActionsOrder> order = GetActive(quest);
    return IsComplete(quest) || (order && order->HasReached(actIndex));
}

bool QuestManager::IsIgnoredInCommonCount(const Ref<QuestData>& quest) const {
    // One group that ignores the limit is enough, even if another group that counts also lists the
    // quest.
    return std::ranges::any_of(AllQuests, [&](const Shared<QuestList>& group) {
        return group && group->IgnoreCommonMaxCount && group->Contains(quest);
    });
}

bool QuestManager::QuestBegin(const Ref<QuestData>& quest) {
    if (!quest) return false;
    auto group = std::ranges::find_if(AllQuests, [&](const auto& each) { return each && each->Contains(quest); });
    // A quest that no group lists runs in the first group, so code and designers can start it
    // without listing it anywhere.
    if (group == AllQuests.end()) group = AllQuests.begin();
    if (group == AllQuests.end() || !*group) {
        Log::Error("Couldn't find QuestList for {}", quest->ToString());
        return false;
    }
    // Only a running quest is refused. One that was completed before passes this check.
    if ((*group)->IsActive(quest)) return false;
    (*group)->BeginQuest(quest, QuestList::Timeouts::Ignore);
    return true;
}

void QuestManager::MarkComplete(const Ref<QuestData>& quest) {
    if (!quest) return;
    // Every group is told, not just the first that lists the quest, because several groups may
    // contain it.
    for (const Shared<QuestList>& group : Groups(AllQuests)) {
        if (!group) continue;
        group->MarkComplete(quest);
        group->Stop(quest);
    }
}

void QuestManager::QuestComplete(QuestActionsOrder& order) {
    OnQuestComplete.Raise(order);
    QuestProgress::OnQuestComplete.Raise(order.OwnerQuest->ID());
}

// Offers --------------------------------------------------------------------------------------------------------------

void QuestManager::PendingEnqueue(const Ref<QuestData>& quest) {
    questsQueued.push_back(quest);
    // Only an offer that reaches an empty queue is announced here. A second or third one waits
    // silently until QuestPendingBegin moves it to the head.
    if (questsQueued.size() == 1) OnQuestPending.Raise(*quest);
}

bool QuestManager::QuestPendingBegin() {
    const Ref<QuestData> quest = QuestPending();
    if (!quest) {
        Log::Error("Trying to begin NULL quest!");
        return false;
    }
    // The offer leaves the queue before any group is asked, so listeners that run during the start
    // already see the next offer as the current one. It isn't put back if no group starts the
    // quest.
    questsQueued.erase(questsQueued.begin());
    const bool isStarted =
        std::ranges::any_of(Groups(AllQuests), [&](const auto& group) { return group && group->BeginPending(quest); });
    if (QuestPending()) OnQuestPending.Raise(*QuestPending());
    // Code may have started or completed the quest while it was on offer. Its place is free for another one then.
    if (isStarted || IsPlayingOrComplete(quest)) BeginAll(QuestList::Timeouts::Apply);
    return isStarted;
}

// Rewards -------------------------------------------------------------------------------------------------------------

void QuestManager::PutReward(const Ref<QuestActionsOrder>& order) {
    if (!order) return;
    // An order is queued once, but the event is raised on each call, so repeating the call
    // announces the waiting reward again.
    if (std::ranges::count(pendingReward, order) == 0) pendingReward.push_back(order);
    OnQuestWaitForClaim.Raise(*order->OwnerQuest);
}

bool QuestManager::WouldPay(const Ref<QuestActionsOrder>& order) const {
    // IsComplete of the order means that its reward was paid, while IsComplete of the act means
    // that its objectives are met. A payment needs the second without the first.
    return order && order->Active() && !order->IsComplete && std::ranges::count(pendingReward, order) > 0 &&
           order->Active()->IsComplete();
}

bool QuestManager::GetReward(const Ref<QuestActionsOrder>& order, ItemList* paid) {
    const Ref<QuestActions> act = order ? order->Active() : nullptr;
    if (!act) return false;
    // Clearing here leaves the list empty when the objectives aren't met or the payment fails. An
    // order without a current act returns earlier and leaves the list as it was.
    if (paid != nullptr) paid->clear();
    if (!act->IsComplete()) return false;

    // This must be evaluated before the order is removed from the pending list, since WouldPay
    // requires it to be there.
    const bool pays = WouldPay(order);
    const ItemList reward = pays ? act->GetReward() : ItemList();
    // The claim is recorded first, because a listener to the items may save the game or claim again.
    if (std::erase(pendingReward, order) > 0) act->IsClaimed = true;
    if (pays) {
        // The order is marked before the items are added, so a nested claim from a listener finds
        // WouldPay false and pays nothing. An empty reward skips AddItems and still counts as
        // paid.
        order->IsComplete = true;
        if (!reward.empty() && !PlayerItems::Current()->AddItems(reward, nullptr, ProcessMethod::NoCheck)) {
            // A failed payment takes back both flags and queues the order again, at the end, so
            // the claim can be repeated.
            order->IsComplete = act->IsClaimed = false;
            pendingReward.push_back(order);
            return false;
        }
        if (paid != nullptr) *paid = reward;
        order->OnPaid.Raise();
    }
    // This is also reached when nothing was due. Claiming a paid order a second time, for example,
    // raises the event with an empty list and returns true.
    OnQuestClaimed.Raise(*order->OwnerQuest, reward);
    return true;
}

}  // namespace Tolvar::SDK
