#pragma once

#include <vector>

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Engine {
class SortGroup;
}

namespace Tolvar::SDK {

/// Sorts the SortGroups under its children, one per child, by their depth in front of the camera. Its own object acts
/// as a group while there are any.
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
