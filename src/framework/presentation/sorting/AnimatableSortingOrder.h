#pragma once

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Engine {
class Drawable;
class SortGroup;
}  // namespace Engine

namespace Tolvar::SDK {

/// Lets a clip change the order in which its object is drawn: clips animate numbers with a fraction, orders have none.
class AnimatableSortingOrder final : public Component {
public:
    static void Describe(TypeBuilder<AnimatableSortingOrder>& type);

    void OnCreate() override;
    void OnLateUpdate() override;

private:
    Ref<Drawable> renderer;
    Ref<SortGroup> group;
    float sortingLayer = 0;  // the order, not the layer; at first the one that the object has
};

}  // namespace Tolvar::SDK
