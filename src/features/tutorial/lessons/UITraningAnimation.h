#pragma once

#include "engine/input/PointerEvent.h"
#include "gui/windows/WindowBase.h"
#include "progression/stages/TutorialStage.h"

namespace Engine {
class Button;
class Label;
}  // namespace Engine

namespace Tolvar::SDK {

/// The name of each value is also the animator state that plays the gesture, and the text key of its title.
enum class TraningAnimationEnum { buyAnimal, sowFields, sowLogic, harvest, feedAnimal, collectAnimal, startBakery };

/// Shows a gesture as a short animation. The window can be closed only once the animation has played far enough: when
/// it calls the AnimationEventPasser on its animator's object or, without one, shortly before its end.
class UITraningAnimation final : public WindowBase, public IPointerClick {
public:
    static void Describe(TypeBuilder<UITraningAnimation>& type);

    struct TraningAnimation {
        static void Describe(TypeBuilder<TraningAnimation>& type);
        Ref<StateAnimator> Animation;
        TraningAnimationEnum State = TraningAnimationEnum::buyAnimal;
    };

    Ref<Button> OkButton;

    /// Opens the window. With `canSkip` it can be closed at once.
    void PlayAnim(TraningAnimationEnum gesture, bool canSkip);
    /// Lets the player close the window.
    void ResetOkButton();
    /// Returns null if the current gesture has no animator.
    Ref<StateAnimator> currentAnimator() const;

    void OnPointerClick(PointerEvent&) override { Close(); }

private:
    bool TryClose() override;
    void OnOpen() override;
    void OnClose() override;
    void HideAnimators() const;
    Routine<> AllowClosingNearEnd(Ref<StateAnimator> animator);

    Ref<StateAnimator> okAnimator;  // Optional; it has the states "off" and "on".
    std::vector<TraningAnimation> animatorList;
    Ref<Label> titleText;

    TraningAnimationEnum currentState = TraningAnimationEnum::sowFields;
    RoutineRef<> waiting;
};

/// Shows a gesture in the training window, and waits until the player closes it.
class TutorialActionShowAnimation final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionShowAnimation>& type);

    TraningAnimationEnum typeAnim = TraningAnimationEnum::sowFields;
    bool CanSkip = false;

private:
    void Begin() override;
    void End() override;
};

}  // namespace Tolvar::SDK
