/*
 * Gives each animator and clip player a random start time and speed whenever the object is
 * enabled. OnCreate settles the two lists first, and OnEnable draws new values for each entry, so
 * enabling the object again changes them.
 */
#include "presentation/animators/AnimationsRandomize.h"

#include "engine/animation/ClipPlayer.h"
#include "engine/animation/StateAnimator.h"
#include "engine/chance/Random.h"
#include "engine/scene/SceneObject.h"

namespace Tolvar::SDK {

void AnimationsRandomize::Describe(TypeBuilder<AnimationsRandomize>& type) {
    type.Name("Tolvar.SDK.AnimationsRandomize")
        .Base<Component>()
        .Field("SpeedRange", &AnimationsRandomize::speedRange)
        .Field("Animators", &AnimationsRandomize::animators)
        .Field("Legacy", &AnimationsRandomize::players);
}

void AnimationsRandomize::OnCreate() {
    // One filled list is enough to prevent the search for both: with one animator configured and
    // no players, the players below stay untouched.
    if (!animators.empty() || !players.empty()) return;
    animators = GetObject().FindAllBelow<StateAnimator>(Search::All);
    players = GetObject().FindAllBelow<ClipPlayer>(Search::All);
}

void AnimationsRandomize::OnEnable() {
    Random& random = Random::Shared();
    for (const Ref<StateAnimator>& animator : animators) {
        if (!animator) continue;
        animator->Play(animator->Current().tagHash, 0, random.Unit());  // without a tag: the state that it is in
        // The default range of 1 to 1 leaves the speed at 1, so that just the start time varies.
        animator->SetSpeed(random.Between(speedRange.x, speedRange.y));
    }
    for (const Ref<ClipPlayer>& player : players) {
        if (!player) continue;
        player->Play();
        player->SetTime(random.Unit());
        player->SetSpeed(random.Between(speedRange.x, speedRange.y));
    }
}

}  // namespace Tolvar::SDK
