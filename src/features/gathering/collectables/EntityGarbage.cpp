/*
 * Clears obstacles life by life, and lets one kind leave another entity in its place. An ordinary
 * collection runs in the base class and reaches this code through CollectLivesChange. A morphable
 * whose view can be rubbed clean handles the collection itself, and its DestroySelf then swaps it
 * for the target.
 */
#include "gathering/collectables/EntityGarbage.h"

#include "core/localisation/Language.h"
#include "entities/map/ComponentMapObject.h"
#include "entities/registry/PlayerEntities.h"
#include "gathering/collectables/SwipeCleanTarget.h"
#include "gui/toasts/SoaringText.h"

namespace Tolvar::SDK {

constinit StaticEvent<EntityGarbage&> EntityGarbage::OnRemoved;

void EntityGarbage::Describe(TypeBuilder<EntityGarbage>& type) {
    type.Name("Tolvar.SDK.Entities.EntityGarbage").Base<EntityFixedCollectable>();
}

void EntityGarbage::Init() {
    EntityFixedCollectable::Init();
    GetData<ComponentMapObjectData>()->SetDraggable(false);
}

void EntityGarbage::CollectLivesChange() {
    OfferDefaultAnimation();
    EntityFixedCollectable::CollectLivesChange();
    if (lives > 0) SoaringText::Show(Language::Get("garbage_again"), 2);
}

void EntityGarbage::Destroy(EntityDestruction destruction) {
    if (IsDestroyed()) return;
    // Listeners of OnRemoved may release other references to the garbage, so this one keeps it
    // alive until the base class is done.
    const Shared self(this);
    if (!destruction.isClearing) OnRemoved.Raise(*this);
    EntityFixedCollectable::Destroy(destruction);
}

Shared<JsonObject> EntityGarbage::Serialize() {
    if (!IsDefault()) return EntityFixedCollectable::Serialize();
    if (Lives() == LivesMax()) return nullptr;
    const auto saved = MakeShared<JsonObject>();
    saved->Set("eId", ID());
    saved->Set("lv", int{Lives()});
    return saved;
}

// EntityMorphable -----------------------------------------------------------------------------------------------------

void EntityMorphable::Describe(TypeBuilder<EntityMorphable>& type) {
    type.Name("Tolvar.SDK.Entities.EntityMorphable").Base<EntityGarbage>().Field("target", &EntityMorphable::target);
}

CollectResult EntityMorphable::Collect(bool forced, Ref<ItemData> tool) {
    if (IsDestroyed() || !SwipeCleanTarget::Of(*this)) return EntityGarbage::Collect(forced, tool);
    if (!tool) tool = ItemRequired();
    const bool takesTool = !forced && tool && UseItem();
    // The tool is checked before the drop is paid and taken after it, so an error leaves nothing
    // half done. StorageError needs an unforced collection without a tool, since a tool also lifts
    // the storage limit.
    if (takesTool && !CanRemoveItem(tool->ID(), 1)) return CollectResult::RequiredItemError;
    if (!TryCollect(forced || tool)) return CollectResult::StorageError;
    if (takesTool) RemoveItem(tool->ID(), 1, ViewGameObject());
    lives = 0;
    DestroySelf();
    return CollectResult::Success;
}

void EntityMorphable::DestroySelf() {
    const Shared self(this);
    const Ref<SceneObject> object = ViewGameObject();
    // The view outlives the entity briefly because its position decides where the target appears.
    // Without a view, no target is created.
    Destroy({.removeView = false});
    if (!object) return;
    const Vec3 position = object->Position();
    object->Destroy();
    Create(target, position, {.controller = Controller()});
}

}  // namespace Tolvar::SDK
