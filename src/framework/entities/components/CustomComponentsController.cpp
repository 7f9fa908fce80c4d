/*
 * Attaches custom components to entities, detaches them, and saves and restores them under their
 * class names. Loading creates an object from each saved name, announces it through
 * OnDeserializeComponent, reads its fields and passes it to AddComponent, so Init runs on loaded
 * values. If the entity already has that class, the existing object takes the place of the new
 * one.
 */
#include "entities/components/CustomComponentsController.h"

#include <algorithm>

#include "core/data/JSONHelper.h"
#include "engine/log/Log.h"

namespace Tolvar::SDK {

constinit StaticEvent<EntityBase&, CustomComponent&> CustomComponentsController::OnCustomComponentAdd;
constinit StaticEvent<EntityBase&, CustomComponent&> CustomComponentsController::OnCustomComponentRemove;
constinit StaticEvent<const CustomComponentsController::SavedComponent&>
    CustomComponentsController::OnDeserializeComponent;

namespace {

// Matches the exact class, whereas GetCustomComponent also accepts subclasses. An entity can
// therefore hold both a component and one derived from it.
Shared<CustomComponent> FindExactly(const EntityBase& entity, const Type& type) {
    const auto& all = entity.Components();
    const auto found = std::ranges::find(all, &type, [](const auto& component) { return &Type::Of(*component); });
    return found != all.end() ? *found : nullptr;
}

}  // namespace

bool CustomComponentsController::AddComponent(EntityBase& entity, Shared<CustomComponent> component) {
    if (FindExactly(entity, Type::Of(*component))) return false;
    // Listed before Init, so that Init and the event's listeners can already find the component on
    // the entity.
    entity.components.push_back(component);
    component->Init(entity);
    OnCustomComponentAdd.Raise(entity, *component);
    return true;
}

bool CustomComponentsController::RemoveComponent(EntityBase& entity, CustomComponent& component) {
    // Keeps the component alive through the callbacks and the erase, as the entity's list may hold
    // the last other reference. It stays in that list until both callbacks have run.
    const Shared held(&component);
    component.OnRemove();
    OnCustomComponentRemove.Raise(entity, component);
    return std::erase(entity.components, held) > 0;
}

Shared<JsonObject> CustomComponentsController::Serialize(const EntityBase& entity) {
    const auto saved = MakeShared<JsonObject>();
    for (const Shared<CustomComponent>& component : entity.Components()) {
        // Names can't collide, because AddComponent admits one component of each exact class.
        saved->Set(Type::Of(*component).Name(), component->Serialize());
    }
    return saved;
}

void CustomComponentsController::Deserialize(EntityBase& entity, const JsonObject& saved) {
    for (const auto& [name, stored] : saved) {
        const Type* const type = Type::Find(name.View());
        const Shared<Counted> made = type != nullptr ? type->MakeCounted() : nullptr;
        const Shared component(dynamic_cast<CustomComponent*>(made.Get()));
        const Shared<JsonObject> fields = JSONHelper::GetRecord(stored);
        if (!fields) continue;
        // Raised before the check for a usable class, so listeners also receive entries whose name
        // yields no custom component.
        OnDeserializeComponent.Raise({entity, name.View(), fields});
        if (!component) {
            Log::Warning("{}: there is no component {}, left out", entity.ToString(), name.View());
            continue;
        }
        const auto existing = FindExactly(entity, *type);
        // A component that the entity has from its record is removed and added again, so that `Init` sees the loaded
        // state. It is the same object, so it keeps the fields that aren't saved.
        if (existing) {
            // Init rejects a component that is still initialised, and RemoveComponent doesn't call
            // DeInit, so it has to happen here.
            if (existing->IsInitialized()) existing->DeInit();
            RemoveComponent(entity, *existing);
        }
        const Shared<CustomComponent>& loaded = existing ? existing : component;
        bool isRead = false;
        JSONHelper::ReadRecord(stored, [&](const Shared<JsonObject>&) {
            loaded->Deserialize(fields);
            isRead = true;
        });
        // A new component whose fields couldn't be read is discarded. An existing one was removed
        // above, so it goes back even then, or the entity would lose it.
        if (isRead || existing) AddComponent(entity, loaded);
    }
}

}  // namespace Tolvar::SDK
