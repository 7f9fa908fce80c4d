/*
 * Chooses which pet window is shown and swaps it as the pet's state changes. Open waits a frame
 * and calls OpenWindow, which finds the route by state name and keeps the window in currentWindow.
 * A state change closes that window after the route's delay and calls OpenWindow again; the arrows
 * reach it for another pet through Step and SwitchCompanion. currentWindow is cleared when its
 * closing is reported.
 */
#include "characters/pets/UICompanionRouter.h"

#include <algorithm>

#include "entities/registry/PlayerEntities.h"
#include "world/camera/GameCamera.h"
#include "world/map/SelectionHighlight.h"

namespace Tolvar::SDK {

void UICompanionRouter::Route::Describe(TypeBuilder<Route>& type) {
    type.Field("state", &Route::state).Field("windowType", &Route::windowType).Field("delay", &Route::delay);
}

Ref<ICompanionWindow> UICompanionRouter::Route::Window() const {
    return windowType != nullptr ? dynamic_cast<ICompanionWindow*>(GUIManager::GetWindow(*windowType).Get()) : nullptr;
}

void UICompanionRouter::Describe(TypeBuilder<UICompanionRouter>& type) {
    type.Name("Tolvar.SDK.GUI.Companion.UICompanionRouter")
        .Base<EntityWindowBase>()
        .Field("routes", &UICompanionRouter::routes)
        .Field("switchingFilter", &UICompanionRouter::switchingFilter);
}

// Opening -------------------------------------------------------------------------------------------------------------

bool UICompanionRouter::Open(const Ref<EntityBase>& entity) {
    const Ref<EntityCompanion> pet = dynamic_cast<EntityCompanion*>(entity.Get());
    if (!pet) return false;
    // The list for the arrows is taken once per opening. It can lack the opened pet itself, if
    // that isn't repaired or the filter leaves it out.
    activeCompanions = PlayerEntities::Current()->FindAll<EntityCompanion>(
        [this](const EntityCompanion& each) { return IsCompanionActive(each); });
    Delay::Call(Action(this, [this, pet] {
        if (pet) OpenWindow(*pet);
    }));
    return false;
}

void UICompanionRouter::OpenWindow(EntityCompanion& pet) {
    const Ref<ICompanionWindow> window = GetWindow(pet.ActiveState());
    // A window may decline, as UICompanionRewards does once its work is done; currentWindow then
    // stays as it was.
    if (!window || !window->Open(pet)) return;
    currentWindow = window;
    // The router's object is never activated, so it can't subscribe in OnCreate.
    subscriptions.Add<&UICompanionRouter::OnStateChanged>(EntityCompanion::OnCompanionStateChanged, this);
    subscriptions.Add<&UICompanionRouter::OnWindowClosed>(GUIManager::OnWindowClosed, this);
    OnTargetsChanged.Raise(GetTargets());
}

Ref<ICompanionWindow> UICompanionRouter::GetWindow(const Ref<CompanionState>& state) const {
    const auto route = state ? std::ranges::find(routes, state->Name(), &Route::state) : routes.end();
    return route != routes.end() ? route->Window() : nullptr;
}

// If several routes share the window, the delay of the first one counts.
float UICompanionRouter::GetDelay(const Ref<ICompanionWindow>& window) const {
    const auto route = std::ranges::find(routes, window, &Route::Window);
    return route != routes.end() ? route->delay : 0;
}

std::vector<Ref<EntityBase>> UICompanionRouter::GetTargets() const {
    if (!currentWindow) return {};
    return {currentWindow->Companion()};
}

void UICompanionRouter::OnStateChanged(EntityCompanion& pet, const Ref<CompanionState>& state) {
    if (!IsShowing(&pet) || (state && &Type::Of(*state) == &currentWindow->SupportedState())) return;
    const float delay = GetDelay(currentWindow);
    if (delay > 0) currentWindow->PreClose(delay);
    // During the delay the window may be closed or show another pet, so the check is repeated.
    // With a delay of 1.5, PreClose runs now and Close 1.5 seconds later; OpenWindow then reads
    // the pet's state of that moment, not the one reported here.
    const Action<> replace(this, [this, shown = Ref(&pet)] {
        if (!IsShowing(shown)) return;
        currentWindow->Close();
        if (shown) OpenWindow(*shown);
    });
    Delay::CallIn(replace, delay, this);
}

void UICompanionRouter::OnWindowClosed(WindowBase& window) {
    if (dynamic_cast<ICompanionWindow*>(&window) == currentWindow.Get()) currentWindow = nullptr;
}

// Stepping between pets -----------------------------------------------------------------------------------------------

bool UICompanionRouter::IsCompanionActive(const EntityCompanion& pet) const {
    return pet.ActiveState() && pet.IsRepaired() &&
           (switchingFilter.empty() || std::ranges::count(switchingFilter, pet.ActiveState()->Name()) > 0);
}

void UICompanionRouter::Step(int step) {
    // Pets that are gone are dropped first, so they count neither for CanSwitchCompanion nor for
    // the wrap-around.
    std::erase_if(activeCompanions, [](const Ref<EntityCompanion>& pet) { return !pet; });
    if (!currentWindow || !CanSwitchCompanion()) return;
    const auto count = std::ssize(activeCompanions);
    auto position = std::ranges::find(activeCompanions, currentWindow->Companion()) - activeCompanions.begin();
    if (position == count && step > 0) --position;  // An unlisted pet stands between the last and the first.
    // Adding count keeps the sum from going negative. With three pets, a step of -1 from position
    // 0 gives (0 - 1 + 3) % 3 = 2, the last. An unlisted pet at 3 also steps back to 2, and
    // forward, lowered to 2, it reaches 0.
    SwitchCompanion(*activeCompanions[static_cast<size_t>((position + step + count) % count)]);
}

void UICompanionRouter::SwitchCompanion(EntityCompanion& pet) {
    // The old window is closed first, since OpenWindow overwrites the only reference kept to it
    // here.
    if (currentWindow) currentWindow->Close();
    if (GameCamera::Instance() && pet.ViewObject()) GameCamera::Instance()->Follow(*pet.ViewGameObject());
    SelectionHighlight::Mark(pet.ViewGameObject());
    OpenWindow(pet);
}

}  // namespace Tolvar::SDK
