/*
 * Feeds random numbers and triggers to a state animator from an endless routine that OnEnable
 * starts.
 */
#include "presentation/animators/RandomAnimator.h"

#include "engine/animation/StateAnimator.h"
#include "engine/chance/Random.h"
#include "engine/routines/Wait.h"
#include "engine/scene/SceneObject.h"

namespace Tolvar::SDK {

void RandomAnimator::Describe(TypeBuilder<RandomAnimator>& type) {
    type.Name("Tolvar.SDK.RandomAnimator")
        .Base<Component>()
        .Companion<StateAnimator>()
        .Field("triggerInterval", &RandomAnimator::triggerInterval);
}

void RandomAnimator::OnEnable() { Start(Vary()); }

Routine<> RandomAnimator::Vary() {
    const Ref<StateAnimator> animator = Find<StateAnimator>();
    Random& random = Random::Shared();
    animator->SetFloat("random", random.Unit());
    // At an interval of 2 the first wait is 2 to 4 seconds and later ones 1.7 to 2.3, so objects
    // enabled together drift apart.
    co_await Seconds(triggerInterval * random.Between(1, 2));
    while (true) {
        // The number is set before the trigger, so the switch finds the new value.
        animator->SetFloat("random", random.Unit());
        animator->SetTrigger("switch");
        co_await Seconds(triggerInterval * random.Between(0.85f, 1.15f));
    }
}

}  // namespace Tolvar::SDK
