/*
 * Sizes and places children one axis per call, building on the row, grid and group bases. The
 * tiled types act on the horizontal axis and fall back to their base otherwise; the others take
 * positions from markers, scale a grid with its rectangle or bend a finished row. Describe() binds
 * the data fields that steer this, so zero sizes and empty lists are handled where they are used.
 */
#include "gui/lists/LayoutGroups.h"

#include "engine/math/Rounding.h"

namespace Tolvar::SDK {

void TiledLayoutGroup::Describe(TypeBuilder<TiledLayoutGroup>& type) {
    type.Base<Row>()
        .Field("TileSize", &TiledLayoutGroup::tileSize)
        .Field("TotalSizeOffset", &TiledLayoutGroup::totalSizeOffset)
        .Field("Rounding", &TiledLayoutGroup::rounding);
}

// Splits the width into whole tiles for flexible children and stretches preferred widths over the
// remainder. With width 400, preferred 200, no padding or offset and tiles of 45, room is 4.44,
// Round gives 4 tiles or 180, and stretch is 220 / 200 = 1.1.
void TiledLayoutGroup::Arrange(Axis axis) {
    const auto [minimum, preferred, flexible] = Wish(axis);
    const float width = Length(axis), content = preferred - PaddingOf(axis);
    if (axis == Axis::Vertical || tileSize <= 0 || content <= 0) return Row::Arrange(axis);

    const float room = (width - preferred) / tileSize;
    const float tiles = rounding == PreferedRounding::Floor  ? std::floor(room)
                        : rounding == PreferedRounding::Ceil ? std::ceil(room)
                                                             : RoundEven(room);
    const float tiled = std::max(tiles * tileSize + totalSizeOffset, 0.0f);
    float stretch = (width - tiled - PaddingOf(axis)) / content;
    // Without tiles, a narrow row is already shrunk by toPreferred; a stretch below 1 would shrink
    // it twice.
    if (tiled <= 0) stretch = std::max(stretch, 1.0f);
    // Equal minimum and preferred widths would divide by zero. The 0 leaves children at their
    // minimum, unstretched.
    const float toPreferred = preferred != minimum ? Clamp01((width - minimum) / (preferred - minimum)) : 0;
    const float toFlexible = room > 0 && flexible > 0 ? tiled / flexible : 0;

    float place = flexible == 0 && room > 0
                      ? Start(axis, content)
                      : PaddingBefore(axis) - AlignmentAlong(axis) * tileSize * (std::max(tiles, 0.0f) - room);
    for (const Child& child : Children()) {
        const LayoutWish& wish = child.wish;
        const float length = Lerp(wish.minimum, wish.preferred * stretch, toPreferred) + toFlexible * wish.flexible;
        Put(child, axis, place, length);
        place += length;
    }
}

void TiledLayoutElement::Describe(TypeBuilder<TiledLayoutElement>& type) {
    type.Base<LayoutItem>()
        .Field("parent", &TiledLayoutElement::parent)
        .Field("tileSize", &TiledLayoutElement::tileSize)
        .Field("totalSiblingSize", &TiledLayoutElement::totalSiblingSize);
}

LayoutWish TiledLayoutElement::Wish(Axis axis) const {
    LayoutWish wish = LayoutItem::Wish(axis);
    if (axis == Axis::Vertical || wish.flexible <= 0 || tileSize <= 0) return wish;
    // The last positive parent width is remembered, so the wish stays stable while the parent is
    // null or has no width.
    if (parent && parent->Size().x > 0) lastKnownSize = parent->Size().x;
    // A width of 200 less 30 for siblings leaves 170; with tiles of 30 that is 5.67, rounded up to
    // 6 tiles or 180.
    wish.minimum = tileSize * std::ceil((lastKnownSize - totalSiblingSize) / tileSize);
    return wish;
}

void FixedLayoutGroup::Describe(TypeBuilder<FixedLayoutGroup>& type) {
    type.Base<LayoutGroup>().Field("Positions", &FixedLayoutGroup::positions);
}

void FixedLayoutGroup::Arrange(Axis axis) {
    // A marker sets both axes at once, so one pass is enough. The empty check also keeps size() -
    // 1 from wrapping around.
    if (axis == Axis::Horizontal || positions.empty()) return;
    for (size_t i = 0; i < Children().size(); ++i) {
        const Ref<SceneObject>& marker = positions[std::min(i, positions.size() - 1)];
        if (!marker) continue;
        Children()[i].rect->GetObject().SetPosition(marker->Position());
        Children()[i].rect->GetObject().SetRotation(marker->Rotation());
    }
}

void FlexibleGridLayoutGroup::Describe(TypeBuilder<FlexibleGridLayoutGroup>& type) {
    type.Base<Grid>().Field("presetSize", &FlexibleGridLayoutGroup::presetSize);
}

// With a preset width of 400 and an actual width of 600, a cell of 100 becomes 150. Spacing takes
// the same factor, so proportions hold.
Vec2 FlexibleGridLayoutGroup::SizeFromPreset(Vec2 size) const {
    if (presetSize.x > 0) size.x *= Length(Axis::Horizontal) / presetSize.x;
    if (presetSize.y > 0) size.y *= Length(Axis::Vertical) / presetSize.y;
    return size;
}

void CurvedLayout::Describe(TypeBuilder<CurvedLayout>& type) {
    type.Base<Row>().Field("CurveOffset", &CurvedLayout::curveOffset).Field("Rotation", &CurvedLayout::rotation);
}

void CurvedLayout::Arrange(Axis axis) {
    // The straight row must come first, because the bend is added to its positions.
    Row::Arrange(axis);
    const auto count = static_cast<float>(Children().size());
    for (size_t i = 0; i < Children().size(); ++i) {
        Rect& rect = *Children()[i].rect;
        // Angles run from 0 to Pi. Three children with a curve offset of 10 move by -15, 15 and
        // -15, and a rotation of 5 turns them by 15, 0 and -15 degrees. A lone child gets Pi / 2,
        // which leaves it practically upright.
        const float angle = count > 1 ? Pi * static_cast<float>(i) / (count - 1) : Pi / 2;
        Vec2 position = rect.AnchoredPosition();
        if (count > 1) position.*Along(axis) += (std::sin(angle) - 0.5f) * curveOffset.*Along(axis) * count;
        rect.SetAnchoredPosition(position);
        rect.GetObject().SetLocalRotation(Quaternion::Euler({0, 0, std::cos(angle) * rotation * count}));
    }
}

}  // namespace Tolvar::SDK
