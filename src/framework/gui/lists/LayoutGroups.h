#pragma once

#include "core/Core.h"
#include "engine/canvas/Grid.h"
#include "engine/canvas/Row.h"

namespace Tolvar::SDK {

/// A row without spacing whose flexible children share a whole number of tiles, so that a repeating picture isn't cut.
class TiledLayoutGroup final : public Row {
public:
    enum class PreferedRounding { Round, Floor, Ceil };

    static void Describe(TypeBuilder<TiledLayoutGroup>& type);
    void OnCreate() override { SetSizes(true, false); }

private:
    void Arrange(Axis axis) override;

    float tileSize = 45, totalSizeOffset = 0;
    PreferedRounding rounding = PreferedRounding::Round;
};

/// A flexible element whose minimum width is the whole number of tiles that covers the space left by its siblings.
class TiledLayoutElement final : public LayoutItem {
public:
    static void Describe(TypeBuilder<TiledLayoutElement>& type);

    LayoutWish Wish(Axis axis) const override;

private:
    Ref<Rect> parent;
    float tileSize = 30, totalSiblingSize = 30;
    mutable float lastKnownSize = 0;
};

/// Gives each child the position and rotation of a marker. Surplus children share the last marker.
class FixedLayoutGroup final : public LayoutGroup {
public:
    static void Describe(TypeBuilder<FixedLayoutGroup>& type);

private:
    LayoutWish Measure(Axis) override { return {}; }
    void Arrange(Axis axis) override;

    std::vector<Ref<SceneObject>> positions;
};

/// A grid whose cells and spacing scale with its rectangle. They have their stated size when it is `presetSize`.
class FlexibleGridLayoutGroup final : public Grid {
public:
    static void Describe(TypeBuilder<FlexibleGridLayoutGroup>& type);

private:
    Vec2 CellSize() const override { return SizeFromPreset(Grid::CellSize()); }
    Vec2 Spacing() const override { return SizeFromPreset(Grid::Spacing()); }
    Vec2 SizeFromPreset(Vec2 size) const;

    Vec2 presetSize;  // an axis with 0 isn't scaled
};

/// A row that is bent into an arc and fanned out like a hand of cards. Both effects grow with the number of children.
class CurvedLayout final : public Row {
public:
    static void Describe(TypeBuilder<CurvedLayout>& type);

private:
    void Arrange(Axis axis) override;

    Vec2 curveOffset;
    float rotation = 0;
};

}  // namespace Tolvar::SDK
