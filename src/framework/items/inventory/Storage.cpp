/*
 * Holds item entries together with a running total, currentAmount, that Add and Remove adjust
 * through the weight functions of ItemData. Those functions take the count before the change, so
 * the total has to be updated before the entry's count. The capacity comes from one of two
 * upgradeable sizes, depending on whether the bonus effect is active, and SetStorageLevel keeps
 * their levels equal. Entries that drop to 0 stay in the list until Clear and are left out when
 * saving.
 */
#include "items/inventory/Storage.h"

#include <algorithm>

#include "core/data/JSONHelper.h"
#include "engine/drawing/Sprite.h"
#include "engine/log/Log.h"
#include "engine/math/Rounding.h"
#include "engine/scene/SceneObject.h"
#include "items/inventory/PlayerItems.h"

namespace Tolvar::SDK {

StaticEvent<Storage&> Storage::OnUpgradeRequested;
StaticEvent<Storage&, Ref<SceneObject>> Storage::OnStorageUpdate;

void Storage::Describe(TypeBuilder<Storage>& type) {
    type.Name("Tolvar.SDK.Items.PlayerItems.Storage")
        .Field("storageName", &Storage::storageName)
        .Field("storageIcon", &Storage::storageIcon)
        .Field("filters", &Storage::filters)
        .Field("defaultSize", &Storage::defaultSize)
        .Field("bonusSize", &Storage::bonusSize)
        .Field("unlimitedEffect", &Storage::unlimitedEffect)
        .Field("bonusEffect", &Storage::bonusEffect);
}

Shared<Item> Storage::GetItem(int id) const {
    const auto found = std::ranges::find(items, id, [](const Shared<Item>& item) { return item->ID(); });
    return found != items.end() ? *found : nullptr;
}

Shared<Item> Storage::GetItem(std::string_view name) const {
    const auto found = std::ranges::find(items, name, [](const Shared<Item>& item) { return item->Name(); });
    return found != items.end() ? *found : nullptr;
}

Item& Storage::GetItemForced(int id) {
    if (const Shared<Item> found = GetItem(id)) return *found;
    // A count of 0 leaves currentAmount correct. The list holds shared pointers, so the reference
    // stays valid when the list grows, until Clear drops the entry.
    return *items.emplace_back(MakeShared<Item>(id, 0));
}

bool Storage::Unlimited() const { return unlimitedEffect && unlimitedEffect->IsActive(); }
bool Storage::BonusIsActive() const { return bonusEffect && bonusEffect->IsActive(); }

// Both sizes get the level, so StorageLevel doesn't jump when the bonus effect starts or ends.
void Storage::SetStorageLevel(int level) {
    defaultSize->SetLevel(level);
    bonusSize->SetLevel(level);
}

bool Storage::Add(int id, double count, ProcessMethod method) {
    // Rounded first, so that the total and the entry change by the same count.
    count = RoundEven(count);
    Item& item = GetItemForced(id);
    const Ref<ItemData>& data = item.Data();
    const bool isLimited =
        method != ProcessMethod::NoCheck && data && data->Weight != ItemData::WeightMode::Weightless && !Unlimited();
    const double amount = currentAmount + ItemData::WeightAdd(data, item.Count(), count);
    // A total equal to the limit still fits: with a size of 50 the limit is 51, and a total of 51
    // is accepted.
    if (isLimited && amount > MaxCapacity()) {
        if (method == ProcessMethod::Truncate) {
            // With a limit of 51 and a current amount of 48, a request for 10 is cut to 3, and the
            // method still returns true.
            count = MaxCapacity() - currentAmount;
            if (count <= 0) return false;
        } else if (method == ProcessMethod::FreeUpgrade) {
            // Items that don't fit even at the highest level are still added, so that the player doesn't lose them.
            while (amount >= MaxCapacity() && ActiveSize().CanUpgrade()) SetStorageLevel(StorageLevel() + 1);
        } else {
            return false;
        }
    }
    // Computed again because Truncate may have lowered the count. It must come before SetCount,
    // since it needs the old count.
    currentAmount += ItemData::WeightAdd(data, item.Count(), count);
    item.SetCount(item.Count() + count);
    return true;
}

// Slightly stricter than Add, so callers that check first never fill the extra slot.
bool Storage::CanAdd(int id, double count, ProcessMethod method) {
    if (method == ProcessMethod::NoCheck || method == ProcessMethod::FreeUpgrade || Unlimited()) return true;
    const Ref<ItemData>& data = Item::Get(id);
    if (!data || data->Weight == ItemData::WeightMode::Weightless || MaxCapacity() <= 0) return true;
    // Truncate needs only some room, because Add cuts the count to what is left.
    if (method == ProcessMethod::Truncate) return currentAmount < MaxCapacity();
    return currentAmount + ItemData::WeightAdd(data, GetItemForced(id).Count(), count) < MaxCapacity();
}

bool Storage::CanRemove(int id, double count) const {
    const Shared<Item> item = GetItem(id);
    // A count of 0 or less passes even if the item has no entry.
    return count <= 0 || (item && count <= item->Count());
}

bool Storage::Remove(int id, double count) {
    count = RoundEven(count);
    const Shared<Item> item = GetItem(id);
    if (!item || item->Count() < count) return false;
    currentAmount += ItemData::WeightRemove(item->Data(), item->Count(), count);
    item->SetCount(item->Count() - count);
    return true;
}

Shared<JsonObject> Storage::Serialize() const {
    // Works on a copy of the list, so the live entries with a count of 0 survive saving.
    ItemList held = items;
    std::erase_if(held, [](const Shared<Item>& item) { return item->Count() <= 0; });
    const auto saved = MakeShared<JsonObject>();
    saved->Set("i", JSONHelper::Serialize(held));
    saved->Set("lv", ActiveSize().Serialize());
    saved->Set("n", storageName);
    return saved;
}

void Storage::Clear() {
    items.clear();
    currentAmount = 0;
}

bool Storage::TryUpgrade(SceneObject* object, const Action<>& onUpgrade) {
    if (!owner->CanRemoveItems(UpgradePrice())) return false;
    // Remembers which size was paid for, because the bonus effect may switch before the payment is
    // accepted.
    const Shared<UpgradeableValue> paid(&ActiveSize());
    // Runs after the paid size has raised its own level, say from 3 to 4, and copies that 4 to
    // both sizes. Listeners are told afterwards, so they see the new capacity.
    const Action<> upgraded(this, [this, paid, place = Ref(object), onUpgrade] {
        SetStorageLevel(paid->Level());
        OnStorageUpdate.Raise(*this, place);
        if (onUpgrade) onUpgrade();
    });
    paid->TryUpgrade(nullptr, upgraded, {}, false);
    return true;
}

}  // namespace Tolvar::SDK
