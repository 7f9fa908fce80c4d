/*
 * Links the loaded task generators and looks up which of them can give an item as a reward.
 */
#include "items/tasks/TaskDatabase.h"

#include <algorithm>

namespace Tolvar::SDK {

void TaskDatabase::Describe(TypeBuilder<TaskDatabase>& type) {
    type.Name("Tolvar.SDK.Quests.TaskDatabase").Base<Database>();
}

void TaskDatabase::OnLoaded() {
    // The base class has to finish loading before the generators are linked.
    DatabaseOf::OnLoaded();
    for (const Ref<TaskData>& generator : Entries()) generator->Link();
}

std::vector<Ref<TaskData>> TaskDatabase::GetProducers(const Ref<ItemData>& item) const {
    const auto pays = [&](const Shared<PremadeQuest>& premade) {
        return std::ranges::any_of(premade->Rewards, [&](const auto& reward) { return reward->Data() == item; });
    };
    std::vector<Ref<TaskData>> producers;
    std::ranges::copy_if(Entries(), std::back_inserter(producers), [&](const Ref<TaskData>& generator) {
        // The reward list applies its level check here, so the answer can depend on the current
        // player.
        return std::ranges::count(generator->RewardList.GetItems(), item) > 0 ||
               std::ranges::any_of(generator->PremadeQuests, pays);
    });
    return producers;
}

}  // namespace Tolvar::SDK
