#pragma once

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

/// Sorts the sprites on its object and descendants by depth, using the camera's direction at the time it is enabled.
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
