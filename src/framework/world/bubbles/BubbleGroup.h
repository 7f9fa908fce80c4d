#pragma once

#include <functional>

#include "engine/objects/OwnerKey.h"
#include "world/bubbles/Bubble.h"

namespace Tolvar::SDK {

class BubbleNode;

/// Bubbles that are shown together, side by side on an arc. It goes with its last bubble.
class BubbleGroup final : public Component {
public:
    static void Describe(TypeBuilder<BubbleGroup>& type);

    Event<BubbleGroup&> OnShow, OnHide, OnRemove;

    const Ref<BubbleNode>& Owner() const { return owner; }
    const OwnerKey& Key() const { return key; }
    int Priority() const { return priority; }
    /// Its bubbles are leaving, and it goes after them.
    bool IsRemoved() const { return isRemoved; }

    // What is in it --------------------------------------------------------------------------------------------------

    int Count() const { return static_cast<int>(bubbles.size()); }
    /// The oldest first.
    const std::vector<Ref<Bubble>>& GetBubbles() const { return bubbles; }
    /// Those of a class, the newest first.
    template<class T>
    std::vector<Ref<T>> GetBubbles() const;
    /// The oldest of a class, for which the condition holds; or none.
    template<class T, class F>
    Ref<T> GetBubble(F&& match) const;
    template<class T>
    Ref<T> GetBubble() const {
        return GetBubble<T>([](const T&) { return true; });
    }

    /// A copy of what designers made for the type; none when there is no such T.
    template<class T = Bubble>
    Ref<T> AddPrefab(BubbleType type);
    /// A copy of what designers made of exactly this class.
    template<class T>
    Ref<T> AddPrefab();
    template<class T>
    Ref<T> AddPrefab(const Ref<T>& prefab) {
        return prefab ? &AddExisting(*Copy(*prefab).template Find<T>()) : nullptr;
    }
    /// Takes one over and shows it. A group that was going stays.
    template<class T>
    T& AddExisting(T& bubble) {
        Adopt(bubble);
        return bubble;
    }

    void ClearBubbles();
    /// One bubble after the other, and then the group. The handle is empty when all of that is done.
    RoutineRef<> RemoveGroup(float delay = 0, float animationDelay = 0.1f);
    /// At once.
    void RemoveGroupForced();

    // Layout ---------------------------------------------------------------------------------------------------------

    using PositionCalculator = std::function<BubblePlace(int index, int count)>;

    /// In place of the arc of all groups.
    void SetBubblePositions(PositionCalculator calculator);
    BubblePlace GetBubblePosition(int index, int count) const;
    /// At the end of the frame, so that many changes move the bubbles once.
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
    float scale = 0;          // for which it was made as large as it is
    unsigned scaledAt = ~0u;  // the place of its node then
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
