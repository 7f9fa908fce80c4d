#pragma once

#include "core/Core.h"
#include "engine/animation/StateAnimator.h"
#include "engine/scene/SceneObject.h"

namespace Tolvar::SDK {

/// The base of components that animate a group of objects when Show is called.
class BatchAnimatorBase : public Component {
public:
    static void Describe(TypeBuilder<BatchAnimatorBase>& type);

    /// Starts the animation. Returns its routine, or an empty handle if it takes no time.
    virtual RoutineRef<> Show() = 0;
    virtual std::vector<Ref<SceneObject>> GetTargets() const { return {}; }

private:
    void Play() { Show(); }
};

/// Hides its targets when enabled; Show pops them in, with a pause of `Time` seconds after every `PausePer` of them.
class BatchShower final : public BatchAnimatorBase {
public:
    static void Describe(TypeBuilder<BatchShower>& type);

    Event<BatchShower&> OnFinish;

    RoutineRef<> Show() override { return Start(PopAll()); }
    /// Returns `Targets`, or the object's children if that is empty.
    std::vector<Ref<SceneObject>> GetTargets() const override;

    void OnEnable() override;

private:
    Routine<> PopAll();

    std::vector<Ref<SceneObject>> Targets;
    float Time = 0.2f;
    int PausePer = 5;
};

/// Turns the children of `Source` into those of `Target`. Children in the same place are swapped at once; the others
/// pop out or in, with a pause of `Time` seconds after every `PausePer` pops.
class BatchReplacer final : public BatchAnimatorBase {
public:
    enum class StepKind { Disable, Enable, Replace };
    struct Step {
        static void Describe(TypeBuilder<Step>& type);

        StepKind Kind = StepKind::Disable;
        Ref<SceneObject> TargetA = {}, TargetB = {};
    };
    static void Describe(TypeBuilder<BatchReplacer>& type);

    RoutineRef<> Show() override { return Start(PlaySteps(Steps.empty() ? MatchChildren() : Steps)); }

    void OnEnable() override;

private:
    std::vector<Step> MatchChildren() const;
    Routine<> PlaySteps(std::vector<Step> steps);

    Ref<SceneObject> Source, Target;
    float Time = 0.2f;
    int PausePer = 5;
    std::vector<Step> Steps;  // if empty, they are derived from the children's positions
};

/// Makes its state machines play `OffAnim` when enabled, and `OnAnim` at Show.
class AnimSwitcher final : public BatchAnimatorBase {
public:
    static void Describe(TypeBuilder<AnimSwitcher>& type);

    RoutineRef<> Show() override;

    void OnEnable() override { PlayOnAll(OffAnim); }

private:
    void PlayOnAll(const std::string& state);

    std::vector<Ref<StateAnimator>> Targets;
    std::string OffAnim, OnAnim;
};

}  // namespace Tolvar::SDK
