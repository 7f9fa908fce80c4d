#pragma once

#include "itemgui/flights/DropAnimation.h"

namespace Engine {
class SpriteView;
}

namespace Tolvar::SDK {

/// An item that pops out on the map, hops about for a moment, and then flies to its counter in a few pieces.
class DropItemAnimation final : public DropAnimation {
public:
    static void Describe(TypeBuilder<DropItemAnimation>& type);

    void Play(const Ref<ItemData>& item, double count, DisplayType type, const Ref<SceneObject>& from,
              const Ref<SceneObject>& to, const Ref<ResourceIndicator>& indicator) override;

private:
    Routine<> Bounce(int itemId, double count);
    Routine<> Hop(Vec3 baseScale);

    Ref<SpriteView> image;
    bool fixedSize = false;  // else it grows with the amount
    float defaultItemSize = 1;
    double countScaleDivider = 15;  // the amount of the default size
    std::string soundDrop = "pop";
};

}  // namespace Tolvar::SDK
