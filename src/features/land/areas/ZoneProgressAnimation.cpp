/*
 * Shows an effect on each area whose timer runs and takes back its changes to the area at the end.
 * The control handles three area events with one method, which compares the timer with a map of
 * animations by area index and creates or ends one as needed. The dust variant records decorations
 * and sprites in Init, then shakes the sprites until DestroyAnimated sets a flag. They shrink
 * after that, the object is destroyed once the particles are gone, and OnDestroy restores what was
 * recorded.
 */
#include "land/areas/ZoneProgressAnimation.h"

#include "engine/chance/Random.h"
#include "engine/drawing/SpriteView.h"
#include "engine/particles/Particles.h"
#include "engine/time/Time.h"
#include "engine/types/TypeBuilder.h"
#include "land/areas/AreaManager.h"
#include "world/bubbles/BubbleNode.h"

namespace Tolvar::SDK {

void ZoneProgressAnimation::Describe(TypeBuilder<ZoneProgressAnimation>& type) {
    type.Name("ZoneProgressAnimation").Base<Component>();
}

void ZoneProgressAnimation::Init(Area& area) {
    // Stretches the template over the ground but keeps its height: an area of 8 by 6 gives a scale
    // of 8, 1, 6.
    GetObject().SetPosition(area.Position());
    GetObject().SetLocalScale({area.Size().x, 1, area.Size().z});
}

// Dust ----------------------------------------------------------------------------------------------------------------

void ZoneProgressAnimation_Dust::Describe(TypeBuilder<ZoneProgressAnimation_Dust>& type) {
    type.Name("ZoneProgressAnimation_Dust")
        .Base<ZoneProgressAnimation>()
        .Field("mainSystem", &ZoneProgressAnimation_Dust::mainSystem);
}

void ZoneProgressAnimation_Dust::OnCreate() {
    if (mainSystem) mainSystem->Stop();
}

void ZoneProgressAnimation_Dust::Init(Area& area) {
    ZoneProgressAnimation::Init(area);
    isDestroyed = false;
    if (mainSystem) mainSystem->Play();

    // Decorations of closed land stay until they have shrunk away, even if the area opens before that.
    using enum AreaDecorElement::ShowMode;
    for (const Ref<AreaDecorElement>& element : area.GetObject().FindAllBelow<AreaDecorElement>()) {
        const bool marksClosed = element->Mode == ShowWhenAllClosed || element->Mode == ShowWhenAnyClosed;
        // An element with several dependencies also answers to other areas, so it is left alone.
        if (!marksClosed || element->Dependencies.size() != 1) continue;
        // Stores the old mode in the same step that replaces it, so that Revert can put it back.
        revertData.elements.emplace_back(element, std::exchange(element->Mode, ShowAlways));
    }
    for (const Ref<SpriteView>& sprite : area.GetObject().FindAllBelow<SpriteView>()) {
        SceneObject& shown = sprite->GetObject();
        // Sprites inside a bubble are neither moved nor recorded.
        if (shown.FindAbove<BubbleNode>()) continue;
        // Must be recorded before the shaking starts, or Revert would restore a shifted place.
        revertData.sprites.push_back({&shown, shown.LocalPosition(), shown.LocalScale()});
    }
    // The routine takes a remainder by the number of sprites, so it must not start with an empty
    // list. It gets its own copy, which it may shuffle without touching revertData.
    if (!revertData.sprites.empty()) spriteAnimation = Start(ShakeRoutine(revertData.sprites));
}

Routine<> ZoneProgressAnimation_Dust::ShakeRoutine(std::vector<RevertData::SpritePlace> sprites) {
    Random::Shared().Shuffle(sprites);
    // One sprite hops at a time: it is raised by up to 0.04 for one frame and then put back. With
    // 3 sprites, turn 3 comes round to the first again. The flag is read only after a sprite is
    // back, so the shrinking starts with the sprites in place.
    for (size_t turn = 0; !isDestroyed; ++turn) {
        const RevertData::SpritePlace& sprite = sprites[turn % sprites.size()];
        if (sprite.object) sprite.object->SetLocalPosition(sprite.position + Up * (Random::Shared().Unit() * 0.04f));
        co_await Frame();
        if (sprite.object) sprite.object->SetLocalPosition(sprite.position);
    }

    // Makes k * j run from 0 for the first sprite to 1 for the last: with 5 sprites k is 0.25. A
    // single sprite gets 0, which avoids a division by zero.
    const float k = sprites.size() > 1 ? 1 / static_cast<float>(sprites.size() - 1) : 0;
    // Progress grows by half the frame time, so the loop ends after about 2 units of that time.
    for (float progress = 0; progress < 1; progress += static_cast<float>(Time::Delta()) * 0.5f) {
        for (size_t j = 0; j < sprites.size(); ++j) {
            const float lead = 0.2f * k * static_cast<float>(j) * static_cast<float>(Time::Delta());
            const Ref<SceneObject>& shown = sprites[j].object;
            // The factor applies to the scale already reduced in earlier frames, so the shrinking
            // adds up. For the first sprite, progress 0.5 leaves 0.75 of its current scale; later
            // sprites lose slightly more per frame because of their lead.
            if (shown) shown->SetLocalScale(shown->LocalScale() * ((1 - lead) * (1 - progress * progress)));
        }
        co_await Frame();
    }
}

void ZoneProgressAnimation_Dust::DestroyAnimated() {
    isDestroyed = true;
    if (mainSystem) mainSystem->Stop();
    // An inactive component cannot play the ending, so its object is destroyed at once.
    if (IsActiveAndEnabled()) {
        Start(DestroyWhenDone());
    } else {
        GetObject().Destroy();
    }
}

// Waits for both the shrinking and the last particles. Destroying the object earlier would cut
// them off and restore the sprites too soon.
Routine<> ZoneProgressAnimation_Dust::DestroyWhenDone() {
    while (spriteAnimation.IsRunning() || (mainSystem && mainSystem->IsAnyAlive())) co_await Frame();
    GetObject().Destroy();
}

void ZoneProgressAnimation_Dust::RevertData::Revert() const {
    for (const auto& [element, mode] : elements) {
        if (!element) continue;
        // The mode is set before Check, so that the element is judged by its own mode again.
        element->Mode = mode;
        element->Check();
    }
    for (const auto& [shown, position, scale] : sprites) {
        if (!shown) continue;
        shown->SetLocalPosition(position);
        shown->SetLocalScale(scale);
    }
}

// The control ---------------------------------------------------------------------------------------------------------

void ZoneProgressAnimationControl::Describe(TypeBuilder<ZoneProgressAnimationControl>& type) {
    type.Name("ZoneProgressAnimationControl")
        .Base<Component>()
        .Field("animationPrefab", &ZoneProgressAnimationControl::animationPrefab);
}

void ZoneProgressAnimationControl::OnEnable() {
    subscriptions.Add<&ZoneProgressAnimationControl::UpdateAreaAnimation>(Area::OnTimerBegin, this);
    subscriptions.Add<&ZoneProgressAnimationControl::UpdateAreaAnimation>(Area::OnTimerEnd, this);
    subscriptions.Add<&ZoneProgressAnimationControl::UpdateAreaAnimation>(Area::OnGlobalUnlocked, this);
    if (!AreaManager::Instance()) return;
    // Timers that were already running raise no begin event any more, so their areas are handled
    // here.
    for (const Ref<Area>& area : AreaManager::Instance()->AreasInProgress()) UpdateAreaAnimation(*area);
}

void ZoneProgressAnimationControl::OnDisable() {
    subscriptions.Clear();
    // Empties the map before the objects are destroyed, and without the animated ending. A later
    // OnEnable builds the animations anew from the areas in progress.
    for (const auto& [index, animation] : std::exchange(animatedAreas, {})) {
        if (animation) animation->GetObject().Destroy();
    }
}

void ZoneProgressAnimationControl::UpdateAreaAnimation(Area& area) {
    // If timer and animation agree there is nothing to do, so repeated events do no harm. When a
    // timer ends and the area is then unlocked, the second event finds no animation and returns
    // here.
    if (area.IsTimerRunning() == animatedAreas.contains(area.Index())) return;
    if (area.IsTimerRunning()) {
        // Without a prefab the entry holds null, but it still marks the area as handled.
        animatedAreas[area.Index()] = ZoneProgressAnimation::Instantiate(animationPrefab, area);
    } else if (const Ref<ZoneProgressAnimation> animation = animatedAreas.extract(area.Index()).mapped()) {
        // The test at the top ensures that the index is in the map when the timer is not running,
        // so the extracted entry exists. It is removed at once, although the animation may still
        // play its ending.
        animation->DestroyAnimated();
    }
}

}  // namespace Tolvar::SDK
