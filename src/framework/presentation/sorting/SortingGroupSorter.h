#pragma once

#include <vector>

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Engine {
class SortGroup;
}

namespace Tolvar::SDK {

/// Draws the groups below its object, one of each child, in the order in which they stand before the camera. Its object
/// is a group itself as long as there are any.
class SortingGroupSorter final : public Component {
public:
    static void Describe(TypeBuilder<SortingGroupSorter>& type);

    void OnEnable() override { Restart(sorting, Sort()); }
    void OnChildrenChanged() override { Restart(sorting, Sort()); }

private:
    Routine<> Sort();
    std::vector<Ref<SortGroup>> FindChildGroups() const;

    RoutineRef<> sorting;
};

}  // namespace Tolvar::SDK
