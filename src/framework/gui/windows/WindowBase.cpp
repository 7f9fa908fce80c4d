/*
 * Opens and closes windows and keeps the list of those that are open. Open runs the checks, closes
 * other windows unless told not to, activates the object, lists the window and raises the events.
 * Close works in two halves: it unlists the window and starts the hide animation, and
 * AnimatorFinish later deactivates the object. The isClosing flag joins the halves: Close sets it,
 * and Open or AnimatorFinish clears it.
 */
#include "gui/windows/WindowBase.h"

#include <algorithm>

#include "core/enums/ExEnum.h"
#include "core/runtime/AudioController.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/animation/StateAnimator.h"
#include "engine/canvas/Canvas.h"
#include "engine/input/PressGuard.h"
#include "gui/windows/GUIManager.h"
#include "gui/windows/QueueConditionHome.h"

namespace Tolvar::SDK {

namespace {

constexpr const char *ShowAnimation = "Show", *HideAnimation = "Hide";

}  // namespace

constinit StaticEvent<WindowBase&> WindowBase::OnOpened, WindowBase::OnClosed;
constinit StaticEvent<bool(WindowBase&)> WindowBase::CanOpenGlobal;

void WindowBase::Describe(TypeBuilder<WindowBase>& type) {
    type.Name("Tolvar.SDK.GUI.WindowBase")
        .Base<Component>()
        .Field("settings", &WindowBase::settings)
        .Field("remainingUIParts", &WindowBase::remainingUIParts)
        .Field("OpenSound", &WindowBase::openSound)
        .Field("CloseSound", &WindowBase::closeSound)
        .Operation("Open", static_cast<void (WindowBase::*)(const Value&)>(&WindowBase::Open))
        .Operation("Close", static_cast<void (WindowBase::*)()>(&WindowBase::Close))
        .Operation("CloseNow", &WindowBase::CloseNow)
        .Operation("AnimatorFinish", &WindowBase::AnimatorFinish)
        .Operation("CallShowAnimation", &WindowBase::CallShowAnimation)
        .Property("IsOpened", &WindowBase::IsOpened);
}

// Only empties the lists: no window is closed and no event is raised.
void WindowBase::Reset() {
    opened.clear();
    existing.clear();
}

// Until this has run, AnimPlay finds no player and returns false, so a window would close without
// waiting for an animation.
void WindowBase::Initialize(int index) {
    windowIndex = index;
    animator = Find<StateAnimator>();
    animation = Find<ClipPlayer>();
}

bool WindowBase::Has(WindowSettings flags) const { return ExEnum::HasAllFlags(settings, flags); }

bool WindowBase::IsOpened() const { return std::ranges::find(opened, this, &Ref<WindowBase>::Get) != opened.end(); }

bool WindowBase::CanBeOpened(OpenChecks checks) {
    // The window's own check comes first, so listeners are not asked about a window that already
    // refuses.
    if (checks != OpenChecks::Listeners && !TryOpen()) return false;
    return checks == OpenChecks::Own || (CanOpen.AllOr(true) && CanOpenGlobal.AllOr(true, *this));
}

bool WindowBase::Open(Forced forced) {
    // Forcing skips the vetoes but not the test for being open, which keeps the window from being
    // listed twice.
    if (IsOpened() || (forced == Forced::No && !CanBeOpened())) return false;
    if (!Has(WindowSettings::NoCloseallOnOpen)) GUIManager::CloseAllWindows();
    if (IsOpened()) return false;  // a closing window has opened this one

    // The window may be reopened during its hide animation. With the flag cleared, a late
    // AnimatorFinish returns early instead of calling OnAnimatorFinish on an open window.
    isClosing = false;
    GetObject().SetActive(true);
    PressGuard::NoteAppearance(GetObject());
    AnimPlay(ShowAnimation);
    opened.emplace_back(this);
    // The list has two uses: with HideMainUI it names the parts to spare, otherwise the parts to
    // show. Close undoes either through UIReset with the same window.
    if (Has(WindowSettings::HideMainUI)) {
        GUIManager::UIHideAll(this, remainingUIParts);
    } else if (!remainingUIParts.empty()) {
        GUIManager::UIShow(this, remainingUIParts);
    }
    if (!openSound.empty()) AudioController::Play(openSound);
    // The window is already listed, so OnOpen and the listeners see IsOpened() return true. The
    // window itself reacts first, then its own listeners, then the global ones.
    OnOpen();
    OnThisOpened.Raise();
    OnOpened.Raise(*this);
    return true;
}

void WindowBase::OpenWindowQueued(Delay::Priority priority) { OpenWindowQueued(Delay::Defaults(), priority); }

void WindowBase::OpenWindowQueued(Delay::Conditions conditions, Delay::Priority priority) {
    // The checks in Open run when the queued call does, not now, and a refusal at that time is not
    // reported to the caller.
    QueueConditionHome::CallInQueue(this, Action<>(this, [this] { Open(); }), std::move(conditions), priority);
}

void WindowBase::Close(Forced forced) {
    // A second Close during the hide animation ends up here: it asks no TryClose, raises no events
    // and cuts the animation short.
    if (!IsOpened()) return SwitchOff();
    if (forced == Forced::No && !TryClose()) return;

    // Unlist it first: while closing, it may open another window, which must not close it again.
    std::erase(opened, Ref(this));
    GUIManager::UIReset(this);
    isClosing = true;
    // Set aside first, so that a window that reopens while it closes keeps its new subscriptions.
    Subscriptions ending = std::move(subscriptions);
    // Without an animation nothing would call AnimatorFinish later, so it runs now, before OnClose
    // and the closed events.
    if (!AnimPlay(HideAnimation)) AnimatorFinish();
    if (!closeSound.empty()) AudioController::Play(closeSound);
    OnClose();
    ending.Clear();
    OnThisClosed.Raise();
    OnClosed.Raise(*this);
    OnAfterClose();
}

void WindowBase::CloseNow() {
    Close();
    // Ends the hide animation that Close has just started. If TryClose refused, isClosing is not
    // set and this does nothing.
    AnimatorFinish();
}

void WindowBase::AnimatorFinish() {
    if (!isClosing) return;
    isClosing = false;
    OnAnimatorFinish();
    SwitchOff();
}

// Deactivates the object, unless a window on it is open; this one may have been reopened.
void WindowBase::SwitchOff() {
    const std::vector<Ref<WindowBase>> windows = GetObject().FindAll<WindowBase>();
    if (std::ranges::none_of(windows, &WindowBase::IsOpened, &Ref<WindowBase>::operator*)) {
        GetObject().SetActive(false);
    }
}

void WindowBase::CallShowAnimation() { AnimPlay(ShowAnimation); }

/// Returns false if there is no animation to wait for.
bool WindowBase::AnimPlay(const char* name) {
    // A clip player takes precedence over the state animator. The result tells Close whether a
    // hide animation will run.
    if (animation) return animation->Play(name);
    if (!animator || !animator->HasState(name, 0)) return false;
    const StateAnimator::StateInfo now = animator->Current();
    // If Hide is requested when Show is 0.3 done, it starts at 1 - 0.3 = 0.7 and plays just the
    // last 0.3. With neither under way it starts at 0, and a request for the one already running
    // lets it continue.
    const bool isUnderWay = now.length > 0 && now.share < 1 && (now.name == ShowAnimation || now.name == HideAnimation);
    // An interrupted animation is reversed from its current point.
    if (!isUnderWay || now.name != name) animator->Play(name, 0, isUnderWay ? 1 - now.share : 0);
    animator->Advance(0);
    return true;
}

Ref<SceneObject> WindowBase::TopTransform() {
    const Ref<Canvas>& canvas = GUIManager::Canvas();
    if (canvas && !canvas->GetObject().Children().empty()) return canvas->GetObject().Children().front();
    return !existing.empty() && existing.front() ? &existing.front()->GetObject() : nullptr;
}

}  // namespace Tolvar::SDK
