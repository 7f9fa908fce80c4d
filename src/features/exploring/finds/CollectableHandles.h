#pragma once

#include "characters/avatar/InteractionHandle.h"
#include "exploring/finds/EntityPresent.h"

namespace Tolvar::SDK {

/// The rules that the avatar's handles for collectables share. The price is the target's tool.
template<class T>
class CollectableHandleOf : public InteractionHandleOf<T> {
public:
    /// A target for which the player lacks the tool is accepted too, so that its bubble can offer to buy it.
    bool CanInteract(T& target) override {
        return target.CanCollect() || (target.IsCollectable() && target.Lives() > 0 && !target.IsTemporary());
    }

    InteractionPayment GetPaymentData(T& target) override {
        InteractionPayment payment = InteractionHandleOf<T>::GetPaymentData(target);
        if (target.UseItem() && target.ItemRequired())
            payment.price = {MakeShared<Item>(target.ItemRequired(), target.ItemCount())};
        return payment;
    }

    void Interact(T& target) override { target.Collect(); }
};

/// Lets an avatar collect any collectable. List it after the handles for particular kinds.
class InteractionHandleCollectable final : public CollectableHandleOf<EntityCollectable> {
public:
    static void Describe(TypeBuilder<InteractionHandleCollectable>& type);

    bool AutoSelectNextTarget() const override { return true; }
};

/// Lets an avatar open presents.
class InteractionHandlePresents final : public CollectableHandleOf<EntityPresent> {
public:
    static void Describe(TypeBuilder<InteractionHandlePresents>& type);

    InteractionPayment GetPaymentData(EntityPresent& present) override;
};

}  // namespace Tolvar::SDK
