#pragma once

#include "progression/stages/TutorialStage.h"

// Stages that drive the state animators of the targets.

namespace Engine {
class StateAnimator;
}

namespace Tolvar::SDK {

/// Enables the animators, or freezes them.
class TutorialActionBlockAnim final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionBlockAnim>& type);

    bool IsEnabled = true;

    std::string Autoname() const override;

private:
    void Begin() override;
};

/// Plays the state `AnimationName`, or sets the parameter of that name.
class TutorialActionPlayAnim final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionPlayAnim>& type);

    enum class Mode { Animation, Trigger, Bool, Float };

    std::string AnimationName = "idle";
    Mode UsageMode = Mode::Animation;
    bool IsEnabled = true;  // for Bool
    float Value = 0;        // for Float

    std::string Autoname() const override;

private:
    void Begin() override;
    void PlayOn(SceneObject& object) const;
};

class TutorialActionSetAnimSpeed final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionSetAnimSpeed>& type);

    float Speed = 1;

    std::string Autoname() const override;

private:
    void Begin() override;
};

/// Waits until the first animator among the targets has finished the current cycle of its state.
class TutorialActionWaitForAnim final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionWaitForAnim>& type);

    float Offset = 0;  // extra seconds

private:
    void Begin() override;
    void End() override;
    Routine<> WaitForAnim(Ref<StateAnimator> animator);
};

}  // namespace Tolvar::SDK
