/*
 * Ties the visibility of a decoration to the flags of the map cells beneath it. Whenever
 * `MapLocking` is initialized, the object collects its cells, subscribes to each and displays the
 * share that counts as showing. A later change of a watched flag recomputes that share and starts
 * a fade from the value displayed at that moment. All display goes through `Apply`, which hands
 * the value to the animations.
 */
#include "land/locking/MapLockedObject.h"

#include <algorithm>
#include <cmath>
#include <ranges>

#include "engine/drawing/SpriteView.h"
#include "engine/log/Log.h"
#include "engine/time/Time.h"
#include "engine/types/TypeBuilder.h"
#include "world/map/Map.h"

namespace Tolvar::SDK {

void MapLockedObject::IAnimation::Describe(TypeBuilder<IAnimation>& type) {
    type.Name("Tolvar.SDK.World.Locking.MapLockedObject+IAnimation");
}

void MapLockedObject::Describe(TypeBuilder<MapLockedObject>& type) {
    type.Name("Tolvar.SDK.World.Locking.MapLockedObject")
        .Base<Component>()
        .Field("animations", &MapLockedObject::animations)
        .Field("hiddenWhenGotFlag", &MapLockedObject::hiddenWhenGotFlag)
        .Field("flags", &MapLockedObject::flags)
        .Field("keepActive", &MapLockedObject::keepActive)
        .Field("animationDuration", &MapLockedObject::animationDuration)
        .Field("size", &MapLockedObject::size);
}

void MapLockedObject::OnCreate() {
    // The animations run from last to first, here and in `Apply`. If two of them write the same
    // property, the one listed first wins.
    for (const Shared<IAnimation>& animation : animations | std::views::reverse) animation->Init(*this);
}

void MapLockedObject::OnStart() {
    MapLocking::OnInitialized.Add<&MapLockedObject::Init>(this);
    MapLocking::OnDeInitialized.Add<&MapLockedObject::DeInit>(this);
    // The locking may have been initialized before this object started, in which case the event
    // has already passed.
    if (MapLocking::IsInitialized()) Init();
}

void MapLockedObject::OnDestroy() {
    DeInit();
    for (const Shared<IAnimation>& animation : animations | std::views::reverse) animation->Deinit();
}

Bounds MapLockedObject::GetBounds() const {
    // The size turns with the object, and the absolute values undo negative signs. A quarter turn
    // about the vertical axis makes (4, 2) into (2, -4) and then (2, 4).
    const Vec3 extent = GetObject().ToWorld().Direction({size.x, 0, size.y});
    return {GetObject().Position(), {std::abs(extent.x), 0, std::abs(extent.z)}};
}

void MapLockedObject::Init() {
    // `Init` runs again after each reload, so cells from the previous grid must go first.
    positions.clear();
    for (const Node* node : Map::Instance()->GetNodesInArea(GetBounds())) {
        positions.push_back(node->Position);
        MapLocking::OnFlagsSubscribe(node->Position, Bind<&MapLockedObject::OnChanged>(this));
    }
    // Stopping here also keeps `VisibilityOfCells` from dividing by zero.
    if (positions.empty()) {
        return Log::Write({LogMessage::Kind::Error,
                           "MapLockedObject seems to be out of MapLocking bounds - no positions found for area.",
                           &GetObject()});
    }
    SetVisible(VisibilityOfCells(), positions.size() > 1);
}

void MapLockedObject::DeInit() {
    for (const Cell position : positions) {
        // `MapLocking` announces its shutdown while its cells still exist, so the handlers can be
        // removed. When `OnDestroy` comes after that shutdown, the call does nothing.
        MapLocking::OnFlagsUnsubscribe(position, Bind<&MapLockedObject::OnChanged>(this));
    }
}

void MapLockedObject::OnChanged(NodeFlags, NodeFlags changed) {
    if (HasAny(changed, flags)) SetVisible(VisibilityOfCells(), false);
}

float MapLockedObject::VisibilityOfCells() const {
    const auto showing = std::ranges::count_if(positions, [this](Cell position) {
        // A cell shows if having all the flags differs from `hiddenWhenGotFlag`. If one of four
        // cells has them, the result is 0.75 with the setting on and 0.25 with it off.
        return MapLocking::Instance()->CheckFlags(position, flags) != hiddenWhenGotFlag;
    });
    return static_cast<float>(showing) / static_cast<float>(positions.size());
}

void MapLockedObject::SetVisible(float visibility, bool instant) {
    // The interrupted fade leaves `currentVisibility` where it was, so a new fade continues
    // without a jump.
    fade.Stop();
    if (!instant && !animations.empty() && animationDuration > 0 && visibility != currentVisibility) {
        // The object must be active before a routine can run on it. If it stays inactive all the
        // same, for instance under an inactive parent, the value is applied at once below.
        SetActive(true);
        if (IsActiveAndEnabled()) return Restart(fade, AnimationRoutine(visibility));
    }
    Apply(visibility);
    SetActive(visibility > 0);
}

Routine<> MapLockedObject::AnimationRoutine(float target) {
    const float start = currentVisibility, step = std::abs(target - start) / animationDuration;
    for (float t = 0; t < 1;) {
        t = std::min(t + static_cast<float>(Time::Delta()) * step, 1.0f);
        // The cosine eases both ends: at t = 0.25 about 15% of the change is done, at 0.5 half.
        // The last step applies the target itself, so that later comparisons with it are exact.
        Apply(t < 1 ? Lerp(start, target, (1 - std::cos(Pi * t)) / 2) : target);
        co_await Frame();
    }
    // Deactivation waits until the fade is over, or the decoration would disappear at its start.
    SetActive(currentVisibility > 0);
}

void MapLockedObject::Apply(float visibility) {
    currentVisibility = visibility;
    for (const Shared<IAnimation>& animation : animations | std::views::reverse) animation->Apply(visibility);
}

void MapLockedObject::SetActive(bool active) const {
    if (keepActive) GetObject().SetActive(active);
}

// Animations ----------------------------------------------------------------------------------------------------------

void ComponentToggler::Describe(TypeBuilder<ComponentToggler>& type) {
    type.Name("Tolvar.SDK.World.Locking.ComponentToggler")
        .Base<IAnimation>()
        .Field("target", &ComponentToggler::target);
}

void ComponentToggler::Init(MapLockedObject& owner) {
    // A missing target is only reported. `Apply` therefore checks it again on each call.
    if (!target) Log::Write({LogMessage::Kind::Error, "Target component is missing for " + owner.Name(), &owner});
}

void ComponentToggler::Apply(float visibility) {
    if (target) target->SetEnabled(visibility > 0);
}

void SpriteAnimation::Describe(TypeBuilder<SpriteAnimation>& type) {
    type.Name("Tolvar.SDK.World.Locking.SpriteAnimation").Base<IAnimation>();
}

void SpriteAnimation::Init(MapLockedObject& owner) {
    // The sprites are collected once, so one that is added later doesn't fade.
    sprites = owner.GetObject().FindAllBelow<SpriteView>(Search::All);
}

void SpriteAnimation::Apply(float visibility) {
    for (const Ref<SpriteView>& sprite : sprites) {
        // The alpha is replaced, not scaled: a sprite that was half transparent becomes opaque at
        // visibility 1.
        if (sprite) sprite->SetColor(sprite->GetColor().WithAlpha(visibility));
    }
}

}  // namespace Tolvar::SDK
