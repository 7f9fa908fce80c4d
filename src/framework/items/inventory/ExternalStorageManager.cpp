#include "items/inventory/ExternalStorageManager.h"

#include "core/extensions/ExList.h"
#include "core/extensions/FlagScope.h"

namespace Tolvar::SDK {

std::vector<Shared<IExternalStorage>> ExternalStorageManager::storages;
StaticEvent<const Item&> ExternalStorageManager::OnElementAdded, ExternalStorageManager::OnElementRemoved;

namespace {

bool isSilent = false;  // set during changes that the inventory reports itself

}  // namespace

void ExternalStorageManager::HandleAdded(const Item& item) {
    if (!isSilent) OnElementAdded.Raise(item);
}

void ExternalStorageManager::HandleRemoved(const Item& item) {
    if (!isSilent) OnElementRemoved.Raise(item);
}

void ExternalStorageManager::AddStorage(const Shared<IExternalStorage>& storage) {
    if (ExList::Contains(storages, storage)) return;
    storages.push_back(storage);
    storage->OnElementAdded.Add<&HandleAdded>();
    storage->OnElementRemoved.Add<&HandleRemoved>();
    for (const Shared<Item>& item : storage->GetItems()) HandleAdded(*item);
}

void ExternalStorageManager::RemoveStorage(const Shared<IExternalStorage>& storage) {
    if (std::erase(storages, storage) == 0) return;
    storage->OnElementAdded.Remove<&HandleAdded>();
    storage->OnElementRemoved.Remove<&HandleRemoved>();
    for (const Shared<Item>& item : storage->GetItems()) HandleRemoved(*item);
}

ItemList ExternalStorageManager::GetItems() {
    ItemList all;
    for (const Shared<IExternalStorage>& storage : storages) {
        const ItemList items = storage->GetItems();
        all.insert(all.end(), items.begin(), items.end());
    }
    return all;
}

double ExternalStorageManager::GetCountItemInStorages(int id) {
    double count = 0;
    for (const Shared<Item>& item : GetItems()) {
        if (item->ID() == id) count += item->Count();
    }
    return count;
}

bool ExternalStorageManager::CanAdd(const Item& item) {
    return std::ranges::any_of(storages, [&](const auto& storage) { return storage->CanAdd(item); });
}

bool ExternalStorageManager::CanRemove(const Item& item) {
    return std::ranges::any_of(storages, [&](const auto& storage) { return storage->CanRemove(item); });
}

bool ExternalStorageManager::Add(const Item& item) {
    const auto taker = std::ranges::find_if(storages, [&](const auto& storage) { return storage->CanAdd(item); });
    const FlagScope silence(isSilent);
    return taker != storages.end() && Shared(*taker)->Add(item);
}

bool ExternalStorageManager::Remove(const Item& item) {
    const auto giver = std::ranges::find_if(storages, [&](const auto& storage) { return storage->CanRemove(item); });
    const FlagScope silence(isSilent);
    return giver != storages.end() && Shared(*giver)->Remove(item);
}

void ExternalStorageManager::Clear() {
    for (const Shared<IExternalStorage>& storage : std::vector(storages)) storage->Clear();
}

}  // namespace Tolvar::SDK
