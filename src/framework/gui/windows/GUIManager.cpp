/*
 * Prepares the windows below its object and answers which of them are open. On creation it takes
 * over from any former instance, then a coroutine lists the windows, activates them for a frame
 * and deactivates those that didn't open. The lists of existing and opened windows belong to
 * WindowBase; the lookups and closing functions here read them and skip null entries. Each update
 * drops the part requests of dead owners and turns the back key into Escape.
 */
#include "gui/windows/GUIManager.h"

#include <algorithm>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Graphic.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Material.h"
#include "engine/input/Input.h"
#include "engine/input/Screen.h"

namespace Tolvar::SDK {

namespace {

constexpr auto isOwnerDead = [](const auto& request) { return request.first.IsDead(); };

}  // namespace

constinit Ref<GUIManager> GUIManager::instance;
constinit Ref<Engine::Canvas> GUIManager::canvas;
constinit bool GUIManager::isInitializing = true;

// References to the events of WindowBase, not events of their own: a listener added under either
// name hears the same calls.
constinit StaticEvent<WindowBase&>& GUIManager::OnWindowOpened = WindowBase::OnOpened;
constinit StaticEvent<WindowBase&>& GUIManager::OnWindowClosed = WindowBase::OnClosed;
constinit StaticEvent<> GUIManager::OnCloseAllWindows, GUIManager::OnDimentionChangeGlobal;
constinit StaticEvent<bool> GUIManager::OnReturn;

void GUIManager::Describe(TypeBuilder<GUIManager>& type) {
    type.Name("Tolvar.SDK.GUI.GUIManager")
        .Base<Component>()
        .Order(-900)  // other components request HUD parts when they are created
        .Field("forcedCloseOnEscape", &GUIManager::forcedCloseOnEscape)
        .Field("customUIShader", &GUIManager::customUIShader)
        .Field("canvasCamera", &GUIManager::canvasCamera)
        .Field("uiParts", &GUIManager::uiParts)
        .Field("hiddenByDefault", &GUIManager::hiddenByDefault)
        .Operation("Escape", &GUIManager::Escape);
}

void GUIManager::Reset() {
    WindowBase::Reset();
    isInitializing = true;
    partRequests.clear();
    hiddenParts.clear();
}

void GUIManager::OnCreate() {
    if (instance) instance->GetObject().SetActive(false);  // a scene that is run on its own brings its own UI
    // Must come before the assignment below, while instance still names the former manager whose
    // requests are to go.
    partRequests.erase(instance);
    std::erase_if(partRequests, isOwnerDead);
    std::erase(WindowBase::opened, nullptr);
    instance = this;
    if (!customUIShader.empty()) Graphic::DefaultMaterial()->SetShader(customUIShader);
    Screen::OnResized.Add(this, [] { OnDimentionChangeGlobal.Raise(); });
    UIHide(this, hiddenByDefault);
    Start(Init());
}

// Activates every window for one frame so that it can initialise. Nothing is drawn during that frame.
Routine<> GUIManager::Init() {
    const std::vector<Ref<Engine::Canvas>> canvases = GetObject().FindAllBelow<Engine::Canvas>(Search::All);
    canvas = canvases.empty() ? nullptr : canvases.front();
    // A camera set in the serialized field wins; otherwise the first canvas found supplies it.
    if (!canvasCamera && canvas) canvasCamera = canvas->GetCamera();
    for (const Ref<Engine::Canvas>& each : canvases) each->SetEnabled(false);

    isInitializing = true;
    const std::vector<Ref<WindowBase>> windows = GetObject().FindAllBelow<WindowBase>(Search::All);
    // Published before any window is activated, so that code run by the activation can already
    // find the other windows through GetWindow.
    WindowBase::existing = windows;
    for (int i = 0; i < static_cast<int>(windows.size()); ++i) {
        WindowBase& window = *windows[static_cast<size_t>(i)];
        window.Initialize(i);
        window.GetObject().SetActive(true);
    }
    co_await Frame();
    for (const Ref<WindowBase>& window : windows) {
        // Windows that opened during the frame stay active. The null test covers those destroyed
        // while the coroutine was suspended.
        if (window && !window->IsOpened()) window->GetObject().SetActive(false);
    }
    isInitializing = false;

    // Initialisation already counts as finished here, although the canvases stay disabled for
    // another 0.1 seconds.
    co_await Seconds(0.1);
    for (const Ref<Engine::Canvas>& each : canvases) {
        if (each) each->SetEnabled(true);
    }
}

void GUIManager::OnUpdate() {
    // Visibility is recomputed only if a request was removed, as this runs on every update.
    if (std::erase_if(partRequests, isOwnerDead) > 0) UpdateUIVisibility();
    if (Input::WentBackDown()) Escape();
}

bool GUIManager::IsLandscape() { return Screen::Size().x > Screen::Size().y; }

// Windows -------------------------------------------------------------------------------------------------------------

Ref<WindowBase> GUIManager::GetWindow(const Type& type) {
    Ref<WindowBase> derived;
    for (const Ref<WindowBase>& window : WindowBase::existing) {
        if (!window) continue;
        if (&window->GetType() == &type) return window;
        // Only a fallback: the first subclass found is remembered, but an exact match later in the
        // list still wins.
        if (!derived && window->GetType().Is(type)) derived = window;
    }
    return derived;
}

Ref<WindowBase> GUIManager::GetOpened(const std::vector<const Type*>& types) {
    for (const Type* type : types) {
        // The order of the types ranks first: for {A, B} an open A is returned even if a B stands
        // later in the list. Within one type, the entry nearest the end wins.
        for (size_t i = WindowBase::opened.size(); i-- > 0;) {
            const Ref<WindowBase>& window = WindowBase::opened[i];
            if (window && window->GetType().Is(*type)) return window;
        }
    }
    return nullptr;
}

bool GUIManager::IsWindowOpened(const Type& type) { return static_cast<bool>(GetOpened({&type})); }

bool GUIManager::IsWindowOpened(bool any, const std::vector<const Type*>& types) {
    const auto isOpened = [](const Type* type) { return IsWindowOpened(*type); };
    // all_of is true for an empty list, so the extra test makes both modes answer false when no
    // types are given.
    return any ? std::ranges::any_of(types, isOpened) : !types.empty() && std::ranges::all_of(types, isOpened);
}

bool GUIManager::IsWindowQueued(const Type& type) {
    const Ref<WindowBase> window = GetWindow(type);
    return window && Delay::Queue() && Delay::Queue()->IsQueued(window);
}

bool GUIManager::AnyWindowsOpened(bool ignoreSecondary) {
    return std::ranges::any_of(WindowBase::opened, [&](const Ref<WindowBase>& window) {
        return window && !(ignoreSecondary && window->Has(WindowSettings::Secondary));
    });
}

void GUIManager::CloseAllWindows(bool forced) {
    // Raised before the loop, while the windows are still open, and even if there are none.
    OnCloseAllWindows.Raise();
    const std::vector<Ref<WindowBase>>& opened = WindowBase::opened;
    for (size_t i = opened.size(); i-- > 0;) {
        if (i >= opened.size()) continue;  // closing one window may have closed others
        // Copied rather than referenced, because Close may change the list while the window is
        // still in use.
        const Ref<WindowBase> window = opened[i];
        if (window && (forced || !window->Has(WindowSettings::ManualCloseOnly))) window->Close();
    }
}

void GUIManager::CloseFirstWindow(bool forced) {
    // Every window matches WindowBase, so this picks the last one in the list. If it is
    // ManualCloseOnly and the call isn't forced, nothing closes; the windows before it aren't
    // tried.
    const Ref<WindowBase> window = GetOpened({&Type::Of<WindowBase>()});
    if (window && (forced || !window->Has(WindowSettings::ManualCloseOnly))) window->Close();
}

void GUIManager::Escape() {
    // Read before closing, so listeners get true even if the last window has just closed, or if it
    // refused to close.
    const bool wasOpen = AnyWindowsOpened();
    if (wasOpen) CloseFirstWindow(forcedCloseOnEscape);
    OnReturn.Raise(wasOpen);
}

}  // namespace Tolvar::SDK
