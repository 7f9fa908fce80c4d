/*
 * Holds the player's active tasks, hands out premade ones, and keeps a total per item of what the
 * active tasks request. Adding puts a quest in activeQuests, ending takes it out, and Announce
 * then recounts the totals and raises the events; AddQuests and a silent completion skip that last
 * step. Finished premade tasks are tracked by complex id in completePremades, the only part that
 * is saved. On loading, BeforeDeserialize empties all three lists, and owners put their tasks back
 * through AddQuest.
 */
#include "items/tasks/Tasks.h"

#include <algorithm>

#include "core/data/JSONHelper.h"
#include "core/extensions/ExList.h"
#include "engine/log/Log.h"
#include "items/records/ItemDatabase.h"
#include "player/conditions/QuestProgress.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

namespace {

bool IsPremade(const QuestInfo& quest) { return dynamic_cast<const PremadeQuest*>(&quest) != nullptr; }

// Callers get a clone, and the generator keeps the original as its template. The state is reset
// before cloning so that the clone starts as None.
Shared<QuestInfo> HandOut(PremadeQuest& premade) {
    premade.SetState(QuestState::None);
    return premade.Clone();
}

}  // namespace

StaticEvent<Tasks&, QuestInfo&> Tasks::OnGlobalQuestNew, Tasks::OnGlobalQuestComplete, Tasks::OnGlobalQuestReject;
StaticEvent<Tasks&> Tasks::OnGlobalUpdate;

void Tasks::Describe(TypeBuilder<Tasks>& type) {
    type.Name("Tolvar.SDK.Quests.Tasks")
        .Base<PlayerStored<Tasks>>()
        .Field("QuestWaitTime", &Tasks::QuestWaitTime)
        .Field("AppearLevel", &Tasks::AppearLevel);
}

bool Tasks::IsAvailable() const { return GetPlayer()->Level() >= AppearLevel; }

Shared<QuestInfo> Tasks::FindQuest(int premadeId) const {
    const auto found = std::ranges::find_if(activeQuests, [&](const auto& quest) { return quest->ID == premadeId; });
    return found != activeQuests.end() ? *found : nullptr;
}

Shared<QuestInfo> Tasks::FindQuest(const Ref<ItemData>& item) const {
    const auto found = std::ranges::find_if(activeQuests, [&](const Shared<QuestInfo>& quest) {
        return std::ranges::any_of(quest->Tasks, [&](const Shared<QuestTask>& task) { return task->Data() == item; });
    });
    return found != activeQuests.end() ? *found : nullptr;
}

// Adding --------------------------------------------------------------------------------------------------------------

void Tasks::AddQuest(const Shared<QuestInfo>& quest) {
    // A null or already active task changes nothing and raises no event, so the other overloads
    // can pass on their result unchecked.
    if (!quest || std::ranges::count(activeQuests, quest) > 0) return;
    quest->SetState(QuestState::Active);
    activeQuests.push_back(quest);
    Announce(OnGlobalQuestNew, OnQuestNew, *quest);
}

Shared<QuestInfo> Tasks::AddQuest(const Ref<TaskData>& generator, Expression::Args arguments) {
    Shared<QuestInfo> quest = GetPremade(generator);
    if (!quest && generator) quest = generator->Generate(arguments);
    AddQuest(quest);
    return quest;
}

Shared<QuestInfo> Tasks::AddQuest(const Shared<JsonObject>& saved) {
    const int id = JSONHelper::Get(saved, "id", -1);
    // A negative id marks a generated task, for which an empty quest is filled from the save. A
    // premade task is looked up without the availability test, since it may be finished by now.
    const Shared<QuestInfo> quest =
        id < 0 ? MakeShared<QuestInfo>()
               : GetPremadeById(QuestInfo::MakeComplexID(id, JSONHelper::Get(saved, "ow", -1)));
    if (!quest) {
        Log::Error("Premade quest not found");
        return nullptr;
    }
    quest->Deserialize(saved);
    if (!quest->IsComplete()) AddQuest(quest);
    return quest;
}

