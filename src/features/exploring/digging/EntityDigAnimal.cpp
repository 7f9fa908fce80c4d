/*
 * Reacts when a buried animal has been dug out: the completion handler shows it as ready,
 * registers the tap that brings up its message and hands `zooEntity` to the transfer. If the view
 * is enabled when the animal is already complete, it only shows the ready state, so the transfer
 * isn't repeated.
 */
#include "exploring/digging/EntityDigAnimal.h"

#include "core/runtime/Messages.h"
#include "engine/types/TypeBuilder.h"
#include "entities/map/ComponentMapObject.h"
#include "entities/registry/EntitiesTransfer.h"
#include "entities/views/ComponentAnimator.h"

namespace Tolvar::SDK {

void EntityDigAnimal::Describe(TypeBuilder<EntityDigAnimal>& type) {
    type.Base<EntityBase>()
        .Field("zooEntity", &EntityDigAnimal::zooEntity)
        .Field("localTag", &EntityDigAnimal::localTag);
}

void EntityDigAnimal::OnViewEnable() {
    EntityBase::OnViewEnable();
    // Removing first keeps a single subscription when the view is enabled again. With two,
    // completion could be handled twice.
    OnComplete.Remove<&EntityDigAnimal::AnimalCompleted>(this);
    if (IsComplete()) return ShowReady();
    OnComplete.Add<&EntityDigAnimal::AnimalCompleted>(this);
}

void EntityDigAnimal::AnimalCompleted(EntityBase& entity) {
    // The event passes the entity that was completed, and others are ignored.
    if (&entity != this) return;
    OnComplete.Remove<&EntityDigAnimal::AnimalCompleted>(this);
    GetData<ComponentMapObjectData>()->OnSelectFirst.Add<&EntityDigAnimal::OnTap>(this);
    ShowReady();
    AddToZoo();
}

void EntityDigAnimal::ShowReady() const {
    if (const auto animator = GetData<ComponentAnimatorData>()) animator->SetBool("IsReady", true);
}

void EntityDigAnimal::AddToZoo() const {
    if (zooEntity && EntitiesTransfer::Instance()) EntitiesTransfer::Instance()->Add(*zooEntity);
}

bool EntityDigAnimal::OnTap() {
    constexpr float ToastSeconds = 2.5f;
    if (IsComplete()) Messages::Show(localTag.Text(), ToastSeconds);
    return IsComplete();
}

}  // namespace Tolvar::SDK
