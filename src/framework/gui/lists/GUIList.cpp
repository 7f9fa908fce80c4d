/*
 * Hands out list items from a pool, copying the template only when no existing entry fits. Both
 * Take overloads find or create an entry and activate it, leaving Init to the caller. Clear and
 * RemoveItem call Deinit and deactivate items instead of destroying them, so the objects stay in
 * `entries` for the next request.
 */
#include "gui/lists/GUIList.h"

#include <algorithm>

#include "engine/canvas/Rect.h"

namespace Tolvar::SDK {

void GUIList::Describe(TypeBuilder<GUIList>& type) {
    type.Name("GUIList").Base<Component>().Field("prefab", &GUIList::prefab).Field("grid", &GUIList::grid);
}

// An item that was initialised but not yet activated also counts as used.
bool GUIList::IsUsed(const Ref<GUIItem>& item) {
    return item && (item->GetObject().IsActive() || item->IsInitialized());
}

Ref<GUIItem> GUIList::operator[](int position) const {
    // A negative position becomes a huge unsigned number, so the single comparison below rejects
    // it too.
    const auto place = static_cast<size_t>(position);
    return place < entries.size() ? entries[place] : nullptr;
}

int GUIList::Count() const {
    return static_cast<int>(
        std::ranges::count_if(entries, [](const Ref<GUIItem>& item) { return item && item->GetObject().IsActive(); }));
}

Ref<SceneObject> GUIList::GetPrefab() const { return prefab ? &prefab->GetObject() : nullptr; }

Ref<GUIItem> GUIList::CreateItem() {
    if (!prefab) return {};
    SceneObject& object = prefab->GetObject().Copy(grid ? grid.Get() : &GetObject());
    object.SetLocalPosition({});
    object.SetLocalScale({1, 1, 1});
    const Ref<GUIItem> item = object.Find<GUIItem>();
    // The item joins the list before it is activated and announced, so code that runs in response
    // already finds it there.
    entries.push_back(item);
    object.SetActive(true);
    OnAddItem.Raise(*item);
    return item;
}

// A missing index appends just one item, whatever the index. Asking for 0, 1, 2 in turn after
// Clear keeps indices and positions equal.
Ref<GUIItem> GUIList::Take(int index, bool createIfMissing) {
    Ref<GUIItem> item = (*this)[index];
    if (!item && createIfMissing) item = CreateItem();
    if (!item) return {};
    item->index = index;
    item->GetObject().SetActive(true);
    return item;
}

Ref<GUIItem> GUIList::Take(const Condition& condition, bool createIfMissing) {
    // A condition replaces the check for a free item, so it can also match one in use.
    const auto fits = [&](const Ref<GUIItem>& item) {
        return item && (condition ? condition(*item) : !item->GetObject().IsActive());
    };
    const auto found = std::ranges::find_if(entries, fits);
    Ref<GUIItem> item = found != entries.end() ? *found : createIfMissing ? CreateItem() : nullptr;
    if (!item) return {};
    item->index = 0;
    item->GetObject().SetActive(true);
    return item;
}

void GUIList::RemoveItem(const Ref<GUIItem>& item) {
    if (!item) return;
    if (item->GetObject().IsActive()) {
        item->Deinit();
        item->GetObject().SetActive(false);
    }
    const auto place = std::ranges::find(entries, item);
    if (place == entries.end()) return;
    // Removing B from A, B, C, D gives A, C, D, B: the others keep their order.
    std::rotate(place, place + 1, entries.end());
    // Move it in the layout as well, because it may be reused as the last item.
    if (entries.size() > 1) item->GetObject().SetSiblingIndex(entries.end()[-2]->GetObject().SiblingIndex());
}

void GUIList::Clear(int amount, bool addLacking) {
    // Dropping null entries first lets the loop dereference each item and makes `amount` count
    // existing ones only.
    std::erase_if(entries, [](const Ref<GUIItem>& item) { return !item; });
    // Counting by index stays valid if a handler of Deinit adds items, which could invalidate
    // iterators.
    for (int i = 0; i < static_cast<int>(entries.size()); ++i) {
        const Ref<GUIItem> item = entries[static_cast<size_t>(i)];
        if (i >= amount && IsUsed(item)) item->Deinit();
        item->GetObject().SetActive(i < amount);
    }
    // CreateItem returns null without a template, which ends the loop instead of repeating it
    // forever.
    while (addLacking && static_cast<int>(entries.size()) < amount && CreateItem()) {
    }
}

}  // namespace Tolvar::SDK
