#pragma once

#include <functional>
#include <vector>

#include "gui/lists/GUIItem.h"

namespace Tolvar::SDK {

/// Makes items from a template and keeps them. One whose object is off is free, and is taken before a new one is made.
///
///     rewards->Clear();
///     for (int i = 0; i < count; ++i) rewards->GetItem<IconPrefab>(i)->Init(items[i]);
class GUIList : public Component {
public:
    static void Describe(TypeBuilder<GUIList>& type);

    using Condition = std::function<bool(const GUIItem&)>;

    /// Switches on the item at this position, or makes one behind the last. Its Init is up to the caller. None without
    /// a template; one of another class than T is a mistake that throws.
    template<class T = GUIItem>
    Ref<T> GetItem(int index, bool createIfMissing = true) {
        return As<T>(Take(index, createIfMissing));
    }
    /// The first item that fulfils a condition, or a new one; without a condition the first free one.
    template<class T = GUIItem>
    Ref<T> GetItem(const Condition& condition = {}, bool createIfMissing = true) {
        return As<T>(Take(condition, createIfMissing));
    }

    /// Frees all items.
    void Clear() { Clear(0); }
    /// Frees all but the first ones, which stay as they are. Can make what is lacking of them.
    void Clear(int amount, bool addLacking = false);
    /// Frees one; it moves behind all others.
    void RemoveItem(const Ref<GUIItem>& item);
    void RemoveItem(int position) { RemoveItem((*this)[position]); }

    /// As it is, free or not; none beyond the end.
    Ref<GUIItem> operator[](int position) const;
    /// How many are in use.
    int Count() const;
    /// Those in use, in order.
    template<class T = GUIItem>
    std::vector<Ref<T>> Items() const {
        std::vector<Ref<T>> items;
        for (const Ref<GUIItem>& item : entries) {
            if (IsUsed(item)) items.push_back(As<T>(item));
        }
        return items;
    }

    /// With each item that the list makes.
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
    Ref<SceneObject> grid;  // none: the list's own object
    std::vector<Ref<GUIItem>> entries;
};

}  // namespace Tolvar::SDK
