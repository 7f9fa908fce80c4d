#pragma once

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Engine {
class Drawable;
class SortGroup;
}  // namespace Engine

namespace Tolvar::SDK {

/// Lets a clip animate its object's sorting order, by converting a float field to the integer order.
class AnimatableSortingOrder final : public Component {
public:
    static void Describe(TypeBuilder<AnimatableSortingOrder>& type);

    void OnCreate() override;
    void OnLateUpdate() override;

private:
    Ref<Drawable> renderer;
    Ref<SortGroup> group;
    float sortingLayer = 0;  // the sorting order, despite its name; initially the object's own
};

}  // namespace Tolvar::SDK
