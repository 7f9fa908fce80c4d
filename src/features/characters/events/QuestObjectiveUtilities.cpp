/*
 * Works out what running quests still ask of the player, looking from the current act onwards.
 * GetObjectives picks the act that matters, and the other queries build on it or on RemainingActs.
 * No results are stored, so callers see the state at the time of the call.
 */
#include "characters/events/QuestObjectiveUtilities.h"

#include "characters/events/QuestLogicEvent.h"
#include "progression/quests/QuestManager.h"

namespace Tolvar::SDK {

std::span<const Ref<QuestActions>> QuestObjectiveUtilities::RemainingActs(const QuestActionsOrder& order) {
    if (!order.Active()) return {};
    // With acts A, B and C and B current, this gives B and C. The span points into order.Acts, so
    // it must not outlive a change to that list.
    return {std::ranges::find(order.Acts, order.Active()), order.Acts.end()};
}

QuestObjectiveUtilities::ActObjectives QuestObjectiveUtilities::GetObjectives(const QuestActionsOrder& order) {
    for (const Ref<QuestActions>& act : RemainingActs(order)) {
        if (std::vector<Objective> objectives = act->GetObjectives(); !objectives.empty())
            return {act, std::move(objectives)};
    }
    return {};
}

bool QuestObjectiveUtilities::GotObjectives(const QuestActionsOrder& order) {
    // Tests the logic itself rather than the objectives it yields, so an act may count here
    // although GetObjectives passes over it.
    return std::ranges::any_of(RemainingActs(order), [](const Ref<QuestActions>& act) { return !act->logic.empty(); });
}

std::vector<QuestObjectiveUtilities::CurrentObjective> QuestObjectiveUtilities::GetAllObjectives(
    const QuestManager& manager) {
    std::vector<CurrentObjective> all;
    for (const Shared<QuestList>& group : manager.AllQuests) {
        for (const Ref<QuestActionsOrder>& order : group->GetCurrents()) {
            if (!order) continue;
            const ActObjectives current = GetObjectives(*order);
            for (const Objective& objective : current.objectives) all.push_back({order, current.act, objective});
        }
    }
    return all;
}

QuestObjectiveUtilities::QuestCompleteStatus QuestObjectiveUtilities::GetStatus(
    const std::vector<Objective>& objectives) {
    // An empty list keeps this value. One met objective and one payable delivery give
    // CanGoComplete; a further unmet one of another kind gives Active at once.
    QuestCompleteStatus status = QuestCompleteStatus::CanBeComplete;
    for (const Objective& objective : objectives) {
        if (objective.IsComplete()) continue;
        const Ref<QuestLogicEvent> delivery = Cast<QuestLogicEvent>(objective.Owner);
        if (!delivery || !delivery->CanGoComplete()) return QuestCompleteStatus::Active;
        status = QuestCompleteStatus::CanGoComplete;
    }
    return status;
}

}  // namespace Tolvar::SDK
