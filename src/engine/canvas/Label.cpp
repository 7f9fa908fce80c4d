/*
 * Marks both mesh and layout when the writing changes, and reports the text's preferred width and
 * its height at the rectangle's current width.
 */
#include "engine/canvas/Label.h"

#include "engine/canvas/Layout.h"

namespace Engine {

void Label::Describe(TypeBuilder<Label>& type) {
    type.Name("Label").Base<Graphic>();
    DescribeFields(type);
}

void Label::OnWritingChanged() {
    MarkMesh();
    Layout::Mark(GetObject());
}

LayoutWish Label::Wish(Axis axis) const {
    if (axis == Axis::Horizontal) return {0, PreferredWidth(), 0};
    return {0, HeightAt(Rect::Of(&GetObject())->Size().x), 0};
}

}  // namespace Engine
