#pragma once

#include <functional>

#include "engine/objects/OwnerKey.h"
#include "world/bubbles/Bubble.h"

namespace Tolvar::SDK {

class BubbleNode;

/// A set of bubbles shown side by side on an arc. The group is destroyed with its last bubble.
class BubbleGroup final : public Component {
public:
    static void Describe(TypeBuilder<BubbleGroup>& type);

    Event<BubbleGroup&> OnShow, OnHide, OnRemove;

    const Ref<BubbleNode>& Owner() const { return owner; }
    const OwnerKey& Key() const { return key; }
    int Priority() const { return priority; }
    /// Returns whether the group is being removed.
    bool IsRemoved() const { return isRemoved; }

    // Contents -------------------------------------------------------------------------------------------------------

    int Count() const { return static_cast<int>(bubbles.size()); }
    /// Returns the bubbles, oldest first.
    const std::vector<Ref<Bubble>>& GetBubbles() const { return bubbles; }
    /// Returns the bubbles of class T, newest first.
    template<class T>
    std::vector<Ref<T>> GetBubbles() const;
    /// Returns the oldest bubble of class T that satisfies `match`, or null.
    template<class T, class F>
    Ref<T> GetBubble(F&& match) const;
    template<class T>
    Ref<T> GetBubble() const {
        return GetBubble<T>([](const T&) { return true; });
    }

    /// Adds a copy of the prefab for `type`. Returns null if there is no such prefab of class T.
    template<class T = Bubble>
    Ref<T> AddPrefab(BubbleType type);
    /// Adds a copy of the prefab whose class is exactly T.
    template<class T>
    Ref<T> AddPrefab();
    template<class T>
    Ref<T> AddPrefab(const Ref<T>& prefab) {
        return prefab ? &AddExisting(*Copy(*prefab).template Find<T>()) : nullptr;
    }
    /// Adds an existing bubble and shows it. This cancels a pending removal of the group.
    template<class T>
    T& AddExisting(T& bubble) {
        Adopt(bubble);
        return bubble;
    }

    void ClearBubbles();
    /// Removes the bubbles one by one, then the group. Returns an empty handle if that finished immediately.
    RoutineRef<> RemoveGroup(float delay = 0, float animationDelay = 0.1f);
    /// Removes the group immediately, without animation.
    void RemoveGroupForced();

    // Layout ---------------------------------------------------------------------------------------------------------

    using PositionCalculator = std::function<BubblePlace(int index, int count)>;

    /// Replaces the default arc layout for this group.
    void SetBubblePositions(PositionCalculator calculator);
    BubblePlace GetBubblePosition(int index, int count) const;
    /// Updates the layout at the end of the frame, so that several changes move the bubbles only once.
    void UpdatePositionsDelayed();

    void OnEnable() override;
    void OnViewUpdate() override;
    void OnDisable() override;
    void OnDestroy() override;

private:
    friend class Bubble;
    friend class BubbleNode;

    SceneObject& Copy(const Bubble& prefab);
    void Adopt(Bubble& bubble);
    void NoteGone(const Bubble& bubble);
    static Routine<> GoUnlessFilled(Ref<BubbleGroup> group);
    void Go();
    Routine<> UpdateAtEndOfFrame();
    void UpdatePositions(bool isInstant = false);

    Ref<BubbleNode> owner;
    OwnerKey key;
    int priority = 0;
    bool isRemoved = false, isGone = false;
    std::vector<Ref<Bubble>> bubbles;
    bool requireUpdate = false;
    PositionCalculator positionCalculator;
    float scale = 0;          // the bubble scale last applied
    unsigned scaledAt = ~0u;  // the node's transform version at that time
};

template<class T>
std::vector<Ref<T>> BubbleGroup::GetBubbles() const {
    std::vector<Ref<T>> found;
    for (auto bubble = bubbles.rbegin(); bubble != bubbles.rend(); ++bubble) {
        if (T* cast = Type::Cast<T>(bubble->Get())) found.emplace_back(cast);
    }
    return found;
}

template<class T, class F>
Ref<T> BubbleGroup::GetBubble(F&& match) const {
    for (const Ref<Bubble>& bubble : bubbles) {
        if (T* cast = Type::Cast<T>(bubble.Get()); cast != nullptr && match(*cast)) return cast;
    }
    return nullptr;
}

}  // namespace Tolvar::SDK
