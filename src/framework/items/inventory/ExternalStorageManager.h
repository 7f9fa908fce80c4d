#pragma once

#include "engine/events/Event.h"
#include "items/stacks/Item.h"

namespace Tolvar::SDK {

/// Holds items that the player owns outside the inventory. It must raise an event for every change.
class IExternalStorage : public Counted {
public:
    /// Raised with the amount added or removed.
    Event<const Item&> OnElementAdded, OnElementRemoved;

    virtual ItemList GetItems() const = 0;
    /// These operations apply to the whole amount or not at all.
    virtual bool CanAdd(const Item& item) const = 0;
    virtual bool CanRemove(const Item& item) const = 0;
    virtual bool Add(const Item& item) = 0;
    virtual bool Remove(const Item& item) = 0;
    virtual void Clear() = 0;
};

/// Registry of external storages. The inventory offers every item to them first. An amount is never split: it goes to
/// or comes from the first storage that can handle all of it.
class ExternalStorageManager {
public:
    static void Reset() { storages.clear(); }

    /// Raised when a storage changes on its own, rather than through the operations below.
    static StaticEvent<const Item&> OnElementAdded, OnElementRemoved;

    /// Adding or removing a storage reports its contents as added or removed.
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
