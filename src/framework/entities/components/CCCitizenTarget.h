#pragma once

#include "entities/components/CustomComponent.h"

namespace Tolvar::SDK {

/// Stores whether a citizen is walking to the entity. See `EntityBase::CitizenTargetIsBusy`.
class CCCitizenTarget final : public CustomComponent {
public:
    static void Describe(TypeBuilder<CCCitizenTarget>& type) { type.Name("CCCitizenTarget").Base<CustomComponent>(); }

    bool isBusy = false;  // Not saved, because no citizen is under way after a load.
};

}  // namespace Tolvar::SDK
