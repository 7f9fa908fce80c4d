/*
 * Keeps a list of clips and hands the chosen one to a clip player on the same object. OnCreate
 * must have run before anything can play; until then Play returns false and Stop does nothing.
 */
#include "presentation/animators/SimpleAnimator.h"

#include <algorithm>

#include "engine/animation/ClipPlayer.h"
#include "engine/scene/SceneObject.h"

namespace Tolvar::SDK {

void SimpleAnimator::Describe(TypeBuilder<SimpleAnimator>& type) {
    type.Name("Tolvar.SDK.SimpleAnimator")
        .Base<Component>()
        .Field("Clips", &SimpleAnimator::clips)
        .Field("playAutomatically", &SimpleAnimator::playAutomatically)
        .Operation("Play", &SimpleAnimator::PlayNamed)
        .Operation("Stop", &SimpleAnimator::Stop);
}

void SimpleAnimator::OnCreate() { player = &GetObject().FindOrAdd<ClipPlayer>(); }

void SimpleAnimator::OnEnable() {
    if (playAutomatically) Play();
}

void SimpleAnimator::SetClip(Ref<AnimationClip> clip) {
    // An empty list gets a slot first, as front() needs an element. Otherwise only the default is
    // replaced and the other clips stay.
    if (clips.empty()) clips.emplace_back();
    clips.front() = clip;
}

Ref<AnimationClip> SimpleAnimator::GetClip(std::string_view name) const {
    // Empty slots in the list are skipped before their name is read.
    const auto found = std::ranges::find_if(clips, [&](const auto& clip) { return clip && clip->Name() == name; });
    return found != clips.end() ? *found : nullptr;
}

bool SimpleAnimator::Play(Ref<AnimationClip> clip) { return player && player->Play(clip); }

void SimpleAnimator::Stop() {
    if (player) player->Stop();
}

}  // namespace Tolvar::SDK
