#pragma once

#include "engine/events/Event.h"
#include "items/stacks/Item.h"

namespace Tolvar::SDK {

/// Holds items that the player owns outside the inventory. It tells every change of what is in it.
class IExternalStorage : public Counted {
public:
    /// With the amount that came or went.
    Event<const Item&> OnElementAdded, OnElementRemoved;

    virtual ItemList GetItems() const = 0;
    /// Each of these takes or gives the whole amount, or nothing.
    virtual bool CanAdd(const Item& item) const = 0;
    virtual bool CanRemove(const Item& item) const = 0;
    virtual bool Add(const Item& item) = 0;
    virtual bool Remove(const Item& item) = 0;
    virtual void Clear() = 0;
};

/// All external storages. The inventory offers them every item first. An amount is never split: the first storage that
/// takes or has all of it counts.
class ExternalStorageManager {
public:
    static void Reset() { storages.clear(); }

    /// Something came or went by itself, and not by the operations below.
    static StaticEvent<const Item&> OnElementAdded, OnElementRemoved;

    /// What it holds is told as added, or as removed.
    static void AddStorage(const Shared<IExternalStorage>& storage);
    static void RemoveStorage(const Shared<IExternalStorage>& storage);

    static ItemList GetItems();
    static double GetCountItemInStorages(int id);
    static bool CanAdd(const Item& item);
    static bool CanRemove(const Item& item);
    static bool Add(const Item& item);
    static bool Remove(const Item& item);
    static void Clear();

private:
    static void HandleAdded(const Item& item);
    static void HandleRemoved(const Item& item);

    static std::vector<Shared<IExternalStorage>> storages;
};

}  // namespace Tolvar::SDK
