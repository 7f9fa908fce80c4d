/*
 * Derives what the player sees and still lacks from a request, and carries requests through a
 * save. Save picks one of two forms and Load recognises it by its content. Register comes after
 * Load, because it reads the state that Load restores.
 */
#include "orders/boards/DeliveryRequests.h"

#include <algorithm>

#include "core/data/JSONHelper.h"
#include "items/inventory/PlayerItems.h"
#include "items/tasks/TaskData.h"
#include "items/tasks/Tasks.h"

namespace Tolvar::SDK {

bool DeliveryRequests::IsUnchangedPremade(const QuestInfo& request) {
    const Ref<TaskData> generator = request.Owner();
    return generator && std::ranges::any_of(generator->PremadeQuests, [&](const Shared<PremadeQuest>& premade) {
               return premade->ID == request.ID && premade->Tasks == request.Tasks &&
                      premade->Rewards == request.Rewards;
           });
}

ItemList DeliveryRequests::VisibleRewards(const QuestInfo& request) {
    ItemList visible;
    for (const Shared<QuestReward>& reward : request.Rewards) {
        if (!reward || reward->Visibility > QuestRewardVisibility::Normal) continue;
        // Doubling affects only these copies: a reward of 5 shows as 10, and the request keeps 5.
        visible.push_back(MakeShared<Item>(reward->ID(), reward->Count() * (request.IsDoubled ? 2 : 1)));
    }
    return visible;
}

ItemList DeliveryRequests::MissingItems(const QuestInfo& request) {
    ItemList missing = request.TaskItems();
    std::erase_if(missing, [](const Shared<Item>& item) { return PlayerItems::Current()->CanRemoveItem(*item); });
    return missing;
}

ItemList DeliveryRequests::FirstMissingUnit(const QuestInfo& request) {
    const ItemList missing = MissingItems(request);
    return missing.empty() ? ItemList() : ItemList{MakeShared<Item>(missing.front()->ID(), 1)};
}

Shared<JsonObject> DeliveryRequests::Save(const QuestInfo& request) {
    // The qualified call skips any override and writes the base form, while the plain call lets
    // the request's own type decide.
    return IsUnchangedPremade(request) ? request.Serialize() : request.QuestInfo::Serialize();
}

Shared<QuestInfo> DeliveryRequests::Load(const Shared<JsonObject>& saved) {
    const int id = JSONHelper::Get(saved, "id", -1), generator = JSONHelper::Get(saved, "ow", -1);
    Shared<QuestInfo> request = id >= 0 ? Tasks::GetPremadeById(QuestInfo::MakeComplexID(id, generator)) : nullptr;
    if (!request) request = MakeShared<QuestInfo>();
    // A saved task list marks the base form, which needs the same qualified call as in Save.
    if (JSONHelper::Get<Shared<JsonArray>>(saved, "task")) {
        request->QuestInfo::Deserialize(saved);
    } else {
        request->Deserialize(saved);
    }
    return request;
}

void DeliveryRequests::Register(const Shared<QuestInfo>& request, Tasks& store) {
    // Adding may change the state, so it is noted first and put back afterwards.
    const QuestState state = request->State();
    if (state != QuestState::Active && state != QuestState::Pending) return;
    store.AddQuest(request);
    if (state != request->State()) request->SetState(state);
}

}  // namespace Tolvar::SDK
