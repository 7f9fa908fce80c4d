/*
 * Moves panels between a shown and a hidden pose, depending on which named UI parts are visible.
 * `OnCreate` records the shown poses, so it has to run before a panel is first moved. A changed
 * part passes through `UpdateUIParts` and `ShowByParts` to `Show`, which decides on visibility and
 * then either starts `Slide` or calls `Jump`. `HideAll` uses the same path with made-up counts. At
 * most one slide runs per panel, and it reads the target pose from the panel's `isVisible`.
 */
#include "hud/display/UIMainInterface.h"

#include <algorithm>

#include "engine/animation/StateAnimator.h"
#include "engine/canvas/Rect.h"
#include "engine/log/Log.h"
#include "engine/time/Time.h"
#include "gui/controls/EnhancedButton.h"
#include "gui/windows/GUIManager.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

constinit Ref<UIMainInterface> UIMainInterface::MainInterface;
constinit StaticEvent<> UIMainInterface::callRefresh;

void UIMainInterface::UIPartTransform::Describe(TypeBuilder<UIPartTransform>& type) {
    type.Field("Transform", &UIPartTransform::transform)
        .Field("ShowIfMode", &UIPartTransform::showIfMode)
        .Field("ShowIf", &UIPartTransform::showIf)
        .Field("HideIfMode", &UIPartTransform::hideIfMode)
        .Field("HideIf", &UIPartTransform::hideIf)
        .Field("HiddenPivot", &UIPartTransform::hiddenPivot)
        .Field("HiddenAnchoredPosition", &UIPartTransform::hiddenAnchoredPosition)
        .Field("DisableOnHide", &UIPartTransform::disableOnHide);
}

void UIMainInterface::Describe(TypeBuilder<UIMainInterface>& type) {
    type.Name("UIMainInterface")
        .Base<Component>()
        .Field("tweeners", &UIMainInterface::tweeners)
        .Field("hideAnimation", &UIMainInterface::hideAnimation);
}

void UIMainInterface::OnCreate() {
    const auto isLost = [this](const UIPartTransform& panel) {
        if (!panel.transform) {
            Log::Write(
                {LogMessage::Kind::Error, "Tweener in UIMainInterface is referencing to null RectTransform", this});
        }
        return !panel.transform;
    };
    // Panels without a rectangle are logged and dropped, because the loop below and the later
    // moves dereference it.
    std::erase_if(tweeners, isLost);
    for (UIPartTransform& panel : tweeners) {
        panel.shownPivot = panel.transform->Pivot();
        panel.shownAnchoredPosition = panel.transform->AnchoredPosition();
    }
}

void UIMainInterface::OnEnable() {
    MainInterface = this;
    Player::OnLoaded.Add<&UIMainInterface::HandleLoaded>(this);
    Player::OnLevelUpAnimation.Add<&UIMainInterface::Refresh>();
    GUIManager::OnUIVisibilityChanged.Add<&UIMainInterface::UpdateUIParts>(this);
    GUIManager::OnDimentionChangeGlobal.Add<&UIMainInterface::UpdateOrientation>(this);
    GUIManager::OnWindowClosed.Add<&UIMainInterface::Refresh>();
    UpdateOrientation();
    // The profile may have been loaded before this component subscribed, so that case is handled
    // at once instead of waiting for the event.
    if (Player::Active() && Player::Active()->Loaded()) HandleLoaded();
}

void UIMainInterface::OnDisable() {
    HideAll();
    MainInterface = nullptr;
    Player::OnLoaded.Remove<&UIMainInterface::HandleLoaded>(this);
    Player::OnLevelUpAnimation.Remove<&UIMainInterface::Refresh>();
    GUIManager::OnUIVisibilityChanged.Remove<&UIMainInterface::UpdateUIParts>(this);
    GUIManager::OnDimentionChangeGlobal.Remove<&UIMainInterface::UpdateOrientation>(this);
    GUIManager::OnWindowClosed.Remove<&UIMainInterface::Refresh>();
}

void UIMainInterface::HandleLoaded() {
    // Starting from the hidden pose makes the wanted panels slide in. Without it, `Show` would
    // return early for a panel already marked visible, which is the initial state.
    HideAll();
    for (size_t i = 0; i < tweeners.size(); ++i) ShowByParts(i);
    Refresh();
}

