/*
 * Moves a single frame between map objects and areas, fading it out at the old place before it
 * appears at the new one. Each ShowHighlight cancels a pending hide and restarts the Show routine,
 * which waits until the sprite is inactive. The tween's end switches the sprite off, and that is
 * what lets the routine continue. For objects, the next press queues Hide; an area stays until it
 * is hidden explicitly.
 */
#include "world/map/SelectionHighlight.h"

#include "engine/animation/Tweens.h"
#include "engine/drawing/SpriteView.h"
#include "world/camera/GameCamera.h"
#include "world/map/Map.h"

namespace Tolvar::SDK {

constinit Ref<SelectionHighlight> SelectionHighlight::instance;

void SelectionHighlight::Describe(TypeBuilder<SelectionHighlight>& type) {
    type.Name("Tolvar.SDK.World.SelectionHighlight")
        .Base<Component>()
        .Field("highlight", &SelectionHighlight::highlight)
        .Field("sprite", &SelectionHighlight::sprite)
        .Field("alphaTweener", &SelectionHighlight::alphaTweener)
        .Field("Scale", &SelectionHighlight::scale)
        .Field("Offset", &SelectionHighlight::offset)
        .Field("Padding", &SelectionHighlight::padding);
}

void SelectionHighlight::OnCreate() {
    instance = this;
    sprite->GetObject().SetActive(false);
    alphaTweener->SetStages({0, 1});
    alphaTweener->SetDuration(0.2f);
    // Without this subscription the sprite would stay active after fading, and Show would wait
    // forever.
    alphaTweener->OnFinished.Add<&SelectionHighlight::NoteFaded>(this);
    // The highlight can be hidden even while taps are restricted.
    queueConditions = Delay::Defaults();
    std::erase_if(queueConditions, [](const Shared<Delay::Condition>& condition) {
        return dynamic_cast<const QueueConditionRestrictions*>(condition.Get()) != nullptr;
    });
    Map::OnObjectClick.Add<&SelectionHighlight::ShowTapped>(this);
    Map::OnObjectRemove.Add<&SelectionHighlight::HideRemoved>(this);
}

void SelectionHighlight::OnDestroy() {
    // Another highlight may have registered itself meanwhile, and its reference must survive.
    if (instance == this) instance = nullptr;
}

void SelectionHighlight::Mark(const Ref<SceneObject>& view) {
    const Ref<IMapObject> object = view && instance ? view->FindBelow<IMapObject>() : nullptr;
    if (object) instance->ShowHighlight(*object, object->IsDynamic());
}

void SelectionHighlight::ShowTapped(IMapObject& object) {
    if (Map::CurrentMode() == MapControlMode::Normal) ShowHighlight(object, object.IsDynamic());
}

void SelectionHighlight::ShowHighlight(IMapObject& object, bool follows) {
    ShowHighlight(object.GetObject(), object.GetSize(true), follows);
}

void SelectionHighlight::ShowHighlight(SceneObject& target, Vec3 size, bool follows) {
    ForgetHiding();
    // Must follow ForgetHiding, which clears this same subscription.
    untilHidden.Add<&SelectionHighlight::HideLater>(GameCamera::OnPreClick, this);
    activeTransform = &target;
    Restart(show, Show(&target, {}, size, follows));
}

void SelectionHighlight::ShowHighlight(Vec3 center, Vec3 size) {
    ForgetHiding();
    activeTransform = nullptr;
    Restart(show, Show(nullptr, center, size, false));
}

Routine<> SelectionHighlight::Show(Ref<SceneObject> target, Vec3 center, Vec3 size, bool follows) {
    // Noted before the wait, because afterwards a null target can also mean that the object
    // disappeared during the fade.
    const bool isPlace = !target;
    FadeOut();
    while (sprite->GetObject().IsActive()) co_await Frame();
    if (!isPlace && !target) co_return;
    sprite->GetObject().SetActive(true);
    alphaTweener->PlayForward();
    // Nothing flat can hide the frame, but the plants on a field would.
    constexpr float Flat = 0.5f;
    sprite->SetSortingLayer(!isPlace && size.y < Flat ? SortingLayer::Fog : SortingLayer::Highlight);
    // The footprint's depth z becomes the sprite's height. With the default scale and padding, a 2
    // by 3 object gets a frame of 2.1 by 3.1.
    sprite->SetSize({padding + size.x * scale.x, padding + size.z * scale.y});
    highlight->SetPosition((isPlace ? center : target->Position()) + offset);
    // Runs each frame until the target is gone, then fades the frame out. Without `follows` the
    // routine ends here and the frame stays where it is.
    while (follows && target) {
        highlight->SetPosition(target->Position() + offset);
        co_await Frame();
    }
    if (follows) FadeOut();
}

void SelectionHighlight::Hide() {
    // Stopped first, since a routine still waiting for the fade would otherwise show the frame
    // again.
    show.Stop();
    activeTransform = nullptr;
    FadeOut();
}

void SelectionHighlight::HideArea() {
    // A null transform means an area or no frame at all; in the latter case Hide has nothing to
    // fade.
    if (instance && !instance->activeTransform) instance->Hide();
}

void SelectionHighlight::FadeOut() {
    if (sprite->GetObject().IsActive()) alphaTweener->PlayReverse();
}

void SelectionHighlight::NoteFaded() {
    // The tween also finishes after fading in, when the sprite must stay active.
    if (!alphaTweener->IsForward()) sprite->GetObject().SetActive(false);
}

// Hiding is queued, so that a tap on another object can move the highlight there first.
void SelectionHighlight::HideLater() {
    // One press is enough, so later presses don't queue further calls.
    untilHidden.Clear();
    if (const Ref<Delay> queue = Delay::Queue()) {
        queue->CallInQueue(this, Bind<&SelectionHighlight::Hide>(this), queueConditions);
    }
}

void SelectionHighlight::ForgetHiding() {
    // Drops the hide queued by the press that led to this tap; otherwise it would remove the frame
    // just shown.
    Delay::RemoveQueue(this);
    untilHidden.Clear();
}

void SelectionHighlight::HideRemoved(IMapObject& object) {
    if (activeTransform == &object.GetObject()) Hide();
}

}  // namespace Tolvar::SDK
