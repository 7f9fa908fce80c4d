#pragma once

#include "characters/pets/EntityCompanion.h"
#include "entities/windows/EntityWindowBase.h"

namespace Tolvar::SDK {

/// A window that serves one state of a pet. UICompanionRouter opens it.
class ICompanionWindow {
public:
    virtual ~ICompanionWindow() = default;

    virtual Ref<EntityCompanion> Companion() const = 0;
    virtual const Type& SupportedState() const = 0;
    /// Returns true if the window has opened for the pet.
    virtual bool Open(EntityCompanion& pet) = 0;
    virtual void Close() = 0;
    /// Announces that the window will be closed in `seconds`.
    virtual void PreClose(float /*seconds*/) {}
};

/// Implements ICompanionWindow for the state class T on top of a kind of entity window.
template<class T, class Window = EntityWindowBase>
class CompanionWindowBase : public Window, public ICompanionWindow {
public:
    static void Describe(TypeBuilder<CompanionWindowBase>& type) { type.template Base<Window>(); }

    Ref<EntityCompanion> Companion() const override { return companion; }
    const Type& SupportedState() const override { return Type::Of<T>(); }

    using Window::Open;
    /// Returns false if the pet is in another state.
    bool Open(EntityCompanion& pet) override {
        Window::Close();
        companion = &pet;
        state = dynamic_cast<T*>(pet.ActiveState().Get());
        return state && (!MustOpen() || Window::Open(Ref<EntityBase>(&pet)));
    }
    void Close() override { Window::Close(); }

protected:
    CompanionWindowBase() = default;

    /// A subclass returns false to act on the pet without showing a window.
    virtual bool MustOpen() const { return true; }

    using Window::TryOpen;
    bool TryOpen() override { return static_cast<bool>(state); }
    void OnAfterClose() override {
        Window::OnAfterClose();
        companion = nullptr;
        state = nullptr;
    }

    Ref<EntityCompanion> companion;
    Ref<T> state;
};

}  // namespace Tolvar::SDK