void UIMainInterface::UpdateOrientation() {
    if (hideAnimation) hideAnimation->SetBool("IsVertical", !GUIManager::IsLandscape());
    for (const Ref<EnhancedButton>& button : GetObject().FindAllBelow<EnhancedButton>()) button->UpdateScale();
}

// Panels --------------------------------------------------------------------------------------------------------------

void UIMainInterface::UpdateUIParts(const std::string& part, bool isShown) {
    if (hideAnimation && hideAnimation->HasParameter(part)) hideAnimation->SetBool(part, isShown);
    for (size_t i = 0; i < tweeners.size(); ++i) {
        if (std::ranges::count(tweeners[i].showIf, part) > 0) ShowByParts(i);
    }
}

void UIMainInterface::ShowByParts(size_t panel) {
    const auto isSeen = [](const std::string& part) { return !GUIManager::IsUIHidden(part); };
    Show(panel, std::ranges::count_if(tweeners[panel].showIf, isSeen),
         std::ranges::count_if(tweeners[panel].hideIf, isSeen), Way::Slide);
}

void UIMainInterface::HideAll() {
    for (size_t i = 0; i < tweeners.size(); ++i) {
        // Pretends that no `showIf` part and all `hideIf` parts are visible. A panel with both
        // lists empty still counts as visible and jumps to its shown pose.
        if (tweeners[i].transform) Show(i, 0, std::ssize(tweeners[i].hideIf), Way::Jump);
    }
}

void UIMainInterface::Show(size_t index, std::ptrdiff_t showing, std::ptrdiff_t hiding, Way way) {
    UIPartTransform& panel = tweeners[index];
    // An empty `showIf` always matches, as 0 equals its size. With two parts of which one is
    // shown, `Any` is satisfied but `All` is not, since 1 differs from 2.
    const bool isWanted = (panel.showIfMode == Mode::Any && showing > 0) || showing == std::ssize(panel.showIf);
    // The test for `hiding > 0` keeps an empty `hideIf` in mode `All` from hiding the panel for
    // good, as 0 would equal its size.
    const bool isUnwanted = hiding > 0 && (panel.hideIfMode == Mode::Any || hiding == std::ssize(panel.hideIf));
    const bool isVisible = isWanted && !isUnwanted;
    if (panel.isVisible == isVisible && way == Way::Slide) return;  // A jump must still interrupt a running slide.
    panel.isVisible = isVisible;
    // Two slides at once would both write the same rectangle.
    panel.slide.Stop();
    // Activated even when the panel is about to hide, so that it can be seen sliding out. `Jump`
    // switches it off at the end.
    if (panel.disableOnHide) panel.transform->GetObject().SetActive(true);
    if (way == Way::Slide) {
        panel.slide = Start(Slide(index));
    } else {
        Jump(panel);
    }
}

Routine<> UIMainInterface::Slide(size_t index) {
    co_await Frame();
    const UIPartTransform& panel = tweeners[index];
    // Each step interpolates from the current pose, not from the starting one, so the motion
    // speeds up towards the end. With steps of 0.25, the remaining distance shrinks to 0.75,
    // 0.375, 0.094 and then 0.
    for (float share = 0; share < 1;) {
        share = std::min(share + static_cast<float>(Time::Delta()), 1.0f);
        panel.transform->SetPivot(
            Lerp(panel.transform->Pivot(), panel.isVisible ? panel.shownPivot : panel.hiddenPivot, share));
        panel.transform->SetAnchoredPosition(
            Lerp(panel.transform->AnchoredPosition(),
                 panel.isVisible ? panel.shownAnchoredPosition : panel.hiddenAnchoredPosition, share));
        co_await Frame();
    }
    Jump(panel);
}

void UIMainInterface::Jump(const UIPartTransform& panel) {
    panel.transform->SetPivot(panel.isVisible ? panel.shownPivot : panel.hiddenPivot);
    panel.transform->SetAnchoredPosition(panel.isVisible ? panel.shownAnchoredPosition : panel.hiddenAnchoredPosition);
    if (panel.disableOnHide && !panel.isVisible) panel.transform->GetObject().SetActive(false);
}

}  // namespace Tolvar::SDK
