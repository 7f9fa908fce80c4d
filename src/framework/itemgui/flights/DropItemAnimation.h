#pragma once

#include "itemgui/flights/DropAnimation.h"

namespace Engine {
class SpriteView;
}

namespace Tolvar::SDK {

/// Drops an item on the map, bounces it briefly and then flies it to its counter as a few particles.
class DropItemAnimation final : public DropAnimation {
public:
    static void Describe(TypeBuilder<DropItemAnimation>& type);

    void Play(const Ref<ItemData>& item, double count, DisplayType type, const Ref<SceneObject>& from,
              const Ref<SceneObject>& to, const Ref<ResourceIndicator>& indicator) override;

private:
    Routine<> Bounce(int itemId, double count);
    Routine<> Hop(Vec3 baseScale);

    Ref<SpriteView> image;
    bool fixedSize = false;  // If false, the size grows with the amount.
    float defaultItemSize = 1;
    double countScaleDivider = 15;  // The amount that is shown at the default size.
    std::string soundDrop = "pop";
};

}  // namespace Tolvar::SDK
