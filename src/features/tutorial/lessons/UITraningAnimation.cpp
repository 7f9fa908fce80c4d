/*
 * Plays one gesture animation in a window and keeps the window shut to closing until the player
 * has seen enough of it. The usable state of OkButton is the lock: OnOpen sets it, ResetOkButton
 * releases it and TryClose reads it. The release comes from an animation event, from a timed
 * routine, or at once if skipping is allowed or the animation is absent. The tutorial action at
 * the end opens the window, narrows the input to it and completes when it closes.
 */
#include "tutorial/lessons/UITraningAnimation.h"

#include <algorithm>

#include "core/localisation/Language.h"
#include "engine/animation/StateAnimator.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/widgets/Button.h"
#include "engine/log/Log.h"
#include "gui/windows/GUIManager.h"
#include "gui/windows/WindowBackgroundBase.h"
#include "tutorial/lessons/AnimationHelpers.h"
#include "world/camera/GameCamera.h"

namespace Tolvar::SDK {

void UITraningAnimation::TraningAnimation::Describe(TypeBuilder<TraningAnimation>& type) {
    type.Field("Animation", &TraningAnimation::Animation).Field("State", &TraningAnimation::State);
}

void UITraningAnimation::Describe(TypeBuilder<UITraningAnimation>& type) {
    type.Base<WindowBase>()
        .Field("OkButton", &UITraningAnimation::OkButton)
        .Field("okAnimator", &UITraningAnimation::okAnimator)
        .Field("animatorList", &UITraningAnimation::animatorList)
        .Field("titleText", &UITraningAnimation::titleText)
        .Field("currentState", &UITraningAnimation::currentState);
}

// The order matters: OnOpen reads currentState to choose the animation, and it locks the button,
// so skipping can be granted only after Open.
void UITraningAnimation::PlayAnim(TraningAnimationEnum gesture, bool canSkip) {
    currentState = gesture;
    Open();
    if (canSkip) ResetOkButton();
}

Ref<StateAnimator> UITraningAnimation::currentAnimator() const {
    const auto found = std::ranges::find(animatorList, currentState, &TraningAnimation::State);
    return found != animatorList.end() ? found->Animation : nullptr;
}

void UITraningAnimation::OnOpen() {
    const std::string name(Enumeration::Of<TraningAnimationEnum>().NameOf(static_cast<int>(currentState)));
    subscriptions.Add(OkButton->OnClick, this, [this] { Close(); });
    OkButton->SetUsable(false);
    if (okAnimator) okAnimator->Play("off");
    if (titleText) titleText->SetText(Language::Get(name));
    // The window is reused for different gestures, so whatever an earlier one left visible is
    // hidden before the new one is shown.
    HideAnimators();

    const Ref<StateAnimator> animator = currentAnimator();
    if (!animator) {
        Log::Error("The training window has no animation \"{}\"", name);
        // Without this release TryClose would keep refusing, and the player would be stuck in the
        // window.
        return ResetOkButton();
    }
    animator->GetObject().SetActive(true);
    animator->Fade(name, 0);
    if (const Ref<AnimationEventPasser> passer = animator->GetObject().Find<AnimationEventPasser>()) {
        passer->OnAnimationEvent = Bind<&UITraningAnimation::ResetOkButton>(this);
    } else {
        Restart(waiting, AllowClosingNearEnd(animator));
    }
}

// The frame's wait lets the animator enter the state that OnOpen has just started, so that its
// length is the one read. A clip of 3 seconds then frees the button after another 1.8. If the
// animator is gone by then, the button is freed immediately.
Routine<> UITraningAnimation::AllowClosingNearEnd(Ref<StateAnimator> animator) {
    constexpr float SecondsBeforeEnd = 1.2f;
    co_await Frame();
    if (animator) co_await Seconds(animator->Current().length - SecondsBeforeEnd);
    ResetOkButton();
}

void UITraningAnimation::ResetOkButton() {
    // Several paths can release the lock during one showing, for example canSkip and later the
    // routine. Only the first may start the "on" animation.
    if (OkButton->IsUsable()) return;
    OkButton->SetUsable(true);
    if (okAnimator) okAnimator->Play("on", 0);
}

// Clicks on the window itself also call Close, so disabling the button alone wouldn't hold the
// window open.
bool UITraningAnimation::TryClose() { return OkButton->IsUsable(); }

void UITraningAnimation::OnClose() {
    HideAnimators();
    // A routine left running could unlock the next gesture too early.
    waiting.Stop();
}

void UITraningAnimation::HideAnimators() const {
    for (const TraningAnimation& entry : animatorList) {
        if (entry.Animation) entry.Animation->GetObject().SetActive(false);
    }
}

void TutorialActionShowAnimation::Describe(TypeBuilder<TutorialActionShowAnimation>& type) {
    type.Base<TutorialAction>()
        .Constant("Name", "Windows/ShowAnimation")
        .Constant("Description", "Открывает окно с анимацией.")
        .Field("typeAnim", &TutorialActionShowAnimation::typeAnim)
        .Field("CanSkip", &TutorialActionShowAnimation::CanSkip);
}

void TutorialActionShowAnimation::Begin() {
    const Ref<UITraningAnimation> window = GUIManager::GetWindow<UITraningAnimation>();
    if (window) window->PlayAnim(typeAnim, CanSkip);
    // Checked before waiting, because a window that didn't open would never raise OnThisClosed and
    // the tutorial would hang.
    if (!window || !window->IsOpened()) {
        Log::Error("The training window can't be opened");
        return Complete();
    }
    std::vector<Ref<SceneObject>> allowed{&window->OkButton->GetObject()};
    if (const auto& background = WindowBackgroundBase::Instance()) allowed.emplace_back(&background->GetObject());
    GameCamera::Allow(this, Restrictions::None, allowed);
    CompleteOn(window->OnThisClosed);
}

void TutorialActionShowAnimation::End() { GameCamera::Disallow(this); }

}  // namespace Tolvar::SDK
