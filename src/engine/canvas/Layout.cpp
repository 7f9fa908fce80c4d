/*
 * Gathers rectangles with an outdated layout or size in one shared list and works through it in
 * rounds. A round arranges the listed rectangles and then raises their resize events, and whatever
 * those steps list is left for the next round. Arranging measures from the children up and places
 * from the parent down, first for widths and then for heights. Rebuild goes by the flags in an
 * object's subtree instead of the list.
 */
#include "engine/canvas/Layout.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/LayoutGroup.h"
#include "engine/log/Log.h"

namespace Engine {

namespace {

// Limits layouts and resize handlers that keep marking each other. Entries left after the last
// round stay listed for the next run.
constexpr int MostRounds = 10;

std::vector<Ref<Rect>>& Marked() {
    // The list is never destroyed, so it can still be used while other static objects are being
    // torn down.
    static auto* marked = new std::vector<Ref<Rect>>;
    return *marked;
}

LayoutGroup* GroupOf(const SceneObject& object) {
    const Ref<LayoutGroup> group = object.Find<LayoutGroup>();
    return group && group->IsEnabled() ? group.Get() : nullptr;
}

bool Fits(const SceneObject& object, Axis axis) {
    const Ref<LayoutItem> item = object.Find<LayoutItem>();
    return item && item->IsEnabled() && item->Fits(axis);
}

bool IsIgnored(const SceneObject& object) {
    const Ref<LayoutItem> item = object.Find<LayoutItem>();
    return item && item->IsEnabled() && item->IsIgnored();
}

}  // namespace

// Marks ---------------------------------------------------------------------------------------------------------------

void Layout::List(Rect& rect) {
    // Keeps a rectangle from being listed twice. RunRound clears the flag when it takes the entry.
    if (rect.isListed) return;
    rect.isListed = true;
    Marked().emplace_back(&rect);
}

// Mark the outermost enclosing group, because the sizes inside it depend on each other. A group doesn't arrange a child
// that it ignores, so the search ends there.
void Layout::Mark(SceneObject& object) {
    const bool arrangesItself =
        GroupOf(object) != nullptr || Fits(object, Axis::Horizontal) || Fits(object, Axis::Vertical);
    // This stays null if the object neither arranges nor fits itself and no group holds it. There
    // is nothing to lay out then.
    SceneObject* outermost = arrangesItself ? &object : nullptr;
    SceneObject* inner = &object;
    for (SceneObject* above = object.Parent(); above != nullptr && GroupOf(*above) != nullptr && !IsIgnored(*inner);
         above = above->Parent()) {
        outermost = inner = above;
    }
    Rect* rect = Rect::Of(outermost);
    if (rect == nullptr) return;
    // The flag matters besides the list, because RebuildMarkedBelow finds its work by it alone.
    rect->layoutIsOld = true;
    List(*rect);
}

void Layout::NoteResized(Rect& rect) {
    rect.isResized = true;
    // A new size upsets the layout only where a group divides that size among children.
    rect.layoutIsOld |= GroupOf(rect.GetObject()) != nullptr;
    if (rect.layoutIsOld || rect.OnResized) List(rect);
}

void Layout::NoteEnabled(Rect& rect) {
    // RunRound drops inactive rectangles from the list but leaves these flags set, so the pending
    // work is picked up here.
    if (rect.layoutIsOld || rect.isResized) List(rect);
    if (SceneObject* parent = rect.GetObject().Parent(); parent != nullptr && GroupOf(*parent) != nullptr)
        Mark(*parent);
}

void Layout::NoteDisabled(Rect& rect) {
    SceneObject* parent = rect.GetObject().Parent();
    // If the parent is inactive too, its layout can wait.
    if (parent != nullptr && parent->IsActiveInScene() && GroupOf(*parent) != nullptr) Mark(*parent);
}

// Arranging -----------------------------------------------------------------------------------------------------------

void Layout::RunMarked() {
    for (int round = 0; round < MostRounds && RunRound(); ++round) {
    }
}

bool Layout::RunRound() {
    static std::vector<Ref<Rect>> round;
    round.clear();
    // Swapping leaves an empty list for marks made during this round, so the loops below never
    // walk a vector that is growing.
    round.swap(Marked());
    bool changed = false;
    for (const Ref<Rect>& rect : round) {
        if (!rect) continue;
        rect->isListed = false;
        if (!rect->GetObject().IsActiveInScene()) continue;  // it is listed again when enabled
        if (const Ref<Canvas> canvas = Canvas::Around(rect->GetObject()); canvas && !canvas->IsOn()) {
            // Listing it again without setting `changed` lets RunMarked stop once only such
            // entries remain.
            List(*rect);
            continue;
        }
        changed = true;
        if (rect->layoutIsOld) Guard(rect.Get(), [&] { Arrange(*rect); });
    }
    // Events wait until the whole round is arranged. A rectangle that was listed again meanwhile
    // may still change, so its event is put off to a later round.
    for (const Ref<Rect>& rect : round) {
        if (!rect || rect->isListed || !rect->isResized) continue;
        // Cleared before the event, so that a resize made by a handler is noted anew.
        rect->isResized = false;
        Guard(rect.Get(), [&] { rect->OnResized.Raise(); });
    }
    return changed;
}

void Layout::Arrange(Rect& rect) {
    rect.layoutIsOld = false;
    // Each axis is finished for the whole subtree before the next begins. Measuring both first
    // would give labels and grids heights for outdated widths.
    for (const Axis axis : {Axis::Horizontal, Axis::Vertical}) {
        Measure(rect, axis);
        Place(rect, axis);
    }
}

LayoutWish Layout::Measure(Rect& rect, Axis axis) {
    if (LayoutGroup* group = GroupOf(rect.GetObject())) {
        // The horizontal pass always comes first, so the vertical one can reuse the collected
        // children.
        if (axis == Axis::Horizontal) group->Collect();
        for (LayoutGroup::Child& child : group->children) child.wish = Measure(*child.rect, axis);
        // Stored before WishOf runs, which reads it back through the group's Wish.
        group->wishes[static_cast<int>(axis)] = group->Measure(axis);
    }
    const LayoutWish wish = LayoutItem::WishOf(rect.GetObject(), axis);
    // If a parent group puts this rectangle afterwards, the length from the group replaces this
    // one.
    if (Fits(rect.GetObject(), axis)) rect.Resize(axis, wish.preferred);
    return wish;
}

void Layout::Place(Rect& rect, Axis axis) {
    LayoutGroup* group = GroupOf(rect.GetObject());
    if (group == nullptr) return;
    // The group goes before its descendants, since a nested group divides the length it receives
    // here.
    group->Arrange(axis);
    for (const LayoutGroup::Child& child : group->Children()) Place(*child.rect, axis);
    // Marks made during this layout were caused by it and can be dropped.
    rect.layoutIsOld = false;
}

void Layout::Rebuild(SceneObject& object) {
    // The object itself is arranged even if it isn't marked. The rounds after that handle only
    // marked rectangles in its subtree.
    if (Rect* rect = Rect::Of(&object)) Arrange(*rect);
    for (int round = 0; round < MostRounds && RebuildMarkedBelow(object); ++round) {
    }
}

bool Layout::RebuildMarkedBelow(SceneObject& object) {
    bool changed = false;
    if (Rect* rect = Rect::Of(&object); rect != nullptr && rect->layoutIsOld) {
        Arrange(*rect);
        changed = true;
    }
    // `|=` evaluates its right side even when `changed` is already true, so no child is skipped.
    for (SceneObject* child : object.Children()) changed |= RebuildMarkedBelow(*child);
    return changed;
}

void Layout::Reset() { Marked().clear(); }

}  // namespace Engine
