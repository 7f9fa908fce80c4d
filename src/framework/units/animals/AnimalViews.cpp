/*
 * Turns what yards and animals announce into animation, bubbles, sound and movement. Both
 * controllers find their entity in Init and subscribe to events there. YardViewController works
 * out its display afresh from the yard on each event, while AnimalViewController remembers the
 * last announced state and can show it again. An animal's view also follows the map object of its
 * parent, so that it can copy the flip and stop walking during a drag.
 */
#include "units/animals/AnimalViews.h"

#include "core/runtime/AudioController.h"
#include "engine/animation/StateAnimator.h"
#include "engine/log/Log.h"
#include "entities/map/ComponentMapObject.h"
#include "entities/production/ComponentJobQueue.h"
#include "units/animals/EntityAnimal.h"
#include "units/animals/EntityYard.h"
#include "units/appearance/UnitAppearance.h"
#include "units/walking/Unit.h"
#include "world/bubbles/Bubbles.h"
#include "world/map/Map.h"

namespace Tolvar::SDK {

// YardViewController --------------------------------------------------------------------------------------------------

void YardViewController::Describe(TypeBuilder<YardViewController>& type) {
    type.Name("YardViewController")
        .Base<Component>()
        .Field("anim", &YardViewController::anim)
        .Field("useBubble", &YardViewController::useBubble)
        .Field("FreeBubbleType", &YardViewController::freeBubbleType);
}

void YardViewController::Init(EntityBase& entity, const EntityData&) {
    owner = dynamic_cast<EntityYard*>(&entity);
    if (!owner) return;
    if (const Ref<BubbleNode> node = Bubbles::GetBubbleNode(entity)) {
        BubbleGroup& group = node->GroupAdd(freeBubbleType);
        freeBubble = group.AddPrefab(freeBubbleType);
        // Runs CheckState again when the group is shown, so that the free bubble goes back to
        // matching the yard.
        group.OnShow.Add<&YardViewController::CheckState>(this);
    }
    // These events are static and report every yard, so CheckOwner has to filter out the others.
    EntityYard::OnStart.Add<&YardViewController::CheckOwner>(this);
    EntityYard::OnReady.Add<&YardViewController::CheckOwner>(this);
    EntityYard::OnIdle.Add<&YardViewController::CheckOwner>(this);
}

void YardViewController::CheckOwner(EntityYard& changed) {
    if (owner == &changed) CheckState();
}

void YardViewController::CheckState() {
    if (!owner) return;
    // IsReady is also true of an empty yard, so the bubble needs at least one animal, and none
    // with a job or a drop.
    if (freeBubble && (!useBubble || owner->IsWorking() || owner->IsReady())) {
        freeBubble->Hide();
    } else if (freeBubble) {
        freeBubble->Show();
    }
    if (anim) anim->SetBool("on", owner->IsWorking());
}

// AnimalViewController ------------------------------------------------------------------------------------------------

void AnimalViewController::Describe(TypeBuilder<AnimalViewController>& type) {
    type.Name("AnimalViewController")
        .Base<Component>()
        .Field("anim", &AnimalViewController::anim)
        .Field("startSound", &AnimalViewController::startSound);
}

void AnimalViewController::Init(EntityBase& entity, const EntityData&) {
    owner = dynamic_cast<EntityAnimal*>(&entity);
    if (!owner) return;
    unit = entity.GetViewComponentInChildren<Unit>();
    if (!unit) return Log::Error("[AnimalViewController: {}] Не найден юнит", Name());
    if (!anim) return Log::Error("[AnimalViewController: {}] Не найден аниматор", Name());

    // Starts the animator off as hungry, before any state has been announced to this view.
    OnCollected();
    owner->OnStateChangedEvent.Add<&AnimalViewController::OnStateChanged>(this);
    owner->OnCollected.Add<&AnimalViewController::OnCollected>(this);
    owner->MapObjectData()->OnSelectSecond.Add<&AnimalViewController::OnClick>(this);
    Map::OnDragStart.Add<&AnimalViewController::MapOnDragStart>(this);
    // Unlike OnDragConfirm, this is also raised when the drag is cancelled.
    Map::OnDragFinalize.Add<&AnimalViewController::MapOnDragEnd>(this);
    UpdateParent();
}

void AnimalViewController::OnEnable() {
    // A set state also proves that Init found the unit and the animator: only OnStateChanged sets
    // it, and that is subscribed after both checks.
    if (owner && state) ShowState();
}

// IDLE followed by PRODUCE plays the sound. A second PRODUCE doesn't, and neither does a PRODUCE
// that comes first, while the state is still empty.
void AnimalViewController::OnStateChanged(EntityBase&, EntityState newState) {
    // A state is announced repeatedly, and once for every new view, but the sound belongs to the feeding.
    if (newState == EntityState::PRODUCE && state && state != newState) AudioController::Play(startSound);
    state = newState;
    // EntityAnimal::SetYard announces the state again, which is how an existing view learns that
    // its animal has moved to another yard.
    UpdateParent();
    ShowState();
}

void AnimalViewController::ShowState() {
    if (state == EntityState::NONE || state == EntityState::IDLE) {
        unit->Stop();
        // Exactly one of the two bools is set here: ready while a drop waits to be claimed,
        // otherwise hungry.
        ShowNeeds(!owner->Jobs()->GotDrop(), owner->Jobs()->GotDrop());
        anim->SetTrigger("Idle");
    } else if (state == EntityState::PRODUCE) {
        ShowNeeds(false, false);
        anim->SetTrigger("Feed");
        WalkAround();
    } else if (state == EntityState::STATIC) {
        unit->Stop();
        ShowNeeds(false, false);
    }
}

void AnimalViewController::ShowNeeds(bool isHungry, bool isReady) const {
    anim->SetBool("IsHungry", isHungry);
    anim->SetBool("IsReady", isReady);
}

void AnimalViewController::OnCollected() {
    ShowNeeds(true, false);
    anim->SetTrigger("Collect");
}

void AnimalViewController::OnClick() { anim->SetTrigger("Click"); }

void AnimalViewController::WalkAround() const {
    if (owner->Yard()) unit->MoveAround(owner->Yard()->GetPath());
}

void AnimalViewController::UpdateParent() {
    const Ref<MapObject> object =
        owner->Parent() ? owner->Parent()->GetData<ComponentMapObjectData>()->GetMapObject() : nullptr;
    // If there is no map object, the view keeps the parent it had, and a repeated announcement
    // doesn't subscribe twice.
    if (!object || object == parentMapObject) return;
    if (parentMapObject) parentMapObject->OnFlipChanged.Remove<&AnimalViewController::ApplyFlip>(this);
    parentMapObject = object;
    object->OnFlipChanged.Add<&AnimalViewController::ApplyFlip>(this);
    // The parent may have been flipped before this view subscribed, so its present flip is applied
    // at once.
    ApplyFlip();
}

// A flipped yard mirrors its animals too, so they would otherwise walk backwards.
void AnimalViewController::ApplyFlip() { unit->Appearance()->IsFlipped = parentMapObject->IsFlipped(); }

void AnimalViewController::MapOnDragStart(IMapObject& object) {
    // The event reports whichever object is dragged. While parentMapObject is null it matches none
    // of them.
    if (parentMapObject.Get() == &object) unit->Stop();
}

void AnimalViewController::MapOnDragEnd(IMapObject& object) {
    // Only a feeding animal was walking before the drag, so the others stay where they are.
    if (owner && parentMapObject.Get() == &object && state == EntityState::PRODUCE) WalkAround();
}

}  // namespace Tolvar::SDK
