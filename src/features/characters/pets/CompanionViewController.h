#pragma once

#include "characters/pets/EntityCompanion.h"
#include "engine/events/Subscriptions.h"
#include "engine/pools/Pool.h"
#include "entities/views/IEntityView.h"
#include "world/bubbles/BubbleIcon.h"

namespace Tolvar::SDK {

class BubbleNode;

/// The part of CompanionViewController that doesn't depend on the class of the state.
class CompanionViewControllerBase : public Component, public IEntityView, public Pooled {
public:
    static void Describe(TypeBuilder<CompanionViewControllerBase>& type);

    /// Returns whether the controller is awake.
    bool IsActive() const { return isActive; }

    void Init(EntityBase& entity, const EntityData& data) override;
    void OnReturned() override { Release(); }

protected:
    /// Overrides must call the base.
    virtual void Activate();
    virtual void Deactivate();
    virtual void OnWindowOpened();
    virtual void OnWindowClosed();

    /// Shows a bubble in the group `key`, replacing any group with that key.
    void InitBubble(const OwnerKey& key, BubbleType type, const Ref<Sprite>& icon);
    void HideBubble();
    void PlayAnimation(const std::string& trigger) const;

    Ref<EntityCompanion> owner;
    /// The subscriptions that last while the controller is awake.
    Subscriptions subscriptions;

private:
    virtual const Type& StateType() const = 0;
    Ref<SDK::BubbleNode> BubbleNode() const;
    /// Wakes the controller or puts it to sleep, according to the pet's state.
    void Refresh();
    void Release();

    Ref<StateAnimator> animator;
    Ref<BubbleIcon> bubble;
    bool isActive = false;
    Subscriptions petSubscriptions;
};

/// A component of a pet's view that is awake while the pet is repaired and in its state of class T. It stays asleep for
/// the pets of other profiles.
template<class T>
class CompanionViewController : public CompanionViewControllerBase {
public:
    static void Describe(TypeBuilder<CompanionViewController>& type) {
        type.template Base<CompanionViewControllerBase>();
    }

protected:
    /// Returns null if there is no pet, or if it has no such state.
    Ref<T> State() const { return owner ? owner->template GetState<T>() : nullptr; }

    /// Subscribes `handler` while the controller is awake. It is called only for this pet's state, and gets the
    /// event's remaining arguments.
    template<class... A, class F>
    void ListenToState(StaticEvent<T&, A...>& event, F handler) {
        subscriptions.Add(event, this, [this, handler](T& sender, A... rest) {
            if (State() == &sender) handler(rest...);
        });
    }

private:
    const Type& StateType() const final { return Type::Of<T>(); }
};

}  // namespace Tolvar::SDK
