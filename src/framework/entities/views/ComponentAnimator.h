#pragma once

#include "engine/animation/StateAnimator.h"
#include "entities/components/ComponentController.h"

namespace Tolvar::SDK {

class ComponentAnimatorData;

class ComponentAnimatorSettings final : public ComponentSettings {};

/// The component kind through which game code drives the state machines of an entity's view.
class ComponentAnimator final : public ComponentControllerOf<ComponentAnimatorSettings, ComponentAnimatorData> {
public:
    static void Describe(TypeBuilder<ComponentAnimator>& type);

    std::string_view NameShort() const override { return "ANIM"; }
    std::string_view NameFull() const override { return "Animator"; }
};

/// Forwards calls to the state machines of the shown view. Without a view they do nothing, or return 0 or false.
class ComponentAnimatorData final : public ComponentDataOf<ComponentAnimator, ComponentAnimatorSettings> {
public:
    static void Describe(TypeBuilder<ComponentAnimatorData>& type);

    /// Returns the first state machine, or none.
    Ref<StateAnimator> animator() const { return animators.empty() ? nullptr : animators.front(); }
    /// Switches the state machines on or off, also those of views that are shown later.
    void SetEnable(bool enable);
    /// Returns whether all state machines of the view are driven, instead of the first.
    bool UseMultipleAnimators() const { return useMultipleAnimators; }
    void SetUseMultipleAnimators(bool useAll);

    /// These two return seconds, for the current state of the first state machine.
    float AnimationLength() const { return animator() ? animator()->Current().length : 0; }
    float TimeTillAnimationEnd() const {
        return animator() ? (1 - animator()->Current().share) * AnimationLength() : 0;
    }

    /// Advances the state machines by hand.
    void UpdateAnimator(double seconds);
    bool HasState(HashedName state) const;
    void SwitchToState(HashedName state);
    /// Jumps to a normalised time of the current state, or of the state that is being faded to.
    void ForceNomralizedTime(float time);

    bool HasParameter(HashedName name) const;
    void ResetTrigger(const std::vector<HashedName>& names);
    void SetTrigger(HashedName name);
    void SetFloat(HashedName name, float value);
    void SetInteger(HashedName name, int value);
    void SetBool(HashedName name, bool value);

    void OnViewEnable(SceneObject& shown) override;
    void OnViewDisable() override;

private:
    enum class Order { Forward, Backward };

    void CollectAnimators();
    template<class F>
    void ForEach(Order order, F visit) const;

    std::vector<Ref<StateAnimator>> animators;
    bool isEnabled = true;
    bool useMultipleAnimators = false;
};

}  // namespace Tolvar::SDK
