#pragma once

#include "core/runtime/Delay.h"
#include "engine/events/Subscriptions.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Enumeration.h"

namespace Engine {
class ClipPlayer;
class StateAnimator;
}  // namespace Engine

namespace Tolvar::SDK {

/// Bit flags for how a window interacts with other windows.
enum class WindowSettings {
    Normal = 0,
    /// The window is not closed by the back key or when other windows open.
    ManualCloseOnly = 1,
    /// Opening the window doesn't close the others.
    NoCloseallOnOpen = 2,
    HideDarkBack = 4,
    Popup = 7,
    UseTransparentBack = 8,
    AllowZoom = 16,
    UseVignetteBack = 32,
    HideMainUI = 64,
    AllowDrag = 128,
    /// The window doesn't count as an open window.
    Secondary = 256,
    CloseByAnyOpen = 512,
    StripesShadow = 1024,
    /// A click on the background closes the window even if it is ManualCloseOnly.
    AllowBackgroundClose = 2048
};

/// Base of all windows. Each window class has one object under the canvas, which is inactive until opened. Look it up
/// by class: `GUIManager::GetWindow<ShopWindow>()`.
class WindowBase : public Component {
public:
    static void Describe(TypeBuilder<WindowBase>& type);
    static void Reset();

    static StaticEvent<WindowBase&> OnOpened, OnClosed;
    Event<> OnThisOpened, OnThisClosed;
    /// Listeners return false to prevent this window (CanOpen) or any window (CanOpenGlobal) from opening.
    Event<bool()> CanOpen;
    static StaticEvent<bool(WindowBase&)> CanOpenGlobal;

    /// Returns the open windows in the order they were opened.
    static const std::vector<Ref<WindowBase>>& Opened() { return opened; }
    /// Returns all windows in hierarchy order.
    static const std::vector<Ref<WindowBase>>& ExistingOrdered() { return existing; }
    /// Returns the first object on the main canvas, or the first window if there is none.
    static Ref<SceneObject> TopTransform();

    /// Opens the window. Returns false if it is already open or opening was vetoed.
    bool Open() { return Open(Forced::No); }
    bool OpenForced() { return Open(Forced::Yes); }
    /// Windows that display data override this to receive it.
    virtual void Open(const Value&) { Open(); }
    /// Opens the window once the player is at home and the conditions are met. By default these are the default
    /// conditions of queued calls.
    void OpenWindowQueued(Delay::Priority priority = {});
    void OpenWindowQueued(Delay::Conditions conditions, Delay::Priority priority = {});
    void Close() { Close(Forced::No); }
    void CloseForced() { Close(Forced::Yes); }
    /// Closes the window without its hide animation.
    void CloseNow();
    /// Called by the "Hide" animation when it ends.
    void AnimatorFinish();
    void CallShowAnimation();

    /// Who is asked: the window's own `TryOpen`, the listeners of `CanOpen` and `CanOpenGlobal`, or both.
    enum class OpenChecks { All, Own, Listeners };
    bool CanBeOpened(OpenChecks checks = OpenChecks::All);
    bool CheckCanOpen() { return CanBeOpened(); }
    bool IsOpened() const;
    bool IsClosing() const { return isClosing; }
    bool IsLoading() const { return isLoading; }
    WindowSettings Settings() const { return settings; }
    void SetSettings(WindowSettings newSettings) { settings = newSettings; }
    bool Has(WindowSettings flags) const;
    /// Returns whether a click on the background closes the window.
    bool IsBackgroundClickCloseable() const {
        return !Has(WindowSettings::ManualCloseOnly) || Has(WindowSettings::AllowBackgroundClose);
    }
    /// Returns whether any part of the heads-up display stays visible while the window is open.
    bool IsUIVisible() const { return !Has(WindowSettings::HideMainUI) || !remainingUIParts.empty(); }
    /// Returns the window's index among all windows, or -1 before they have been collected.
    int WindowIndex() const { return windowIndex; }

protected:
    enum class Forced { No, Yes };
    bool Open(Forced forced);
    void Close(Forced forced);

    /// Overrides return false to prevent opening or closing.
    virtual bool TryOpen() { return true; }
    virtual bool TryClose() { return true; }
    virtual void OnOpen() {}
    virtual void OnClose() {}
    virtual void OnAfterClose() {}
    virtual void OnAnimatorFinish() {}

    bool isLoading = false;
    /// The subscriptions that last while the window is open. They end right after OnClose.
    Subscriptions subscriptions;

private:
    friend class GUIManager;

    void Initialize(int index);
    void SwitchOff();
    bool AnimPlay(const char* name);

    static inline std::vector<Ref<WindowBase>> opened, existing;

    WindowSettings settings = WindowSettings::Normal;
    /// The parts of the heads-up display that stay visible while the window is open.
    std::vector<std::string> remainingUIParts;
    std::string openSound = "window-opens", closeSound = "window-closes";  // may be empty
    Ref<StateAnimator> animator;
    Ref<ClipPlayer> animation;
    bool isClosing = false;
    int windowIndex = -1;
};

}  // namespace Tolvar::SDK
