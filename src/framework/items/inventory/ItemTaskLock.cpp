/*
 * Answers the production-lock event of ItemData: each lock pairs a list of items with a condition,
 * and blocks those items while the condition is not true. The conditions are initialised before
 * CheckLock is subscribed, so it finds them ready.
 */
#include "items/inventory/ItemTaskLock.h"

#include <algorithm>

#include "core/extensions/ExList.h"
#include "items/records/ItemData.h"

namespace Tolvar::SDK {

void ItemTaskLock::ItemLock::Describe(TypeBuilder<ItemLock>& type) {
    type.Field("itemList", &ItemLock::itemList).Field("condition", &ItemLock::condition);
}

void ItemTaskLock::Describe(TypeBuilder<ItemTaskLock>& type) {
    type.Name("Tolvar.SDK.Items.ItemTaskLock").Base<Component>().Field("locks", &ItemTaskLock::locks);
}

bool ItemTaskLock::ItemLock::IsLocked(const ItemData& data) const {
    // A lock without a condition blocks nothing.
    return condition && !condition->IsTrue() && ExList::Contains(itemList, &data);
}

void ItemTaskLock::OnCreate() {
    for (const ItemLock& lock : locks) {
        if (lock.condition) lock.condition->Init();
    }
    ItemData::OnProductionLocked.Add<&ItemTaskLock::CheckLock>(this);
}

void ItemTaskLock::OnDestroy() {
    for (const ItemLock& lock : locks) {
        if (lock.condition) lock.condition->DeInit();
    }
}

void ItemTaskLock::CheckLock(const ItemData& data, bool& isLocked) const {
    // Sets the flag but doesn't clear it, so a lock reported by another listener is kept.
    if (std::ranges::any_of(locks, [&](const ItemLock& lock) { return lock.IsLocked(data); })) isLocked = true;
}

}  // namespace Tolvar::SDK
