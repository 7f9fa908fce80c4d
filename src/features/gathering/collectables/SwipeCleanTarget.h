#pragma once

#include "core/Core.h"
#include "engine/scene/SceneObject.h"

namespace Engine {
class BoxShape;
class StateAnimator;
}  // namespace Engine

namespace Tolvar::SDK {

class EntityBase;

/// One part of a SwipeCleanTarget that the player rubs clean.
class CleanableTarget {
public:
    static void Describe(TypeBuilder<CleanableTarget>& type);

    Ref<SceneObject> gameObject() const;
    int Swipes() const { return numswap; }
    /// Counts one swipe, unless the finger has stayed on the part since the last one.
    void Swipe();
    void Leave() { touch = false; }
    bool IsCleared() const { return isCleared; }
    /// A cleared part has no collider, so it takes no more swipes.
    void SetCleared(bool cleared);

private:
    Ref<StateAnimator> Animator() const;

    Ref<BoxShape> collider;
    /// It has the trigger "Swipe" and the bool "isCleared". Defaults to the one on the collider's object.
    Ref<StateAnimator> animator;

    int numswap = 0;
    bool isCleared = false, touch = false;
};

/// Lets the player clean a garbage by rubbing over its parts. It belongs on the root object of the garbage's view.
class SwipeCleanTarget final : public Component {
public:
    static void Describe(TypeBuilder<SwipeCleanTarget>& type);

    /// Returns the component on the view of `entity`, or null.
    static Ref<SwipeCleanTarget> Of(const EntityBase& entity);

    /// Call it in every frame of an attempt with the object under the finger, which may be null.
    void MakeSwap(const Ref<SceneObject>& object);
    /// Returns whether enough parts are clean, or the player has tried often enough.
    bool checkClean();

    bool IsCleaning() const { return isCleaning; }
    /// Passing false counts one attempt.
    void SetCleaning(bool cleaning);
    bool IsMoron() const { return wasMoron >= moronTest; }

private:
    bool CheckCleanTarget(CleanableTarget& part) const;

    std::vector<CleanableTarget> targets;
    int needSwap = 3;       // The swipes that one part needs.
    float needPercent = 1;  // The fraction of the parts that must be clean.
    uint8_t moronTest = 3;  // The attempts after which the garbage counts as clean anyway.

    int wasMoron = 0;
    bool isCleaning = false;
};

}  // namespace Tolvar::SDK
