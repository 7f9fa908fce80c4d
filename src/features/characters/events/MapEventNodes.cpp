/*
 * Lets an event graph find the objectives that wait for goods at a map event, take those goods and
 * end the objectives. GetActive looks the objectives up afresh for each question, so no node works
 * from an old list. HandOver takes the goods while the graph runs, and CompleteObjectives ends the
 * stages afterwards.
 */
#include "characters/events/MapEventNodes.h"

#include "characters/events/QuestLogicEvent.h"
#include "items/inventory/PlayerItems.h"
#include "progression/quests/QuestData.h"

namespace Tolvar::SDK {

void EventQuestNode::Describe(TypeBuilder<EventQuestNode>& type) {
    type.Base<GraphNode>().Field("event", &EventQuestNode::target).Property("Got Quest", &EventQuestNode::HasQuest);
}

Ref<MapEvent> EventQuestNode::Target() const {
    // A bound input wins even if it yields null. The agent's own event serves an input that is
    // neither bound nor filled.
    return target.IsBound() || target.Get() || !Agent() ? target.Get() : Agent()->Find<MapEvent>();
}

bool EventQuestNode::HasQuest() const { return !QuestLogicEvent::GetActive(Target()).empty(); }

void EventQuestHandle::Describe(TypeBuilder<EventQuestHandle>& type) {
    type.Base<EventQuestNode>().Property("Get Active QuestID", &EventQuestHandle::ActiveQuestID);
}

int EventQuestHandle::ActiveQuestID() const {
    const std::vector<Ref<QuestLogicEvent>> waiting = QuestLogicEvent::GetActive(Target());
    const Ref<QuestActions> act = waiting.empty() ? nullptr : waiting.front()->OwnerActions();
    return act && act->OwnerQuest ? act->OwnerQuest->ID() : -1;
}

bool EventQuestHandle::HandOver() {
    const Ref<MapEvent> event = Target();
    const std::vector<Ref<QuestLogicEvent>> waiting = QuestLogicEvent::GetActive(event);
    if (waiting.empty()) return false;

    ItemList goods;
    // One list covers all the objectives, because GetActive tests each alone: with 4 in hand, two
    // requests for 3 of an item both pass there.
    for (const Ref<QuestLogicEvent>& logic : waiting) AddItemsToListWithoutDuplicates(*logic->ItemRequested(), goods);
    PlayerItems& items = *PlayerItems::Current();
    if (!items.CanRemoveItems(goods) || !items.RemoveItems(goods, &event->GetObject())) return false;

    for (const Ref<QuestLogicEvent>& logic : waiting) {
        if (!logic) continue;
        // With a condition, payment alone doesn't meet the objective. MarkPaid keeps it from
        // asking for goods again while it waits.
        if (logic->GotCondition()) {
            logic->MarkPaid();
        } else {
            completions.push_back(logic->SoftSkip());
        }
    }
    subscriptions.Add<&EventQuestHandle::CompleteObjectives>(GetGraph().OnFinished, this);
    return true;
}

void EventQuestHandle::CompleteObjectives() {
    subscriptions.Clear();
    // The list is emptied before the actions run, so a later hand-over starts with a fresh one.
    for (const Action<>& complete : std::exchange(completions, {})) complete();
}

void Cancelable::Enter() {
    isReached = true;
    Continue();
}

}  // namespace Tolvar::SDK
