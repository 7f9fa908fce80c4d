/*
 * Keeps a mode switcher on the mode named after an entity's current state. Init subscribes to the
 * entity and applies its present state at once; later changes arrive through OnStateChange.
 */
#include "entities/views/EntityStateViewController.h"

#include "entities/base/EntityBase.h"
#include "presentation/modes/ModeSwitcher.h"

namespace Tolvar::SDK {

void EntityStateViewController::Describe(TypeBuilder<EntityStateViewController>& type) {
    type.Base<Component>()
        .Field("_modeSwitcher", &EntityStateViewController::_modeSwitcher)
        .Field("useDefaultMode", &EntityStateViewController::useDefaultMode);
}

void EntityStateViewController::Init(EntityBase& entity, const EntityData&) {
    // Init may run again: without this, the former entity would keep calling this view.
    if (owner) owner->OnStateChangedEvent.Remove<&EntityStateViewController::OnStateChange>(this);
    owner = &entity;
    entity.OnStateChangedEvent.Add<&EntityStateViewController::OnStateChange>(this);
    OnStateChange(entity, entity.CurrentEntityState());  // the view may appear long after the last change
}

void EntityStateViewController::OnStateChange(EntityBase& entity, EntityState state) {
    if (&entity != owner.Get() || !_modeSwitcher) return;
    const std::string_view name = Enumeration::Of<EntityState>().NameOf(static_cast<int64_t>(state));
    // A false result means that the name selected no mode; with useDefaultMode off, no fallback is
    // tried.
    if (!_modeSwitcher->SetMode(name) && useDefaultMode) _modeSwitcher->SetMode(0);
}

}  // namespace Tolvar::SDK