Tasks::QuestList Tasks::AddQuests(const Ref<TaskData>& generator, int count) {
    QuestList added;
    if (!generator) {
        Log::Error("TaskData is null! Can't genereate a quests.");
        return added;
    }
    // A premade task joins the active list at once, which makes QuestIsAvaliable refuse it in the
    // next round, so the loop moves on to the next one and then to generated tasks. GenerateMulti
    // may return more than needed: with a count of 4 and rounds of 3, the second round adds only
    // one.
    while (std::ssize(added) < count) {
        const Shared<QuestInfo> premade = GetPremade(generator);
        const QuestList round = premade ? QuestList{premade} : generator->GenerateMulti();
        // Without this, a generator that yields nothing would keep the loop running forever.
        if (round.empty()) break;
        for (const Shared<QuestInfo>& quest : round) {
            if (std::ssize(added) == count) break;
            added.push_back(quest);
            activeQuests.push_back(quest);
        }
    }
    return added;
}

Shared<QuestInfo> Tasks::AddQuestMultipleTask(const Ref<TaskData>& generator) {
    if (!generator) {
        Log::Error("TaskData is null! Can't genereate a quest.");
        return nullptr;
    }
    Shared<QuestInfo> quest = GetPremade(generator);
    if (!quest) quest = generator->Generate(nullptr, TaskData::Split::Separate);
    AddQuest(quest);
    return quest;
}

// Ending --------------------------------------------------------------------------------------------------------------

void Tasks::Finish(const Shared<QuestInfo>& quest) {
    // The id is recorded once, and before the state changes, so that a handler of the state change
    // already finds the task finished.
    if (IsPremade(*quest) && !IsFinished(quest->ComplexID())) completePremades.push_back(quest->ComplexID());
    quest->SetState(QuestState::Complete);
    std::erase(activeQuests, quest);
}

// The quest is taken by value because Finish erases it from activeQuests. A reference to an
// element of that list could change during the erase, and the quest could be destroyed before it
// is announced.
bool Tasks::QuestComplete(Shared<QuestInfo> quest, Notify notify) {
    if (!quest) return false;
    Finish(quest);
    if (notify == Notify::Listeners) CallQuestComplete(quest);
    return true;
}

void Tasks::CallQuestComplete(Shared<QuestInfo> quest) {
    if (quest) Announce(OnGlobalQuestComplete, OnQuestComplete, *quest);
}

bool Tasks::QuestReject(Shared<QuestInfo> quest) {
    if (!quest || !quest->IsSkipable) return false;
    // Rejection goes through Finish too, so a rejected premade task counts as done and opens the
    // tasks that list it in PreviousQuests.
    Finish(quest);
    Announce(OnGlobalQuestReject, OnQuestReject, *quest);
    return true;
}

bool Tasks::QuestCancel(Shared<QuestInfo> quest) {
    if (!quest) return false;
    quest->SetState(QuestState::None);
    // Unlike a rejection, this ignores IsSkipable and clears the recorded id. Listeners get the
    // same events as for a rejection.
    if (IsPremade(*quest)) ResetCompletionFlag(quest->ComplexID());
    std::erase(activeQuests, quest);
    Announce(OnGlobalQuestReject, OnQuestReject, *quest);
    return true;
}

bool Tasks::QuestIsComplete(const Shared<QuestInfo>& quest) const {
    // A premade task is judged by its recorded id, not by the state of this object, as several
    // clones of it can exist. A rejected one counts as complete too.
    return quest && (IsPremade(*quest) ? IsFinished(quest->ComplexID()) : quest->IsComplete());
}

void Tasks::Announce(const StaticEvent<Tasks&, QuestInfo&>& global, const Event<QuestInfo&>& own, QuestInfo& quest) {
    // The global event goes first because its handlers can still change the list: TaskGroup
    // silently completes its sub-tasks there. CountRequests then covers those changes in one pass,
    // before the update events, whose listeners may read the totals through GetItemRequested.
    global.Raise(*this, quest);
    CountRequests();
    OnGlobalUpdate.Raise(*this);
    OnTasksChanged.Raise();
    own.Raise(quest);
}

// Premade tasks -------------------------------------------------------------------------------------------------------

bool Tasks::IsFinished(int complexId) const { return std::ranges::count(completePremades, complexId) > 0; }

