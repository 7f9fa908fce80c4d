/*
 * Keeps a row of bubbles laid out and decides when the row ends. Adding or losing a bubble sets a
 * flag, and one layout pass at the end of the frame serves all the changes; becoming visible
 * applies a pending pass at once. Removal sends the bubbles away in a staggered order, and the
 * group goes when it is empty. The ways of ending it meet in Go, which informs listeners and the
 * owning node once.
 */
#include "world/bubbles/BubbleGroup.h"

#include "world/bubbles/Bubbles.h"

namespace Tolvar::SDK {

void BubbleGroup::Describe(TypeBuilder<BubbleGroup>& type) { type.Base<Component>(); }

// Contents ------------------------------------------------------------------------------------------------------------

SceneObject& BubbleGroup::Copy(const Bubble& prefab) {
    SceneObject& copy = prefab.GetObject().Copy(&GetObject());
    copy.SetLocalPosition({});
    copy.SetLocalRotation({});
    return copy;
}

void BubbleGroup::Adopt(Bubble& bubble) {
    SceneObject& object = bubble.GetObject();
    object.SetActive(false);
    // The old group closes the gap, and goes if it is now empty. If the old group is this one,
    // this step keeps the bubble from being listed twice.
    if (const Ref<BubbleGroup> before = bubble.owner) before->NoteGone(bubble);
    if (object.Parent() != &GetObject()) {
        object.SetParent(&GetObject(), SceneObject::Keep::LocalPlace);
        object.SetLocalPosition({});
        object.SetLocalRotation({});
    }
    isRemoved = false;
    bubble.owner = this;
    bubbles.emplace_back(&bubble);
    bubble.Show();
    UpdatePositionsDelayed();
}

void BubbleGroup::ClearBubbles() {
    // Works on a copy, because a bubble that leaves is erased from the list during the loop.
    for (const Ref<Bubble>& bubble : std::vector(bubbles)) {
        if (bubble) bubble->Remove();
    }
}

// The group is destroyed after its last bubble, unless another is added by the end of the frame.
void BubbleGroup::NoteGone(const Bubble& bubble) {
    std::erase(bubbles, &bubble);
    if (isGone) return;
    // During a removal the remaining bubbles keep their places instead of closing up after each
    // one that leaves.
    if (!isRemoved) UpdatePositionsDelayed();
    if (bubbles.empty() && Bubbles::Instance()) Bubbles::Instance()->Start(GoUnlessFilled(this));
}

// Takes a Ref and tests it after the wait, because the group may have been destroyed in the
// meantime.
Routine<> BubbleGroup::GoUnlessFilled(Ref<BubbleGroup> group) {
    co_await EndOfFrame();
    if (group && group->bubbles.empty()) group->Go();
}

// A bubble delays the next one only if its own removal takes time. With the defaults, three such
// bubbles start at 0, 0.1 and 0.2 seconds. The returned handle belongs to the last of them.
RoutineRef<> BubbleGroup::RemoveGroup(float delay, float animationDelay) {
    isRemoved = true;
    UpdatePositions();
    RoutineRef<> last;
    for (const Ref<Bubble>& bubble : std::vector(bubbles)) {
        if (!bubble) continue;
        const RoutineRef<> wayOut = bubble->Remove(delay);
        if (!wayOut.IsRunning()) continue;
        last = wayOut;
        delay += animationDelay;
    }
    if (!last.IsRunning()) Go();
    return last;
}

void BubbleGroup::RemoveGroupForced() {
    Go();
    GetObject().DestroyNow();
}

void BubbleGroup::Go() {
    // The flag is set before anyone is told, so a listener that removes the group again, or the
    // later OnDestroy, does nothing here.
    if (std::exchange(isGone, true)) return;
    OnRemove.Raise(*this);
    if (owner) owner->NoteRemoved(*this);
    GetObject().Destroy();
}

// Layout --------------------------------------------------------------------------------------------------------------

void BubbleGroup::SetBubblePositions(PositionCalculator calculator) {
    positionCalculator = std::move(calculator);
    UpdatePositionsDelayed();
}

BubblePlace BubbleGroup::GetBubblePosition(int index, int count) const {
    return positionCalculator ? positionCalculator(index, count) : Bubbles::CalculateBubblePosition(index, count);
}

void BubbleGroup::UpdatePositionsDelayed() {
    if (!std::exchange(requireUpdate, true)) Start(UpdateAtEndOfFrame());
}

Routine<> BubbleGroup::UpdateAtEndOfFrame() {
    co_await EndOfFrame();
    UpdatePositions();
}

void BubbleGroup::UpdatePositions(bool isInstant) {
    // Whoever comes first clears the flag: the delayed routine, OnEnable or RemoveGroup. The
    // others then find nothing to do.
    if (!std::exchange(requireUpdate, false)) return;
    for (int i = 0; i < Count(); ++i) {
        const Ref<Bubble>& bubble = bubbles[static_cast<size_t>(i)];
        if (!bubble) continue;
        const BubblePlace place = GetBubblePosition(i, Count());
        if (isInstant) {
            bubble->PutAt(place);
        } else {
            bubble->MoveTo(place);
        }
    }
}

// Compensates for the parent's scale, so that all groups appear the same size.
void BubbleGroup::OnViewUpdate() {
    const SceneObject& parent = *GetObject().Parent();
    const float wanted = Bubbles::GetBubblesScale();
    if (wanted == scale && parent.PlaceVersion() == scaledAt) return;
    scale = wanted;
    scaledAt = parent.PlaceVersion();
    const Vec3 around = parent.Scale();
    // Avoids a division by zero. The next attempt comes when the parent's transform or the wanted
    // scale changes.
    if (around.x == 0 || around.y == 0 || around.z == 0) return;
    // With a wanted scale of 1.5 under a parent scaled by 2, the local scale is 0.75.
    GetObject().SetLocalScale({scale / around.x, scale / around.y, scale / around.z});
}

void BubbleGroup::OnEnable() {
    UpdatePositions(true);
    OnShow.Raise(*this);
}

void BubbleGroup::OnDisable() { OnHide.Raise(*this); }

void BubbleGroup::OnDestroy() { Go(); }

}  // namespace Tolvar::SDK
