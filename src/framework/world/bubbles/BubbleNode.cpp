/*
 * Manages the competing bubble groups of one object so that a single group is active at a time.
 * Groups are created inactive; each addition or removal leads to UpdateVisibility, which picks the
 * winner and switches the objects. A group reports its own end through NoteRemoved. Hiding is
 * separate: it switches the whole node's object and leaves the choice of group alone.
 */
#include "world/bubbles/BubbleNode.h"

#include "engine/types/Enumeration.h"
#include "world/bubbles/Bubbles.h"

namespace Tolvar::SDK {

void BubbleNode::Describe(TypeBuilder<BubbleNode>& type) {
    type.Base<Component>()
        .Operation("SetHidden", &BubbleNode::SetHidden)
        .Operation("UpdateHidden", &BubbleNode::UpdateHidden)
        .Operation("HideStuff", &BubbleNode::HideStuff);
}

// Groups --------------------------------------------------------------------------------------------------------------

OwnerKey BubbleNode::KeyOf(BubbleType type) {
    // Joins the enumeration's name and the number, so enumerators with equal values share one
    // group.
    return std::string(Enumeration::Of<BubbleType>().Name()) + std::to_string(static_cast<int>(type));
}

BubbleGroup& BubbleNode::GroupAdd(const OwnerKey& key, int priority) {
    if (const Ref<BubbleGroup> old = GroupFind(key)) {
        std::erase(groups, old);  // erase first, so that no other group is shown in between
        old->RemoveGroupForced();
    }
    SceneObject& object = SceneObject::Create("bubbles", &GetObject());
    // Inactive before the group is added, so that the group first appears when UpdateVisibility
    // chooses it, with its key and priority already set.
    object.SetActive(false);
    auto& group = object.Add<BubbleGroup>();
    group.owner = this;
    group.key = key;
    group.priority = priority;
    groups.emplace_back(&group);
    UpdateVisibility();
    return group;
}

BubbleGroup& BubbleNode::GroupFindOrAdd(const OwnerKey& key, int priority) {
    const Ref<BubbleGroup> found = GroupFind(key);
    return found ? *found : GroupAdd(key, priority);
}

Ref<BubbleGroup> BubbleNode::GroupFind(const OwnerKey& key) const {
    const auto found =
        std::ranges::find_if(groups, [&](const Ref<BubbleGroup>& group) { return group && group->Key() == key; });
    return found != groups.end() ? *found : nullptr;
}

RoutineRef<> BubbleNode::GroupRemove() { return groupActive ? groupActive->RemoveGroup() : RoutineRef<>(); }

RoutineRef<> BubbleNode::GroupRemove(const OwnerKey& key, float delay, float animationDelay) {
    const Ref<BubbleGroup> group = GroupFind(key);
    return group ? group->RemoveGroup(delay, animationDelay) : RoutineRef<>();
}

RoutineRef<> BubbleNode::GroupRemoveAll(float delay, float animationDelay) {
    RoutineRef<> running;
    // Iterates over a copy, because a group that ends immediately erases itself from the list. The
    // groups all get the same delay, so they leave in parallel.
    for (const Ref<BubbleGroup>& group : std::vector(groups)) {
        const RoutineRef<> wayOut = group ? group->RemoveGroup(delay, animationDelay) : RoutineRef<>();
        if (wayOut.IsRunning()) running = wayOut;
    }
    return running;
}

void BubbleNode::NoteRemoved(BubbleGroup& group) {
    // Nothing is erased for a group that GroupAdd is replacing, so the choice waits until the new
    // group is in the list.
    if (std::erase(groups, &group) != 0) UpdateVisibility();
}

void BubbleNode::UpdateVisibility() {
    Ref<BubbleGroup> best;
    for (const Ref<BubbleGroup>& group : groups) {
        // The >= lets a later group win a tie: of the priorities 1, 3, 3 and 2, the second 3 is
        // chosen.
        if (group && (!best || group->Priority() >= best->Priority())) best = group;
    }
    if (best == groupActive) return;
    // Stored before any object is switched, so that listeners calling back into the node see the
    // new choice.
    const Ref<BubbleGroup> before = std::exchange(groupActive, best);
    if (before) before->GetObject().SetActive(false);
    // Listeners may have changed the groups.
    if (best && best == groupActive) best->GetObject().SetActive(true);
}

// Visibility ----------------------------------------------------------------------------------------------------------

void BubbleNode::SetHidden(bool isHidden) {
    if (isHidden) OnHidden.RaiseOnce();
    GetObject().SetActive(!isHidden && !isHiddenForGood);
}

void BubbleNode::HideForGood() {
    // Must be set before the call; from then on SetHidden(false) also leaves the object inactive.
    isHiddenForGood = true;
    SetHidden(true);
}

void BubbleNode::UpdateHidden() { SetHidden(Bubbles::AreHidden()); }

}  // namespace Tolvar::SDK
