#pragma once

#include "characters/pets/ICompanionWindow.h"
#include "core/data/TypeSerialized.h"
#include "itemgui/speedup/ITargetedWindow.h"

namespace Tolvar::SDK {

/// A targeted window that reports when its targets change.
class IDynamicTargetedWindow : public ITargetedWindow {
public:
    Event<const std::vector<Ref<EntityBase>>&> OnTargetsChanged;
};

/// The window that is linked to pets. It is never shown itself: it opens the window for the pet's state, replaces that
/// window when the state changes, and steps from one pet to the next.
class UICompanionRouter final : public EntityWindowBase, public IDynamicTargetedWindow {
public:
    static void Describe(TypeBuilder<UICompanionRouter>& type);

    struct Route {
        static void Describe(TypeBuilder<Route>& type);

        Ref<ICompanionWindow> Window() const;

        std::string state;
        TypeSerialized windowType = nullptr;
        float delay = 0;  // The seconds for which the window stays open after its state has ended.
    };

    using EntityWindowBase::Open;
    /// Opens the window for the pet's state in the next frame. Always returns false.
    bool Open(const Ref<EntityBase>& entity) override;
    void OpenWindow(EntityCompanion& pet);

    bool CanSwitchCompanion() const { return activeCompanions.size() > 1; }
    void NextCompanion() { Step(1); }
    void PrevCompanion() { Step(-1); }
    void SwitchCompanion(EntityCompanion& pet);

    std::vector<Ref<EntityBase>> GetTargets() const override;

private:
    Ref<ICompanionWindow> GetWindow(const Ref<CompanionState>& state) const;
    float GetDelay(const Ref<ICompanionWindow>& window) const;
    bool IsCompanionActive(const EntityCompanion& pet) const;
    bool IsShowing(const Ref<EntityCompanion>& pet) const { return currentWindow && currentWindow->Companion() == pet; }
    void Step(int step);
    void OnStateChanged(EntityCompanion& pet, const Ref<CompanionState>& state);
    void OnWindowClosed(WindowBase& window);

    std::vector<Route> routes;
    std::vector<std::string> switchingFilter;  // If not empty, the arrows reach only pets in the states of these names.

    Ref<ICompanionWindow> currentWindow;
    std::vector<Ref<EntityCompanion>> activeCompanions;
};

}  // namespace Tolvar::SDK
