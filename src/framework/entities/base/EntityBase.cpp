/*
 * Creates, changes and destroys map entities and tells listeners about it. Create copies the
 * prototype held by a record, adds the copy to a registry, makes its component data, applies
 * defaults and then runs Init. Destroy takes the entity apart in stages: hooks, registry,
 * listeners, view and finally component data. The setters for flags and for the record raise
 * events only on a real change, whereas StateChange does so on each call.
 */
#include "entities/base/EntityBase.h"

#include <fmt/format.h>

#include "engine/assets/AssetNames.h"
#include "engine/log/Log.h"
#include "engine/types/Copier.h"
#include "engine/types/Fields.h"
#include "entities/components/CCCitizenTarget.h"
#include "entities/components/CustomComponentsController.h"
#include "entities/registry/PlayerEntities.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

// With constinit, these events are ready before any dynamic initialisation runs, so static objects
// in other source files can subscribe whatever their initialisation order.
constinit StaticEvent<EntityBase&> EntityBase::OnEntityCreate, EntityBase::OnInit, EntityBase::OnSerialize,
    EntityBase::OnComplete, EntityBase::OnIsCompleteChanged;
constinit StaticEvent<EntityBase&, bool> EntityBase::OnEntityDestroy, EntityBase::OnTemporaryFlagChanged;
constinit StaticEvent<EntityView&, bool> EntityBase::OnEntityVisibility;
constinit StaticEvent<bool(EntityBase&)> EntityBase::OnVisibilityConfirm;
constinit StaticEvent<const EntityBase::DataChange&> EntityBase::OnEntityDataChanged;
constinit StaticEvent<EntityBase&, const Shared<JsonObject>&> EntityBase::OnDeserialize;

void EntityBase::Describe(TypeBuilder<EntityBase>& type) {
    type.Name("Tolvar.SDK.EntityBase")
        .Field("isTemporary", &EntityBase::isTemporary)
        .Field("customComponents", &EntityBase::components);
}

Ref<EntityBase> EntityBase::Create(const Ref<SDK::EntityData>& data, Vec3 position, const EntityCreation& creation) {
    if (!data) return nullptr;
    const Ref<PlayerEntities> registry = creation.controller ? creation.controller : PlayerEntities::Active();
    const Shared<EntityBase> entity = CopyOf(data->SerializedBahaviour());
    entity->data = data;
    entity->id = creation.id;
    entity->isComplete = creation.isComplete;
    entity->controller = registry;
    entity->viewObjectPosition = registry->GetObject().ToLocal().Direction(position);
    registry->AddEntity(entity);

    entity->componentData.reserve(data->DataList().size());
    for (const Shared<ComponentData>& item : data->DataList()) {
        // Component data is made per entity, so two entities of the same record do not share it
        // through this list.
        entity->componentData.push_back(item->MakeFor(*entity));
    }
    // Defaults are applied before Init, so hooks and listeners already see the overridden fields
    // and the rotation.
    if (const EntityDefaultCache* const defaults = PlayerEntities::GetDefaults(entity->id)) {
        AssetNames context;
        if (const ValueMap* const fields = defaults->Fields.Map()) ReadFields(*entity, *fields, context);
        entity->viewObjectRotation = defaults->Rotation;
    }
    registry->RegisterStart(*entity);
    registry->RegisterShow(*entity);
    // The entity is still created if a hook throws, so that loading can go on to restore it.
    Guard(registry.Get(), [&] { entity->Init(); });
    // This has its own guard, so listeners hear of the entity even if Init threw.
    Guard(registry.Get(), [&] { OnEntityCreate.Raise(*entity); });
    return entity;
}

void EntityBase::Init() {
    // Indexing and rereading the size allow an Init to add further components, which would
    // invalidate an iterator. The temporary Shared keeps the component alive during its own call.
    for (size_t i = 0; i < components.size(); ++i) {
        if (!components[i]->IsInitialized()) Shared(components[i])->Init(*this);
    }
    OnInit.Raise(*this);
}

