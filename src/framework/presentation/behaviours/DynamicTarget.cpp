/*
 * Keeps a shared list of the enabled targets, which OnEnable and OnDisable maintain and Find
 * filters by name.
 */
#include "presentation/behaviours/DynamicTarget.h"

#include <algorithm>
#include <iterator>

namespace Tolvar::SDK {

// Constant initialization makes the events ready before any dynamic initializer in the program can
// subscribe to them.
constinit StaticEvent<DynamicTarget&> DynamicTarget::OnEnabled, DynamicTarget::OnDisabled;

void DynamicTarget::Describe(TypeBuilder<DynamicTarget>& type) {
    type.Name("Tolvar.SDK.DynamicTarget").Base<Component>().Field("Name", &DynamicTarget::targetName);
}

std::vector<Ref<DynamicTarget>> DynamicTarget::Find(std::string_view name) {
    std::vector<Ref<DynamicTarget>> found;
    std::ranges::copy_if(existing, std::back_inserter(found),
                         [&](const Ref<DynamicTarget>& target) { return target->targetName.Value() == name; });
    // A separate list, so callers can keep it while targets come and go.
    return found;
}

// The list changes before the events are raised, so a handler that calls Find already sees the new
// state; OnDisable does the same.
void DynamicTarget::OnEnable() {
    existing.emplace_back(this);
    OnEnabled.Raise(*this);
    OnThisEnabled.Raise(*this);
}

void DynamicTarget::OnDisable() {
    std::erase(existing, Ref(this));
    OnDisabled.Raise(*this);
    OnThisDisabled.Raise(*this);
}

}  // namespace Tolvar::SDK
