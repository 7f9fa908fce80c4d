/*
 * Plays the acts of a quest one at a time. Begin picks the act at `stage`, listens for its stop
 * and starts it; the stop comes back through HandleActStop, which advances `stage` and calls Begin
 * again until no act is left and the quest stops. Listeners may stop the quest during any event
 * raised on the way, so `active` and `isStopped` are updated before events and tested after them.
 * Deserialize has to come before Begin, which starts from the restored `stage`.
 */
#include "progression/quests/QuestActionsOrder.h"

#include <algorithm>

#include "core/data/JSONHelper.h"
#include "progression/quests/QuestData.h"
#include "progression/quests/QuestLogic.h"

namespace Tolvar::SDK {

constinit StaticEvent<const QuestActionsOrder::ActReport&> QuestActionsOrder::onGlobalActionBegin,
    QuestActionsOrder::onGlobalActionEnd;
constinit StaticEvent<QuestActionsOrder&> QuestActionsOrder::OnQuestBegin, QuestActionsOrder::OnQuestComplete;

void QuestActionsOrder::Describe(TypeBuilder<QuestActionsOrder>& type) {
    type.Base<Component>().Field("OwnerQuest", &QuestActionsOrder::OwnerQuest).Field("Acts", &QuestActionsOrder::Acts);
}

void QuestActionsOrder::OnFilled() {
    std::erase_if(Acts, [](const Ref<QuestActions>& act) { return !act; });
    if (Acts.empty()) Acts = GetObject().FindAllBelow<QuestActions>(Search::All);
}

void QuestActionsOrder::SetOwnerQuest(const Ref<QuestData>& quest) {
    OwnerQuest = quest;
    for (const Ref<QuestActions>& act : Acts) act->OwnerQuest = quest;
}

Ref<QuestActions> QuestActionsOrder::GetAct(int index) const {
    return index >= 0 && index < std::ssize(Acts) ? Acts[index] : nullptr;
}

QuestActionsOrder& QuestActionsOrder::Instantiate(SceneObject* parent) {
    // The copy is owned here until it is ready, so that a failing objective leaves nothing behind.
    Owned<SceneObject> object(&GetObject().Copy(parent));
    QuestActionsOrder& copy = *object->Find<QuestActionsOrder>();
    if (OwnerQuest) object->SetName(OwnerQuest->Name());
    // Acts and objectives of the template and the copy are paired by index, so both must list them
    // in the same order.
    for (size_t act = Acts.size(); act-- > 0;) {
        copy.Acts[act]->AutoCollectRefresh();
        for (size_t i = Acts[act]->logic.size(); i-- > 0;) {
            QuestLogic& logic = *copy.Acts[act]->logic[i];
            logic.InitObjectives(true);
            Acts[act]->logic[i]->CopyObjectiveTo(logic);
        }
    }
    // Activated only when all objectives are in place. After Release the copy no longer dies with
    // this function's scope.
    object.Release()->SetActive(true);
    return copy;
}

void QuestActionsOrder::Begin() {
    if (active || isStopped) return;
    while (GetAct(stage) && GetAct(stage)->Skip) ++stage;
    // Set before any event is raised, so that a listener that calls Begin returns at once and one
    // that calls Stop finds the act to stop.
    const Ref<QuestActions> act = active = GetAct(stage);
    if (!act) return Stop();
    // Begin runs once for each act, but this block only for the first. `Orders` is assigned before
    // the event so that listeners can already ask an act for its index.
    if (!std::exchange(isStarted, true)) {
        // The objectives of later acts count from now on too.
        for (const Ref<QuestActions>& each : Acts) each->Orders = this;
        OnQuestBegin.Raise(*this);
    }
    if (!isStopped) onGlobalActionBegin.Raise({Name(), stage, act->Name()});
    if (isStopped) return;
    // Subscribed before the act begins, because an act may stop within its own Begin. The next act
    // may then be running by the time that call returns.
    act->OnStopEvent.Add<&QuestActionsOrder::HandleActStop>(this);
    act->Begin();
    OnStartEvent.Raise(active);
}

void QuestActionsOrder::HandleActStop() {
    if (!active) return;
    active->OnStopEvent.Remove<&QuestActionsOrder::HandleActStop>(this);
    onGlobalActionEnd.Raise({Name(), stage, active->Name()});
    // Must be cleared before Begin, which does nothing while an act is current.
    active = nullptr;
    ++stage;
    Begin();
}

void QuestActionsOrder::Stop() {
    // Makes a second call harmless, including one from a listener of the events below.
    if (std::exchange(isStopped, true)) return;
    IsLoaded = false;
    stage = 0;
    const Ref<QuestActions> act = active;
    if (act) {
        // Unsubscribed first, or stopping the act would advance the quest to its next act.
        act->OnStopEvent.Remove<&QuestActionsOrder::HandleActStop>(this);
        act->Stop();
    }
    onGlobalActionEnd.Raise({Name(), 0, act ? act->Name() : std::string()});
    active = nullptr;
    OnStopEvent.Raise();
    OnQuestComplete.Raise(*this);
}

void QuestActionsOrder::Destroy() {
    OnStopEvent.Clear();
    Stop();
    GetObject().Destroy();
}

Shared<JsonObject> QuestActionsOrder::Serialize() const {
    if (!active) return nullptr;
    auto saved = MakeShared<JsonObject>();
    // If act 2 is current and its reward was claimed, 3 is saved, so the quest resumes after it
    // and doesn't offer that act again.
    saved->Set("s", stage + (active->IsWeak() || active->IsClaimed ? 1 : 0));
    if (IsComplete) saved->Set("cmp", true);
    saved->Set("da", JSONHelper::Serialize(Acts));
    return saved;
}

void QuestActionsOrder::Deserialize(const Shared<JsonObject>& saved) {
    IsLoaded = static_cast<bool>(saved);
    // A negative value becomes 0. An index past the last act is kept, and Begin then finds no act
    // and stops the quest.
    stage = std::max(JSONHelper::Get(saved, "s", 0), 0);
    IsComplete = JSONHelper::Get(saved, "cmp", false);
    // Older saves hold only the record of the current act.
    const auto current = JSONHelper::GetRecord(saved, "d");
    if (current && GetAct(stage)) GetAct(stage)->Deserialize(current);
    const auto records = JSONHelper::GetList(saved, "da");
    for (size_t i = 0; i < std::min(records->size(), Acts.size()); ++i) {
        Acts[i]->Deserialize(JSONHelper::GetRecord((*records)[i]));
    }
}

}  // namespace Tolvar::SDK