void EntityBase::Destroy(EntityDestruction destruction) {
    // The flag is set before any hook runs, so a nested or repeated call returns at once.
    if (std::exchange(isDestroyed, true)) return;
    // The registry owns the entity, so removal may drop the last other owner; this reference keeps
    // the object alive until the function ends.
    const Shared self(this);
    // The entity is still removed if a hook throws.
    Guard(controller.Get(), [this] { Deinit(); });
    controller->RemoveEntity(*this, destruction.isClearing);
    // Listeners run before the view is removed, so they can still reach it through ViewObject.
    Guard(controller.Get(), [&] { TellDestroyed(destruction.isClearing); });
    if (destruction.removeView) {
        ViewObjectDestroy();
    } else if (view) {
        // The view stays in the scene here, so component data is told to let go of it and its link
        // back to the entity is cleared.
        for (const Shared<ComponentData>& item : componentData) item->OnViewDisable();
        view->entity = nullptr;
    }
    for (const Shared<ComponentData>& item : componentData) item->Destroy();
}

void EntityBase::TellDestroyed(bool isClearing) {
    OnThisEntityDestroy.Raise(isClearing);
    if (!isClearing) controller->UpdateHidden(*this);
    OnEntityDestroy.Raise(*this, isClearing);
    for (size_t i = 0; i < components.size(); ++i) {
        if (components[i]->IsInitialized()) Shared(components[i])->DeInit();
    }
}

void EntityBase::SetEntityData(const Ref<SDK::EntityData>& replacement) {
    // The entity's own record is stored as no override, so passing either that record or null
    // restores the original.
    const Ref<SDK::EntityData> newOverride = replacement == data ? nullptr : replacement;
    if (newOverride == dataOverride) return;
    const SDK::EntityData& next = newOverride ? *newOverride : *data;
    controller->MoveEntity(*this, EntityData(), next);
    // The override is assigned only after this event, so listeners that call EntityData still get
    // the previous record.
    OnEntityDataChanged.Raise({*this, EntityData(), next});
    dataOverride = newOverride;
}

std::string EntityBase::ToString() const { return fmt::format("{} - {}", Name(), id.GetValue()); }

Ref<SDK::Player> EntityBase::Player() const { return controller ? controller->GetPlayer() : nullptr; }

void EntityBase::StateChange(EntityState newState) {
    // The hook may substitute another state, and everything below uses its answer. Component data
    // is told while CurrentEntityState still returns the old one.
    newState = OnStateChanged(newState);
    for (const Shared<ComponentData>& item : componentData) item->OnStateChanged(newState);
    const EntityState before = std::exchange(state, newState);
    OnAfterStateChanged(before, newState);
    OnStateChangedEvent.Raise(*this, state);
}

bool EntityBase::CitizenTargetIsBusy() const {
    const auto target = CustomComponentsController::GetCustomComponent<CCCitizenTarget>(*this);
    return target && target->isBusy;
}

void EntityBase::SetCitizenTargetIsBusy(bool value) {
    CustomComponentsController::AddComponent(*this, MakeShared<CCCitizenTarget>());  // Does nothing if already present.
    CustomComponentsController::GetCustomComponent<CCCitizenTarget>(*this)->isBusy = value;
}

void EntityBase::SetTemporary(bool value) {
    if (std::exchange(isTemporary, value) != value) OnTemporaryFlagChanged.Raise(*this, value);
}

void EntityBase::SetComplete(bool value) {
    if (std::exchange(isComplete, value) == value) return;
    // Going from false to true raises both events, going back raises only the second, and setting
    // the same value raises neither.
    if (isComplete) OnComplete.Raise(*this);
    OnIsCompleteChanged.Raise(*this);
}

}  // namespace Tolvar::SDK
