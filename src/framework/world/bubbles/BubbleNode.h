#pragma once

#include "world/bubbles/BubbleGroup.h"

namespace Tolvar::SDK {

/// Holds the groups of bubbles above one thing, and shows the most important; of several, the newest.
class BubbleNode final : public Component {
public:
    static void Describe(TypeBuilder<BubbleNode>& type);

    /// Heard once.
    Event<> OnHidden;

    // Groups. Each has a key on its node, or is the one without. ------------------------------------------------------

    /// In place of an older one of that key.
    BubbleGroup& GroupAdd(const OwnerKey& key = {}, int priority = 0);
    BubbleGroup& GroupAdd(BubbleType key, int priority = 0) { return GroupAdd(KeyOf(key), priority); }
    /// The one that is there, whatever its priority, or a new one.
    BubbleGroup& GroupFindOrAdd(const OwnerKey& key = {}, int priority = 0);
    Ref<BubbleGroup> GroupFind(const OwnerKey& key = {}) const;
    Ref<BubbleGroup> GroupFind(BubbleType key) const { return GroupFind(KeyOf(key)); }
    /// The shown one.
    const Ref<BubbleGroup>& GroupGetActive() const { return groupActive; }
    /// The oldest first.
    const std::vector<Ref<BubbleGroup>>& Groups() const { return groups; }

    /// The shown one. As in BubbleGroup, handles are empty when all is done.
    RoutineRef<> GroupRemove();
    RoutineRef<> GroupRemove(const OwnerKey& key, float delay = 0, float animationDelay = 0.1f);
    RoutineRef<> GroupRemoveAll(float delay = 0, float animationDelay = 0.1f);

    // Visibility -----------------------------------------------------------------------------------------------------

    void SetHidden(bool isHidden);
    /// As all are.
    void UpdateHidden();

private:
    friend class BubbleGroup;

    static OwnerKey KeyOf(BubbleType type);
    void HideStuff(bool isVisible) { SetHidden(!isVisible); }
    void NoteRemoved(BubbleGroup& group);
    void UpdateVisibility();

    std::vector<Ref<BubbleGroup>> groups;
    Ref<BubbleGroup> groupActive;
};

}  // namespace Tolvar::SDK
