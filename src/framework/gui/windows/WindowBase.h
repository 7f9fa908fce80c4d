#pragma once

#include "core/runtime/Delay.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Enumeration.h"

namespace Engine {
class ClipPlayer;
class StateAnimator;
}  // namespace Engine

namespace Tolvar::SDK {

/// How a window gets on with the others, as bits.
enum class WindowSettings {
    Normal = 0,
    /// Neither others that open nor the back key close it.
    ManualCloseOnly = 1,
    /// The others stay open when it opens.
    NoCloseallOnOpen = 2,
    HideDarkBack = 4,
    Popup = 7,
    UseTransparentBack = 8,
    AllowZoom = 16,
    UseVignetteBack = 32,
    HideMainUI = 64,
    AllowDrag = 128,
    /// It doesn't count as an open window.
    Secondary = 256,
    CloseByAnyOpen = 512,
    StripesShadow = 1024,
    /// A click beside it closes it, though ManualCloseOnly.
    AllowBackgroundClose = 2048
};

/// A window: one object below the canvas for each class, off until it is opened. Others reach it by its class:
/// `GUIManager::GetWindow<UIShop>()`.
class WindowBase : public Component {
public:
    static void Describe(TypeBuilder<WindowBase>& type);
    static void Reset();

    static StaticEvent<WindowBase&> OnOpened, OnClosed;
    Event<> OnThisOpened, OnThisClosed;
    /// Vetoes, of this window and of all.
    Event<bool()> CanOpen;
    static StaticEvent<bool(WindowBase&)> CanOpenGlobal;

    /// In the order of opening.
    static const std::vector<Ref<WindowBase>>& Opened() { return opened; }
    /// All there are, in the order of the tree.
    static const std::vector<Ref<WindowBase>>& ExistingOrdered() { return existing; }

    /// False when it is open already, or somebody doesn't want it to open.
    bool Open() { return Open(Forced::No); }
    bool OpenForced() { return Open(Forced::Yes); }
    /// Windows that show something get it here.
    virtual void Open(const Value&) { Open(); }
    /// As soon as the conditions hold, by default those of all queued calls.
    void OpenWindowQueued(Delay::Priority priority = {});
    void OpenWindowQueued(Delay::Conditions conditions, Delay::Priority priority = {});
    void Close() { Close(Forced::No); }
    void CloseForced() { Close(Forced::Yes); }
    /// Without its way out.
    void CloseNow();
    /// The way out is over: the animation "Hide" calls it.
    void AnimatorFinish();
    void CallShowAnimation();

    bool CanBeOpened(bool checkTryOpen = true, bool checkCanOpen = true);
    bool CheckCanOpen() { return CanBeOpened(); }
    bool IsOpened() const;
    bool IsClosing() const { return isClosing; }
    bool IsLoading() const { return isLoading; }
    WindowSettings Settings() const { return settings; }
    void SetSettings(WindowSettings newSettings) { settings = newSettings; }
    bool Has(WindowSettings flags) const;
    /// Whether a click beside it closes it.
    bool IsBackgroundClickCloseable() const {
        return !Has(WindowSettings::ManualCloseOnly) || Has(WindowSettings::AllowBackgroundClose);
    }
    /// Whether it leaves anything of the heads-up display visible.
    bool IsUIVisible() const { return !Has(WindowSettings::HideMainUI) || !remainingUIParts.empty(); }
    /// Its place among all windows; -1 before they are known.
    int WindowIndex() const { return windowIndex; }

protected:
    enum class Forced { No, Yes };
    bool Open(Forced forced);
    void Close(Forced forced);

    /// False vetoes.
    virtual bool TryOpen() { return true; }
    virtual bool TryClose() { return true; }
    virtual void OnOpen() {}
    virtual void OnClose() {}
    virtual void OnAfterClose() {}
    virtual void OnAnimatorFinish() {}

    bool isLoading = false;

private:
    friend class GUIManager;

    void Initialize(int index);
    void SwitchOff();
    bool AnimPlay(const char* name);

    static inline std::vector<Ref<WindowBase>> opened, existing;

    WindowSettings settings = WindowSettings::Normal;
    /// Parts of the heads-up display that it wants to see.
    std::vector<std::string> remainingUIParts;
    std::string openSound = "window-opens", closeSound = "window-closes";  // may be empty
    Ref<StateAnimator> animator;
    Ref<ClipPlayer> animation;
    bool isClosing = false;
    int windowIndex = -1;
};

}  // namespace Tolvar::SDK
