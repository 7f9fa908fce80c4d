/*
 * Draws the chance of an extra reward and adds it to the inventory of the source's player, either
 * as one unit of an item or as the items of a quest started from a task.
 */
#include "entities/production/ExtraDrop.h"

#include "engine/chance/Random.h"
#include "items/inventory/ItemsHelpers.h"
#include "items/tasks/Tasks.h"

namespace Tolvar::SDK {

void ExtraDrop::Give(const EntityBase& source) const {
    // With a chance of 0.25, a draw of 0.6 ends here.
    if (Random::Shared().Unit() > chance) return;
    const auto add = [&](const ItemList& items) {
        ItemsHelpers::Items(source.Player())
            ->AddItems(items, source.ViewGameObject().Get(), ProcessMethod::NoCheck, DisplayType::Drop);
    };
    if (mode == Mode::Item) {
        if (const Ref<ItemData>& item = Item::Get(id)) add({MakeShared<Item>(item, 1)});
    } else if (const Ref<TaskDatabase> database = TaskDatabase::Instance()) {
        const Ref<TaskData>& task = database->Get(id);
        const Shared<QuestInfo> quest = task ? Tasks::Current()->AddQuest(task) : nullptr;
        if (!quest) return;
        add(quest->TaskItems());
        add(quest->RewardItems());
    }
}

}  // namespace Tolvar::SDK
