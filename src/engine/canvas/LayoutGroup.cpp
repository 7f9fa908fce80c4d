/*
 * Provides what rows, columns and grids share: the list of children to arrange, the padding and
 * alignment arithmetic, and the marking of the layout after changes. Layout fills the list through
 * Collect, and subclasses then get offsets from Start and hand them to Put.
 */
#include "engine/canvas/LayoutGroup.h"

#include "engine/canvas/Layout.h"

namespace Engine {

void Padding::Describe(TypeBuilder<Padding>& type) {
    type.Field("left", &Padding::left)
        .Field("right", &Padding::right)
        .Field("top", &Padding::top)
        .Field("bottom", &Padding::bottom);
}

void LayoutGroup::Describe(TypeBuilder<LayoutGroup>& type) {
    type.Base<Component>()
        .Companion<Rect>()
        .Field("padding", &LayoutGroup::padding)
        .Field("alignment", &LayoutGroup::alignment);
}

void LayoutGroup::OnEnable() { NoteChange(); }
void LayoutGroup::OnDisable() { NoteChange(); }
void LayoutGroup::NoteChange() { Layout::Mark(GetObject()); }

void LayoutGroup::Collect() {
    children.clear();
    for (const SceneObject* child : GetObject().Children()) {
        if (!child->IsActive()) continue;
        const Ref<LayoutItem> item = child->Find<LayoutItem>();
        // An item that is switched off doesn't exclude its object from the group.
        if (item && item->IsEnabled() && item->IsIgnored()) continue;
        if (Rect* rect = Rect::Of(child)) children.push_back({rect, {}});
    }
}

float LayoutGroup::Length(Axis axis) const { return Rect::Of(&GetObject())->Size().*Along(axis); }

float LayoutGroup::PaddingOf(Axis axis) const {
    return axis == Axis::Horizontal ? padding.left + padding.right : padding.top + padding.bottom;
}

float LayoutGroup::AlignmentAlong(Axis axis) const {
    // Relies on the alignments being numbered row by row, three to a row. Value 5 is column 2 and
    // row 1, which gives 1 horizontally and 0.5 vertically.
    const int place = static_cast<int>(alignment);
    return static_cast<float>(axis == Axis::Horizontal ? place % 3 : place / 3) * 0.5f;
}

float LayoutGroup::Start(Axis axis, float length) const {
    // Shares out the free space by the alignment. In a length of 300 with paddings of 10 and 20,
    // centred content of 170 starts at 10 + 100 * 0.5 = 60.
    return PaddingBefore(axis) + (Length(axis) - PaddingOf(axis) - length) * AlignmentAlong(axis);
}

void LayoutGroup::Put(const Child& child, Axis axis, float start, float length) {
    child.rect->SetInset(axis == Axis::Horizontal ? Edge::Left : Edge::Top, start, length);
}

}  // namespace Engine
