#pragma once

#include "entities/base/EntityBase.h"
#include "gui/windows/GUIManager.h"

namespace Tolvar::SDK {

/// A window about one entity: a building's production, its upgrades. The target stays after the window has closed.
class EntityWindowBase : public WindowBase {
public:
    static void Describe(TypeBuilder<EntityWindowBase>& type);

    /// An entity has a window open on it.
    static StaticEvent<const Ref<EntityBase>&> OnOpenTarget;

    const Ref<EntityBase>& CurrentEntity() const { return currentEntity; }
    /// For a window that is open already. Silently: nobody is told.
    void SetCurrentEntity(const Ref<EntityBase>& entity, bool silent = false);

    using WindowBase::Open;
    /// False when the window refuses the entity, or doesn't open.
    virtual bool Open(const Ref<EntityBase>& entity);
    virtual void Open(const Ref<EntityBase>& entity, const Value& data);

    /// The window of this class, opened or not; none when there is none.
    template<class T>
    static Ref<T> OpenFor(const Ref<EntityBase>& entity) {
        const Ref<T> window = GUIManager::GetWindow<T>();
        if (window) static_cast<EntityWindowBase&>(*window).Open(entity);
        return window;
    }
    /// The same as soon as the conditions hold, by default those of all queued calls.
    template<class T>
    static Ref<T> OpenQueuedFor(const Ref<EntityBase>& entity, Delay::Conditions conditions = Delay::Defaults(),
                                Delay::Priority priority = {}) {
        const Ref<T> window = GUIManager::GetWindow<T>();
        if (window) static_cast<EntityWindowBase&>(*window).Enqueue(entity, std::move(conditions), priority);
        return window;
    }

protected:
    using WindowBase::TryOpen;
    /// False refuses the entity.
    virtual bool TryOpen(const Ref<EntityBase>&) { return true; }
    /// Heirs call the base.
    void OnOpen() override;

private:
    void Enqueue(const Ref<EntityBase>& entity, Delay::Conditions conditions, Delay::Priority priority);

    Ref<EntityBase> currentEntity;
};

}  // namespace Tolvar::SDK
