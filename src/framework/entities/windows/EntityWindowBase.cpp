/*
 * Remembers the entity that a window shows and announces it through OnOpenTarget, either from
 * OnOpen or when SetCurrentEntity swaps it.
 */
#include "entities/windows/EntityWindowBase.h"

namespace Tolvar::SDK {

constinit StaticEvent<const Ref<EntityBase>&> EntityWindowBase::OnOpenTarget;

void EntityWindowBase::Describe(TypeBuilder<EntityWindowBase>& type) {
    type.Name("Tolvar.SDK.EntityWindowBase").Base<WindowBase>();
}

void EntityWindowBase::SetCurrentEntity(const Ref<EntityBase>& entity, bool silent) {
    currentEntity = entity;
    if (!silent) OnOpenTarget.Raise(entity);
}

bool EntityWindowBase::Open(const Ref<EntityBase>& entity) {
    // Set before opening, because OnOpen raises the event with this field. It stays set even if
    // TryOpen rejects the entity.
    currentEntity = entity;
    return TryOpen(entity) && WindowBase::Open();
}

void EntityWindowBase::Open(const Ref<EntityBase>& entity, const Value& data) {
    currentEntity = entity;
    WindowBase::Open(data);
}

void EntityWindowBase::OnOpen() { OnOpenTarget.Raise(currentEntity); }

void EntityWindowBase::Enqueue(const Ref<EntityBase>& entity, Delay::Conditions conditions, Delay::Priority priority) {
    const auto open = [this, entity] {
        // Tested when the queue runs the action, as the entity may be gone by then.
        if (entity) Open(entity);
    };
    if (Delay::Queue()) Delay::Queue()->CallInQueue({}, Action(this, open), std::move(conditions), priority);
}

}  // namespace Tolvar::SDK
