/*
 * Passes animation calls from game code on to the state machines of an entity's shown view.
 * Showing a view collects its machines and applies the remembered on or off state, and hiding it
 * empties the list, so that later calls find nothing to drive. Commands go through `ForEach` in a
 * chosen order, while the two queries ask whether at least one machine has the state or parameter.
 */
#include "entities/views/ComponentAnimator.h"

#include <algorithm>

namespace Tolvar::SDK {

void ComponentAnimator::Describe(TypeBuilder<ComponentAnimator>& type) {
    type.Name("Tolvar.SDK.Entities.ComponentAnimator").Base<ComponentController>();
}

void ComponentAnimatorData::Describe(TypeBuilder<ComponentAnimatorData>& type) {
    type.Name("Tolvar.SDK.Entities.ComponentAnimatorData")
        .Base<ComponentData>()
        .Field("isEnabled", &ComponentAnimatorData::isEnabled)
        .Field("useMultipleAnimators", &ComponentAnimatorData::useMultipleAnimators);
}

// Counts by index, because an animation event may hide the view and so empty the list.
template<class F>
void ComponentAnimatorData::ForEach(Order order, F visit) const {
    // The size is read again in each round, so a list emptied by `visit` ends the loop. With three
    // machines, `Backward` visits the indices 2, 1 and 0.
    for (size_t i = 0; i < animators.size(); ++i) {
        // Has to be a copy, because a reference into the list would dangle once `visit` clears it.
        const Ref<StateAnimator> each = animators[order == Order::Forward ? i : animators.size() - 1 - i];
        if (each) visit(*each);
    }
}

void ComponentAnimatorData::OnViewEnable(SceneObject& shown) {
    ComponentData::OnViewEnable(shown);
    CollectAnimators();
    // Must follow the collecting, since it hands the stored state to the machines just found.
    SetEnable(isEnabled);
}

void ComponentAnimatorData::OnViewDisable() {
    ComponentData::OnViewDisable();
    animators.clear();
}

void ComponentAnimatorData::CollectAnimators() {
    animators = View()->FindAllBelow<StateAnimator>(Search::All);
    // Without the check for an empty list, `resize(1)` would add a null entry.
    if (!useMultipleAnimators && !animators.empty()) animators.resize(1);
}

void ComponentAnimatorData::SetEnable(bool enable) {
    isEnabled = enable;
    ForEach(Order::Forward, [&](StateAnimator& each) { each.SetEnabled(enable); });
}

void ComponentAnimatorData::SetUseMultipleAnimators(bool useAll) {
    // The flag is stored in any case, but the list is rebuilt only if the value changed and a view
    // is shown. Otherwise the next `OnViewEnable` collects by the new flag.
    if (std::exchange(useMultipleAnimators, useAll) != useAll && View()) CollectAnimators();
}

void ComponentAnimatorData::UpdateAnimator(double seconds) {
    ForEach(Order::Backward, [&](StateAnimator& each) { each.Advance(seconds); });
}

bool ComponentAnimatorData::HasState(HashedName state) const {
    return std::ranges::any_of(animators, [&](const auto& each) { return each && each->HasState(state, 0); });
}

void ComponentAnimatorData::SwitchToState(HashedName state) {
    ForEach(Order::Backward, [&](StateAnimator& each) { each.Play(state); });
}

void ComponentAnimatorData::ForceNomralizedTime(float time) {
    ForEach(Order::Backward, [&](StateAnimator& each) {
        // A next state with a length above 0 means that a fade is under way, so the jump goes to
        // its target. Otherwise the current state is played again from `time`, where 0.5 is its
        // middle.
        each.Play(each.Next().length > 0 ? each.Next().hash : each.Current().hash, 0, time);
    });
}

bool ComponentAnimatorData::HasParameter(HashedName name) const {
    return std::ranges::any_of(animators, [&](const auto& each) { return each && each->HasParameter(name); });
}

void ComponentAnimatorData::ResetTrigger(const std::vector<HashedName>& names) {
    ForEach(Order::Backward, [&](StateAnimator& each) {
        for (const HashedName name : names) each.ResetTrigger(name);
    });
}

void ComponentAnimatorData::SetTrigger(HashedName name) {
    ForEach(Order::Forward, [&](StateAnimator& each) { each.SetTrigger(name); });
}

void ComponentAnimatorData::SetFloat(HashedName name, float value) {
    ForEach(Order::Forward, [&](StateAnimator& each) { each.SetFloat(name, value); });
}

void ComponentAnimatorData::SetInteger(HashedName name, int value) {
    ForEach(Order::Forward, [&](StateAnimator& each) { each.SetInt(name, value); });
}

void ComponentAnimatorData::SetBool(HashedName name, bool value) {
    ForEach(Order::Forward, [&](StateAnimator& each) { each.SetBool(name, value); });
}

}  // namespace Tolvar::SDK
