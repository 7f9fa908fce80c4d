/*
 * Plays skeleton animations as mode entries, in two ways. SwitchSkeletonAnimation plays a linked
 * chain, where a routine waits out each clip and then starts the next step; the waits are kept in
 * one list shared by all entries, so a new entry can cancel those of an earlier one.
 * SelectSkeletonAnimation leaves the order to the clip player's queue.
 */
#include "presentation/animators/SkeletonSwitches.h"

#include "core/runtime/Delay.h"

namespace Tolvar::SDK {

namespace {

// A wait for a chain's next step, stored with the player that step will use, which may differ from
// the player of the current step.
struct DelayedAnimation {
    Ref<ClipPlayer> target;
    RoutineRef<> routine;
};
constinit std::vector<DelayedAnimation> delayedAnimations;

}  // namespace

void SwitchSkeletonAnimationData::Describe(TypeBuilder<SwitchSkeletonAnimationData>& type) {
    type.Field("target", &SwitchSkeletonAnimationData::target)
        .Field("animation", &SwitchSkeletonAnimationData::animation)
        .Field("loopThisAnimation", &SwitchSkeletonAnimationData::loopThisAnimation)
        .Field("next", &SwitchSkeletonAnimationData::next)
        .Field("mixTransition", &SwitchSkeletonAnimationData::mixTransition)
        .Field("mixTime", &SwitchSkeletonAnimationData::mixTime);
}

void SwitchSkeletonAnimation::Describe(TypeBuilder<SwitchSkeletonAnimation>& type) {
    type.Field("data", &SwitchSkeletonAnimation::data);
}

void SwitchSkeletonAnimation::Reset() { delayedAnimations.clear(); }

void SwitchSkeletonAnimation::Apply(bool) {
    if (!Target() || data->animation.empty() || data->animation == Data::NoAnimation) return;
    // Without this, a step left over from an earlier chain would later replace the animation
    // started below.
    for (const DelayedAnimation& delayed : delayedAnimations) {
        if (delayed.target == Target()) delayed.routine.Stop();
    }
    SetAnimation(data);
}

void SwitchSkeletonAnimation::SetAnimation(const Shared<Data>& step) {
    const Ref<AnimationClip> clip = step ? step->Data() : nullptr;
    // A clip is found only through a target, so the target below isn't null.
    if (!clip) return;
    step->target->Play(clip, {.fade = step->mixTransition ? step->mixTime : 0, .loops = step->loopThisAnimation});
    if (step->loopThisAnimation || !step->next) return;
    // Finished waits are dropped here, so the list doesn't grow with each step played.
    std::erase_if(delayedAnimations, [](const DelayedAnimation& delayed) { return !delayed.routine.IsRunning(); });
    delayedAnimations.push_back({step->next->target, Delay::Coroutine(WaitToStartNext(clip->Length(), step->next))});
}

// The step is taken by value, so the routine shares ownership of it during the wait.
Routine<> SwitchSkeletonAnimation::WaitToStartNext(float seconds, Shared<Data> step) {
    co_await Seconds(seconds);
    SetAnimation(step);
}

bool SwitchSkeletonAnimation::Equals(const ISwitchData& other) const {
    const auto* const same = dynamic_cast<const SwitchSkeletonAnimation*>(&other);
    // Only the target counts: entries with different animations for one player are equal.
    return same != nullptr && same->Target() == Target();
}

void SelectSkeletonAnimation::Describe(TypeBuilder<SelectSkeletonAnimation>& type) {
    type.Field("skeletonGraphic", &SelectSkeletonAnimation::skeletonGraphic)
        .Field("animationName", &SelectSkeletonAnimation::animationName)
        .Field("loop", &SelectSkeletonAnimation::loop);
}

void SelectSkeletonAnimation::Apply(bool) {
    for (size_t i = 0; skeletonGraphic && i < animationName.size(); ++i) {
        // With three names and loop set, only the one at index 2 repeats; an earlier loop would
        // hold up the queue.
        const ClipPlayer::Manner manner{.loops = loop && i + 1 == animationName.size()};
        i == 0 ? skeletonGraphic->Play(animationName[i], manner) : skeletonGraphic->Queue(animationName[i], manner);
    }
}

}  // namespace Tolvar::SDK
