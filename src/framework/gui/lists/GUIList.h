#pragma once

#include <functional>
#include <vector>

#include "gui/lists/GUIItem.h"

namespace Tolvar::SDK {

/// A pool of items created from a template. Inactive items are free and are reused before new ones are created.
///
///     rewards->Clear();
///     for (int i = 0; i < count; ++i) rewards->GetItem<IconPrefab>(i)->Init(items[i]);
class GUIList : public Component {
public:
    static void Describe(TypeBuilder<GUIList>& type);

    using Condition = std::function<bool(const GUIItem&)>;

    /// Activates and returns the item at `index`, or appends a new one; the caller must Init it. Returns null if there
    /// is no template, and throws if the item is not a T.
    template<class T = GUIItem>
    Ref<T> GetItem(int index, bool createIfMissing = true) {
        return As<T>(Take(index, createIfMissing));
    }
    /// Returns the first item that matches `condition` (without one, the first free item), or creates a new item.
    template<class T = GUIItem>
    Ref<T> GetItem(const Condition& condition = {}, bool createIfMissing = true) {
        return As<T>(Take(condition, createIfMissing));
    }

    /// Frees all items.
    void Clear() { Clear(0); }
    /// Frees all but the first `amount` items. With `addLacking`, creates items until there are that many.
    void Clear(int amount, bool addLacking = false);
    /// Frees an item and moves it to the end of the list.
    void RemoveItem(const Ref<GUIItem>& item);
    void RemoveItem(int position) { RemoveItem((*this)[position]); }

    /// Returns the item at `position`, whether free or in use, or null if out of range.
    Ref<GUIItem> operator[](int position) const;
    /// Returns the number of items in use.
    int Count() const;
    /// Returns the items in use, in order.
    template<class T = GUIItem>
    std::vector<Ref<T>> Items() const {
        std::vector<Ref<T>> items;
        for (const Ref<GUIItem>& item : entries) {
            if (IsUsed(item)) items.push_back(As<T>(item));
        }
        return items;
    }

    /// Raised for each item that the list creates.
    Event<GUIItem&> OnAddItem;
    Ref<SceneObject> GetPrefab() const;

    void OnDestroy() override { Clear(); }

private:
    template<class T>
    static Ref<T> As(const Ref<GUIItem>& item) {
        if (!item) return {};
        return &dynamic_cast<T&>(*item);
    }
    static bool IsUsed(const Ref<GUIItem>& item);
    Ref<GUIItem> Take(int index, bool createIfMissing);
    Ref<GUIItem> Take(const Condition& condition, bool createIfMissing);
    Ref<GUIItem> CreateItem();

    Ref<GUIItem> prefab;
    Ref<SceneObject> grid;  // parent of the items; if null, this object
    std::vector<Ref<GUIItem>> entries;
};

}  // namespace Tolvar::SDK
