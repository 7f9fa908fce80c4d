/*
 * Runs a routine that orders the children's sort groups by depth every half second. Enabling and
 * any change of children restart it, because the list of groups, the need for a group on this
 * object and the camera's direction are determined just once per run.
 */
#include "presentation/sorting/SortingGroupSorter.h"

#include "engine/drawing/SortGroup.h"
#include "engine/routines/Wait.h"
#include "presentation/sorting/ViewOrder.h"

namespace Tolvar::SDK {

void SortingGroupSorter::Describe(TypeBuilder<SortingGroupSorter>& type) {
    type.Name("Tolvar.SDK.SortingGroupSorter").Base<Component>();
}

Routine<> SortingGroupSorter::Sort() {
    co_await Frame();  // let the code that adds children set them up first
    const std::vector<Ref<SortGroup>> groups = FindChildGroups();
    const Ref<SortGroup> own = Find<SortGroup>();
    if (!groups.empty() && !own) GetObject().Add<SortGroup>();
    if (groups.empty() && own) own->Destroy();

    // Converted to this object's space, to match the local positions of its direct children.
    const Vec3 towardsCamera = GetObject().Rotation().Inverse() * ViewOrder::Axis();
    while (true) {
        for (const Ref<SortGroup>& group : groups) {
            // The list outlives the wait, so a group may have been destroyed since.
            if (group) group->SetSortingOrder(ViewOrder::Along(towardsCamera, group->GetObject().LocalPosition()));
        }
        co_await Seconds(0.5);
    }
}

std::vector<Ref<SortGroup>> SortingGroupSorter::FindChildGroups() const {
    std::vector<Ref<SortGroup>> groups;
    for (const SceneObject* child : GetObject().Children()) {
        if (const Ref<SortGroup> group = child->FindBelow<SortGroup>()) groups.push_back(group);
    }
    return groups;
}

}  // namespace Tolvar::SDK