bool Tasks::QuestIsAvaliable(const PremadeQuest& premade) const {
    const int id = premade.ComplexID();
    const auto isSame = [&](const Shared<QuestInfo>& quest) { return quest->ComplexID() == id; };
    // PreviousQuests holds ids within one generator, so each is combined with the owner's id to
    // match completePremades.
    const auto isDone = [&](int previous) { return IsFinished(QuestInfo::MakeComplexID(previous, premade.OwnerID)); };
    const auto isReached = [&](int questId) {  // a quest that doesn't exist holds nothing back
        return QuestProgress::GetState(*GetPlayer(), questId) != QuestProgress::State::NotStarted;
    };
    return TaskData::ReferenceLevel() >= premade.Level && !IsFinished(id) &&
           std::ranges::none_of(activeQuests, isSame) && std::ranges::all_of(premade.PreviousQuests, isDone) &&
           std::ranges::all_of(premade.RequiredQuests, isReached);
}

Shared<QuestInfo> Tasks::GetPremade(const std::vector<Shared<PremadeQuest>>& list) const {
    const auto found = std::ranges::find_if(list, [&](const auto& premade) { return QuestIsAvaliable(*premade); });
    return found != list.end() ? HandOut(**found) : nullptr;
}

Shared<QuestInfo> Tasks::GetPremade(const Ref<TaskData>& generator) const {
    return generator ? GetPremade(generator->PremadeQuests) : nullptr;
}

Shared<QuestInfo> Tasks::GetPremadeById(int complexId) {
    const Ref<TaskData> generator = TaskDatabase::GetGenerator(QuestInfo::GetOwnerID(complexId));
    if (!generator) return nullptr;
    for (const Shared<PremadeQuest>& premade : generator->PremadeQuests) {
        if (premade->ID == QuestInfo::GetQuestID(complexId)) return HandOut(*premade);
    }
    return nullptr;
}

// Requested items -----------------------------------------------------------------------------------------------------

double Tasks::GetItemRequested(int id) const { return ExList::Get(requestList, id); }

void Tasks::CountRequests() {
    // The totals are rebuilt from zero rather than adjusted. Two active tasks that request 2 and 3
    // of one item give 5.
    requestList.assign(ItemDatabase::Instance()->MaxID() + 1, 0);
    for (const Shared<QuestInfo>& quest : activeQuests) {
        for (size_t position = 0; position < quest->Tasks.size(); ++position) {
            const QuestTask& task = *quest->Tasks[position];
            if (task.ID() >= 0 && task.ID() < std::ssize(requestList)) {
                requestList[task.ID()] += task.Count();
            } else {
                Log::Error("Unknown item with ID {} in task at pos {} from {}", task.ID(), position, task.Name());
            }
        }
    }
}

// Saving --------------------------------------------------------------------------------------------------------------

Shared<JsonObject> Tasks::Serialize() const {
    const auto saved = MakeShared<JsonObject>();
    saved->Set("cmp", JSONHelper::ToJsonArray(completePremades));
    return saved;
}

void Tasks::BeforeDeserialize(const Shared<JsonObject>&) {
    // Active tasks are cleared here and not in Deserialize, so tasks that owners add back between
    // the two calls are kept.
    activeQuests.clear();
    completePremades.clear();
    requestList.clear();
}

void Tasks::Deserialize(const Shared<JsonObject>& saved) {
    completePremades = JSONHelper::FromJsonArray<int>(JSONHelper::FindList(saved, "cmp"));
}

bool Tasks::LaunchPadTest() {
    bool isWrong = false;
    const auto check = [&](const ItemList& items, std::string_view what, const TaskData& generator) {
        for (const Shared<Item>& item : items) {
            // The check goes on after the first error, so one run reports all entries without
            // data.
            if (item->Data()) continue;
            Log::Error("Tasks . {} in {} is null", what, generator.Name());
            isWrong = true;
        }
    };
    if (const Ref<TaskDatabase> database = TaskDatabase::Instance()) {
        for (const Ref<TaskData>& generator : database->Entries()) {
            for (const Shared<PremadeQuest>& premade : generator->PremadeQuests) {
                check(premade->TaskItems(), "1. Premade quest's task", *generator);
                check(premade->RewardItems(), "2. Premade quest's reward", *generator);
            }
        }
    }
    if (!isWrong) Log::Info("Tasks is Ok.");
    return isWrong;
}

}  // namespace Tolvar::SDK
