#pragma once

#include "engine/events/Subscriptions.h"
#include "engine/scene/Component.h"
#include "entities/views/IEntityView.h"
#include "orders/boards/EntityDelivery.h"

namespace Tolvar::SDK {

/// The base of the components on a board's view. It binds to the board once, and stays idle on any other entity.
class DeliveryViewPart : public Component, public IEntityView {
public:
    static void Describe(TypeBuilder<DeliveryViewPart>& type) { type.Base<Component>(); }

    const Ref<EntityDelivery>& Owner() const { return owner; }

    void Init(EntityBase& entity, const EntityData& data) final;
    /// Overrides must call the base.
    void OnDestroy() override;

protected:
    DeliveryViewPart() = default;

    /// Called once `owner` is set.
    virtual void OnBound() = 0;

    /// Calls `handler` whenever an event of `DeliveryController` is raised for this component's board.
    template<class E, class F>
    void Follow(E& event, F handler) {
        subscriptions.Add(event, this, [this, handler](EntityDelivery& board) {
            if (owner == &board) handler();
        });
    }

    /// Runs `call` in the next frame, if this component and its board still exist then.
    template<class F>
    void CallNextFrame(F call) {
        PostCall(Action(this, [this, call] {
            if (owner && !owner->IsDestroyed()) call();
        }));
    }

    Ref<EntityDelivery> owner;
    Subscriptions subscriptions;

private:
    static void PostCall(Action<> call);
};

}  // namespace Tolvar::SDK
