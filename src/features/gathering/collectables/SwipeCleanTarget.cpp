/*
 * Tracks how far the parts of an object have been rubbed clean. MakeSwap turns the finger's
 * position into swipes, and checkClean turns swipes into cleared parts and a verdict for the whole
 * object. SetCleaning(false) counts an attempt, so it must come before the checkClean that should
 * take that attempt into account.
 */
#include "gathering/collectables/SwipeCleanTarget.h"

#include <cmath>

#include "engine/animation/StateAnimator.h"
#include "engine/physics/Shape.h"
#include "entities/base/EntityBase.h"

namespace Tolvar::SDK {

void CleanableTarget::Describe(TypeBuilder<CleanableTarget>& type) {
    type.Field("collider", &CleanableTarget::collider).Field("animator", &CleanableTarget::animator);
}

Ref<SceneObject> CleanableTarget::gameObject() const { return collider ? &collider->GetObject() : nullptr; }

Ref<StateAnimator> CleanableTarget::Animator() const {
    return animator || !collider ? animator : collider->Find<StateAnimator>();
}

void CleanableTarget::Swipe() {
    // The flag stays set until Leave, so a finger resting on the part for many frames counts as
    // one swipe.
    if (std::exchange(touch, true)) return;
    ++numswap;
    if (Animator()) Animator()->SetTrigger("Swipe");
}

void CleanableTarget::SetCleared(bool cleared) {
    if (std::exchange(isCleared, cleared) == cleared) return;
    if (Animator()) Animator()->SetBool("isCleared", cleared);
    if (collider) collider->SetEnabled(!cleared);
}

void SwipeCleanTarget::Describe(TypeBuilder<SwipeCleanTarget>& type) {
    type.Name("SwipeCleanTarget")
        .Base<Component>()
        .Field("targets", &SwipeCleanTarget::targets)
        .Field("needSwap", &SwipeCleanTarget::needSwap)
        .Field("needPercent", &SwipeCleanTarget::needPercent)
        .Field("moronTest", &SwipeCleanTarget::moronTest);
}

Ref<SwipeCleanTarget> SwipeCleanTarget::Of(const EntityBase& entity) {
    return entity.ViewObject() ? entity.ViewObject()->Find<SwipeCleanTarget>() : nullptr;
}

void SwipeCleanTarget::MakeSwap(const Ref<SceneObject>& object) {
    for (CleanableTarget& part : targets) {
        // Without the null test, a part that has no collider would match an empty spot under the
        // finger.
        if (object && part.gameObject() == object) {
            part.Swipe();
        } else {
            part.Leave();
        }
    }
}

bool SwipeCleanTarget::CheckCleanTarget(CleanableTarget& part) const {
    part.SetCleared(part.Swipes() >= needSwap);
    return part.IsCleared();
}

bool SwipeCleanTarget::checkClean() {
    // Rounds up: 5 parts at 0.5 give 2.5, so 3 must be clean. With no parts the loop is skipped
    // and the number of attempts decides.
    float needed = std::ceil(needPercent * static_cast<float>(targets.size()));
    for (CleanableTarget& part : targets) {
        if (CheckCleanTarget(part)) --needed;
        if (needed <= 0) return true;
    }
    return IsMoron();
}

void SwipeCleanTarget::SetCleaning(bool cleaning) {
    isCleaning = cleaning;
    if (!cleaning) ++wasMoron;
}

}  // namespace Tolvar::SDK
