#pragma once

#include "engine/canvas/Writing.h"
#include "engine/events/Subscriptions.h"
#include "land/areas/Area.h"
#include "land/areas/AreaBorders.h"

namespace Engine {
class Image;
}

namespace Tolvar::SDK {

/// Dressing that fits itself to an area. An area initialises those below its object when it starts.
class AreaPrefab : public Component {
public:
    static void Describe(TypeBuilder<AreaPrefab>& type);

    void Init(Area& area);

    Ref<Area> Owner;

protected:
    /// Called once `Owner` is set.
    virtual void OnInit() {}
};

/// Lays copies of a border piece along the four edges of its area.
class AreaPrefabBorders final : public AreaPrefab {
public:
    static void Describe(TypeBuilder<AreaPrefabBorders>& type);

private:
    void OnInit() override;
    void LaySide(AreaBorderBase::Side side, Vec3 from, Vec3 to);

    Ref<AreaBorderBase> part;
    float moveInsideDistance = 1;
};

/// Stretches an image over its area, except for a margin of `Spacing` world units.
class AreaPrefabPlane final : public AreaPrefab {
public:
    static void Describe(TypeBuilder<AreaPrefabPlane>& type);

private:
    void OnInit() override;

    Ref<Image> img;
    float spacing = 0;
};

/// A price tag that stands in its area. It shows the sum of the basic prices of what the area costs.
class AreaPrefabTag final : public AreaPrefab {
public:
    static void Describe(TypeBuilder<AreaPrefabTag>& type);

    void Set(Area& area);
    void Apply();

    void OnEnable() override;
    void OnDisable() override { subscriptions.Clear(); }

private:
    void OnInit() override;

    Vec2 position{0.5f, 0.5f}, random;  // the place within the area and its spread, in shares of the area's size
    Ref<Writing> price;

    Subscriptions subscriptions;
};

}  // namespace Tolvar::SDK
