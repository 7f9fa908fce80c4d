#pragma once

#include "engine/scene/SceneObject.h"
#include "entities/base/EntityBase.h"
#include "items/payment/PaymentTag.h"
#include "items/stacks/Item.h"

namespace Tolvar::SDK {

class EntityAvatar;

/// Anything that an avatar may be asked to work on: an entity, a scene object or a component.
using InteractionTarget = Ref<Tracked>;

template<class T>
Ref<T> TargetAs(const InteractionTarget& target) {
    return dynamic_cast<T*>(target.Get());
}

/// Returns `target` if it is a scene object, or its object if it is a component. Returns null for anything else.
Ref<SceneObject> SceneObjectOfTarget(const InteractionTarget& target);

class ComponentFinder {
public:
    /// Returns `target` if it is a T, or else the first T on its scene object.
    template<class T>
    static Ref<T> FindComponent(const InteractionTarget& target) {
        if (const Ref<T> itself = TargetAs<T>(target)) return itself;
        const Ref<SceneObject> object = SceneObjectOfTarget(target);
        return object ? object->Find<T>() : nullptr;
    }
};

/// What an interaction costs. The avatar and the bubbles only check the price; the handle takes it.
struct InteractionPayment {
    ItemList price = {};
    /// The origin of payment dialogs.
    Ref<SceneObject> paymentObject = {};
    PaymentTag statTag = {};
    /// Whether the interaction is offered for watching a video.
    bool forAd = false;
};

/// An avatar's knowledge of one kind of target: which objects it accepts, what working on them costs, and what that
/// does. Derive from InteractionHandleOf.
class InteractionHandle : public Counted {
public:
    static void Describe(TypeBuilder<InteractionHandle>& type);

    /// Set from before Init until after DeInit.
    Ref<EntityAvatar> Owner;

    virtual void Init() {}
    virtual void DeInit() {}

    /// By default an interaction is free.
    virtual InteractionPayment GetPaymentData(const InteractionTarget& target);
    /// Returns whether this handle is the first choice for `target`.
    virtual bool CanHandlePrimary(const InteractionTarget& /*target*/) { return false; }
    virtual bool CanHandle(const InteractionTarget& /*target*/) { return true; }
    /// Returns whether the avatar may work on `target` now.
    virtual bool CanInteract(const InteractionTarget& target) {
        return target && (CanHandlePrimary(target) || CanHandle(target));
    }
    /// Applies the effect. It is called once, unless the interaction is cancelled.
    virtual void Interact(const InteractionTarget& target) = 0;
    /// Called by animators before the work animation. The entity and tag animators call it even before the walk.
    virtual void OnBeforeInteractAnimation(const InteractionTarget& /*target*/) {}

    /// Returns whether the avatar must be able to walk to the target.
    virtual bool RequireContact() const { return true; }
    /// Returns whether taps on targets are ignored.
    virtual bool SkipBubble() const { return false; }
    /// Returns whether the nearest similar target may be offered next.
    virtual bool AutoSelectNextTarget() const { return false; }

    /// Returns the object that the handle really works on, such as the entity of a view. Null if there is none.
    virtual InteractionTarget Convert(const InteractionTarget& /*target*/) { return nullptr; }
    bool CanConvert(const InteractionTarget& target) { return static_cast<bool>(Convert(target)); }
    /// Like Convert, but falls back to `target` itself.
    InteractionTarget ConvertOrKeep(const InteractionTarget& target);

    bool CanReach(const InteractionTarget& target) const;
};

/// A handle for targets of class T, which may be an entity, a component or an interface. It also accepts a scene
/// object that carries a T or shows an entity that is one, and any component of such an object.
///
/// Subclasses override the overloads that take a T.
template<class T>
class InteractionHandleOf : public InteractionHandle {
public:
    /// Returns the T that a target stands for, or null.
    using ObjectConverter = Ref<T> (*)(const InteractionTarget&);
    /// Adds a converter for all handles of T. It is tried before the earlier ones and the default rules.
    static void AddConverter(ObjectConverter converter) {
        if (std::ranges::count(converters, converter) == 0) converters.insert(converters.begin(), converter);
    }

    static Ref<T> ConvertTyped(const InteractionTarget& target) {
        if (const Ref<T> itself = TargetAs<T>(target)) return itself;
        for (const ObjectConverter converter : converters) {
            if (const Ref<T> converted = converter(target)) return converted;
        }
        if constexpr (std::is_base_of_v<EntityBase, T>) {
            const Ref<EntityView> view = ComponentFinder::FindComponent<EntityView>(target);
            return view ? TargetAs<T>(view->Entity()) : nullptr;
        } else {
            return ComponentFinder::FindComponent<T>(target);
        }
    }

    InteractionTarget Convert(const InteractionTarget& target) override {
        return dynamic_cast<Tracked*>(ConvertTyped(target).Get());
    }
    bool CanHandlePrimary(const InteractionTarget& target) override { return static_cast<bool>(TargetAs<T>(target)); }
    bool CanHandle(const InteractionTarget& target) override { return CanConvert(target); }

    InteractionPayment GetPaymentData(const InteractionTarget& target) override {
        const Ref<T> typed = ConvertTyped(target);
        return typed ? GetPaymentData(*typed) : InteractionHandle::GetPaymentData(target);
    }
    bool CanInteract(const InteractionTarget& target) override {
        const Ref<T> typed = InteractionHandle::CanInteract(target) ? ConvertTyped(target) : nullptr;
        return typed && CanInteract(*typed);
    }
    void Interact(const InteractionTarget& target) override {
        if (const Ref<T> typed = ConvertTyped(target)) Interact(*typed);
    }
    void OnBeforeInteractAnimation(const InteractionTarget& target) override {
        if (const Ref<T> typed = ConvertTyped(target)) OnBeforeInteractAnimation(*typed);
    }

    virtual InteractionPayment GetPaymentData(T& target) {
        return InteractionHandle::GetPaymentData(dynamic_cast<Tracked*>(&target));
    }
    virtual bool CanInteract(T& target) = 0;
    virtual void Interact(T& target) = 0;
    virtual void OnBeforeInteractAnimation(T& /*target*/) {}

private:
    static inline std::vector<ObjectConverter> converters;  // the newest first
};

}  // namespace Tolvar::SDK
