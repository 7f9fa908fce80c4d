#pragma once

#include "world/bubbles/BubbleGroup.h"

namespace Tolvar::SDK {

/// Holds the bubble groups above one object and shows the one with the highest priority; the newest wins a tie.
class BubbleNode final : public Component {
public:
    static void Describe(TypeBuilder<BubbleNode>& type);

    /// Listeners are called once and then removed.
    Event<> OnHidden;

    // Groups. Keys are unique within a node; the empty key is valid too. ----------------------------------------------

    /// Adds a group, replacing any existing group with the same key.
    BubbleGroup& GroupAdd(const OwnerKey& key = {}, int priority = 0);
    BubbleGroup& GroupAdd(BubbleType key, int priority = 0) { return GroupAdd(KeyOf(key), priority); }
    /// Returns the group with this key, whatever its priority, or adds a new one.
    BubbleGroup& GroupFindOrAdd(const OwnerKey& key = {}, int priority = 0);
    Ref<BubbleGroup> GroupFind(const OwnerKey& key = {}) const;
    Ref<BubbleGroup> GroupFind(BubbleType key) const { return GroupFind(KeyOf(key)); }
    /// Returns the group that is currently shown.
    const Ref<BubbleGroup>& GroupGetActive() const { return groupActive; }
    /// Returns the groups, oldest first.
    const std::vector<Ref<BubbleGroup>>& Groups() const { return groups; }

    /// Removes the group that is shown, or the one with `key`. Returns an empty handle if that finished immediately.
    RoutineRef<> GroupRemove();
    RoutineRef<> GroupRemove(const OwnerKey& key, float delay = 0, float animationDelay = 0.1f);
    RoutineRef<> GroupRemoveAll(float delay = 0, float animationDelay = 0.1f);

    // Visibility -----------------------------------------------------------------------------------------------------

    void SetHidden(bool isHidden);
    /// Hides the node for as long as it exists, whatever `SetHidden` is told later.
    void HideForGood();
    /// Applies the global visibility of bubbles to this node.
    void UpdateHidden();

private:
    friend class BubbleGroup;

    static OwnerKey KeyOf(BubbleType type);
    void HideStuff(bool isVisible) { SetHidden(!isVisible); }
    void NoteRemoved(BubbleGroup& group);
    void UpdateVisibility();

    std::vector<Ref<BubbleGroup>> groups;
    Ref<BubbleGroup> groupActive;
    bool isHiddenForGood = false;
};

}  // namespace Tolvar::SDK
