#pragma once

#include "entities/base/EntityBase.h"
#include "gui/windows/GUIManager.h"

namespace Tolvar::SDK {

/// Base class for windows that show one entity, such as a building's production. `CurrentEntity` stays set after the
/// window closes.
class EntityWindowBase : public WindowBase {
public:
    static void Describe(TypeBuilder<EntityWindowBase>& type);

    /// Raised when a window is opened for an entity.
    static StaticEvent<const Ref<EntityBase>&> OnOpenTarget;

    const Ref<EntityBase>& CurrentEntity() const { return currentEntity; }
    /// Changes the entity of a window that is already open. With `silent`, no event is raised.
    void SetCurrentEntity(const Ref<EntityBase>& entity, bool silent = false);

    using WindowBase::Open;
    /// Opens the window for `entity`. Returns false if the window rejects the entity or doesn't open.
    virtual bool Open(const Ref<EntityBase>& entity);
    virtual void Open(const Ref<EntityBase>& entity, const Value& data);
    /// Opens the window for `entity` once `conditions` hold, if the entity still exists then.
    void Enqueue(const Ref<EntityBase>& entity, Delay::Conditions conditions, Delay::Priority priority);

    /// Tries to open the window of class `T` for `entity`. Returns the window even if it didn't open, or null if no
    /// such window exists.
    template<class T>
    static Ref<T> OpenFor(const Ref<EntityBase>& entity) {
        const Ref<T> window = GUIManager::GetWindow<T>();
        if (window) static_cast<EntityWindowBase&>(*window).Open(entity);
        return window;
    }
    /// Like `OpenFor`, but queues the opening until `conditions` hold.
    template<class T>
    static Ref<T> OpenQueuedFor(const Ref<EntityBase>& entity, Delay::Conditions conditions = Delay::Defaults(),
                                Delay::Priority priority = {}) {
        const Ref<T> window = GUIManager::GetWindow<T>();
        if (window) static_cast<EntityWindowBase&>(*window).Enqueue(entity, std::move(conditions), priority);
        return window;
    }

protected:
    using WindowBase::TryOpen;
    /// Override and return false to reject an entity.
    virtual bool TryOpen(const Ref<EntityBase>&) { return true; }
    /// Overrides must call the base.
    void OnOpen() override;

private:
    Ref<EntityBase> currentEntity;
};

}  // namespace Tolvar::SDK
