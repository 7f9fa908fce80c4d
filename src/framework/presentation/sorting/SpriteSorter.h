#pragma once

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

/// Draws the sprites on its object and below in the order in which they stand before the camera, as it was turned when
/// this one was enabled.
class SpriteSorter final : public Component {
public:
    static void Describe(TypeBuilder<SpriteSorter>& type);

    void OnEnable() override { Restart(sorting, Sort()); }
    void OnChildrenChanged() override { Restart(sorting, Sort()); }

private:
    Routine<> Sort();

    RoutineRef<> sorting;
};

}  // namespace Tolvar::SDK
