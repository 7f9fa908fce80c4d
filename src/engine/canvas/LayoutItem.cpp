/*
 * Combines the sizes that an object's components ask for into a single wish per axis. Ordinary
 * sources compete by maximum, and a LayoutItem then replaces individual values. Changes to an item
 * mark the layout, so the wish is asked for again.
 */
#include "engine/canvas/LayoutItem.h"

#include <algorithm>

#include "engine/canvas/Layout.h"

namespace Engine {

void LayoutItem::Describe(TypeBuilder<LayoutItem>& type) {
    type.Name("LayoutItem")
        .Base<Component>()
        .Companion<Rect>()
        .Field("minimum", &LayoutItem::minimum)
        .Field("preferred", &LayoutItem::preferred)
        .Field("flexible", &LayoutItem::flexible)
        .Field("ignored", &LayoutItem::ignored)
        .Field("fitsWidth", &LayoutItem::fitsWidth)
        .Field("fitsHeight", &LayoutItem::fitsHeight);
}

LayoutWish LayoutItem::Wish(Axis axis) const {
    float Vec2::* const along = Along(axis);
    return {minimum.*along, preferred.*along, flexible.*along};
}

void LayoutItem::SetFits(bool width, bool height) {
    // Both flags are set before the layout is marked, so one call covers both axes.
    fitsWidth = width;
    fitsHeight = height;
    NoteChange();
}

LayoutWish LayoutItem::WishOf(const SceneObject& object, Axis axis) {
    // The -1 values mean that nothing is overruled, as in an object without an enabled item.
    LayoutWish wish, overruling{-1, -1, -1};
    for (Component* component : object.Components()) {
        if (!component->IsEnabled()) continue;
        if (const auto* item = Type::Cast<LayoutItem>(component)) {
            // Kept apart from the maximum, so that an item can also lower a size. If there are
            // several enabled items, the last one counts.
            overruling = item->Wish(axis);
        } else if (const auto* source = Type::Cast<ILayoutWish>(component)) {
            const LayoutWish own = source->Wish(axis);
            wish.minimum = std::max(wish.minimum, own.minimum);
            wish.preferred = std::max(wish.preferred, own.preferred);
            wish.flexible = std::max(wish.flexible, own.flexible);
        }
    }
    if (overruling.minimum >= 0) wish.minimum = overruling.minimum;
    if (overruling.preferred >= 0) wish.preferred = overruling.preferred;
    if (overruling.flexible >= 0) wish.flexible = overruling.flexible;
    // Comes after the overrides, since they can break the order: a preferred size of 50 with a
    // minimum of 60 becomes 60.
    wish.preferred = std::max(wish.preferred, wish.minimum);
    return wish;
}

void LayoutItem::OnEnable() { NoteChange(); }
void LayoutItem::OnDisable() { NoteChange(); }
void LayoutItem::NoteChange() { Layout::Mark(GetObject()); }

}  // namespace Engine
