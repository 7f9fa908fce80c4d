#pragma once

#include "core/data/TypeSerialized.h"
#include "engine/events/Subscriptions.h"
#include "engine/scene/Component.h"
#include "entities/views/IEntityView.h"

namespace Tolvar::SDK {

class ComponentMapObjectData;

/// Base of the view components that show a repair. It delays their set-up until the profile has loaded.
class RepairViewBase : public Component, public IEntityView {
public:
    static void Describe(TypeBuilder<RepairViewBase>& type) { type.Base<Component>(); }

    void Init(EntityBase& entity, const EntityData& data) override;
    /// Ends all subscriptions, including the one to taps.
    void UnSubscribe() { subscriptions.Clear(); }
    void OnDestroy() override { UnSubscribe(); }
    /// Returns the class of the entity window that replaces the start dialog, or null.
    TypeSerialized WndType() const { return repairWindow; }

protected:
    /// Called once the entity, its view and the loaded profile all exist.
    virtual void SubInit() = 0;
    /// Calls `handler` whenever `event` is raised for this view's entity.
    template<class E, class F>
    void Follow(E& event, F handler) {
        subscriptions.Add(event, this, [this, handler](EntityBase& entity) {
            if (owner == &entity) handler();
        });
    }

    TypeSerialized repairWindow = nullptr;

    Ref<EntityBase> owner;
    Ref<ComponentMapObjectData> map;
    Subscriptions subscriptions;

private:
    void Begin();
};

}  // namespace Tolvar::SDK
