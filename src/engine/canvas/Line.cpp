/*
 * Adds up the children's wishes along the line and takes the largest across it, then divides the
 * real length by the same wishes. Measuring and arranging both go through Asked, so they agree on
 * what a child wants. ArrangeAlong relies on the group's totals from Wish, which include the
 * padding.
 */
#include "engine/canvas/Line.h"

#include <algorithm>

namespace Engine {

namespace {

// Such a child, for example the wrapper of a hidden button, gets no spacing either.
bool AsksForNothing(const LayoutWish& wish) { return wish.preferred <= 0 && wish.flexible <= 0; }

}  // namespace

void Line::Describe(TypeBuilder<Line>& type) {
    type.Base<LayoutGroup>()
        .Field("spacing", &Line::spacing)
        .Field("sizesWidth", &Line::sizesWidth)
        .Field("sizesHeight", &Line::sizesHeight)
        .Field("expandsWidth", &Line::expandsWidth)
        .Field("expandsHeight", &Line::expandsHeight);
}

void Line::SetSizes(bool width, bool height) {
    Set(sizesWidth, width);
    Set(sizesHeight, height);
}

void Line::SetExpands(bool width, bool height) {
    Set(expandsWidth, width);
    Set(expandsHeight, height);
}

LayoutWish Line::Asked(const Child& child, Axis axis) const {
    LayoutWish wish = child.wish;
    // A child that keeps its size asks for exactly its current length. Expanding can still widen
    // its slot, but not the child.
    if (!Sizes(axis)) {
        const float own = child.rect->Size().*Along(axis);
        wish = {own, own, 0};
    }
    if (axis == Axis::Horizontal ? expandsWidth : expandsHeight) wish.flexible = std::max(wish.flexible, 1.0f);
    return wish;
}

LayoutWish Line::Measure(Axis axis) {
    LayoutWish all;
    // Stays 0 until the first child that counts, so spacing falls only between children: 10, 20
    // and 30 with a spacing of 5 make 70.
    float gap = 0;
    for (const Child& child : Children()) {
        const LayoutWish wish = Asked(child, axis);
        if (AsksForNothing(wish)) continue;
        if (axis == direction) {
            all = {all.minimum + gap + wish.minimum, all.preferred + gap + wish.preferred,
                   all.flexible + wish.flexible};
            gap = spacing;
        } else {
            all = {std::max(all.minimum, wish.minimum), std::max(all.preferred, wish.preferred),
                   std::max(all.flexible, wish.flexible)};
        }
    }
    all.minimum += PaddingOf(axis);
    all.preferred += PaddingOf(axis);
    return all;
}

void Line::Arrange(Axis axis) {
    if (axis == direction) {
        ArrangeAlong();
    } else {
        ArrangeAcross(axis);
    }
}

// Two children with minimum 10, preferred 30 and flexible 1 and 3, without padding or spacing, get
// 20 each in a length of 40 (m = 0.5). In a length of 100 they get 40 and 60 (q = 10).
void Line::ArrangeAlong() {
    const auto [minimum, preferred, flexible] = Wish(direction);
    const float length = Length(direction), left = length - preferred;
    // The test avoids a division by zero. Below the total minimum the factor stays 0, so the
    // children keep their minimum and run past the end.
    const float toPreferred = preferred > minimum ? Clamp01((length - minimum) / (preferred - minimum)) : 0;
    const float toFlexible = left > 0 && flexible > 0 ? left / flexible : 0;
    // Alignment matters only if space is left that no child takes; otherwise the children start
    // right after the padding.
    float place =
        left > 0 && flexible == 0 ? Start(direction, preferred - PaddingOf(direction)) : PaddingBefore(direction);
    for (const Child& child : Children()) {
        const LayoutWish wish = Asked(child, direction);
        const float part = Lerp(wish.minimum, wish.preferred, toPreferred) + toFlexible * wish.flexible;
        PutInto(child, direction, place, part);
        if (!AsksForNothing(wish)) place += part + spacing;
    }
}

void Line::ArrangeAcross(Axis axis) {
    const float room = Length(axis) - PaddingOf(axis);
    for (const Child& child : Children()) {
        const LayoutWish wish = Asked(child, axis);
        // In a room of 100, a preferred 60 gives 60, or 100 if flexible. A minimum of 120 wins
        // over the room.
        const float part = std::max(wish.minimum, wish.flexible > 0 ? room : std::min(room, wish.preferred));
        PutInto(child, axis, Start(axis, part), part);
    }
}

// A child of 40 in a slot of 100 starts 30 after the slot does when the alignment is 0.5.
void Line::PutInto(const Child& child, Axis axis, float start, float length) const {
    const float own = Sizes(axis) ? length : child.rect->Size().*Along(axis);
    Put(child, axis, start + (length - own) * AlignmentAlong(axis), own);
}

}  // namespace Engine
