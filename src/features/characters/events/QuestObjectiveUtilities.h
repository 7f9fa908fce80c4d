#pragma once

#include "progression/quests/QuestActionsOrder.h"

namespace Tolvar::SDK {

class QuestManager;

/// Finds the objectives that the player is working on.
class QuestObjectiveUtilities {
public:
    using Objective = QuestActions::Objective;

    enum class QuestCompleteStatus {
        Active,
        CanBeComplete,  // All objectives are met.
        CanGoComplete   // All that is left is to bring goods, which the player has, to map events.
    };

    struct ActObjectives {
        Ref<QuestActions> act;
        std::vector<Objective> objectives;
    };
    struct CurrentObjective {
        Ref<QuestActionsOrder> order;
        Ref<QuestActions> act;
        Objective objective;
    };

    /// Returns the first act that has objectives, from the current act on. The result is empty if there is none.
    static ActObjectives GetObjectives(const QuestActionsOrder& order);
    /// Returns whether the current act or a later one has a quest logic.
    static bool GotObjectives(const QuestActionsOrder& order);
    /// Returns the result of GetObjectives for all running quests.
    static std::vector<CurrentObjective> GetAllObjectives(const QuestManager& manager);

    static QuestCompleteStatus GetStatus(const std::vector<Objective>& objectives);
    static QuestCompleteStatus GetStatus(const QuestActionsOrder& order) {
        return GetStatus(GetObjectives(order).objectives);
    }

    /// Returns the current act and those after it, or nothing if no act is current.
    static std::span<const Ref<QuestActions>> RemainingActs(const QuestActionsOrder& order);
};

}  // namespace Tolvar::SDK
