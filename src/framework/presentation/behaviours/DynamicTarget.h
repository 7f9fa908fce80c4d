#pragma once

#include <vector>

#include "core/data/StringHashed.h"
#include "engine/events/Event.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

/// A named object that tutorials can point at while it is enabled.
class DynamicTarget final : public Component {
public:
    static void Describe(TypeBuilder<DynamicTarget>& type);

    /// All of this name that are enabled, in order of enabling.
    static std::vector<Ref<DynamicTarget>> Find(std::string_view name);
    static const std::vector<Ref<DynamicTarget>>& Existing() { return existing; }

    static StaticEvent<DynamicTarget&> OnEnabled, OnDisabled;
    Event<DynamicTarget&> OnThisEnabled, OnThisDisabled;

    void OnEnable() override;
    void OnDisable() override;

private:
    static inline std::vector<Ref<DynamicTarget>> existing;

    StringHashed targetName = "testTarget";
};

}  // namespace Tolvar::SDK
