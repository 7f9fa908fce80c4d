#pragma once

#include "entities/components/CustomComponent.h"

namespace Tolvar::SDK {

/// Whether somebody is on the way to the entity: EntityBase::CitizenTargetIsBusy.
class CCCitizenTarget final : public CustomComponent {
public:
    static void Describe(TypeBuilder<CCCitizenTarget>& type) { type.Name("CCCitizenTarget").Base<CustomComponent>(); }

    bool isBusy = false;  // not saved: after a load nobody is on the way
};

}  // namespace Tolvar::SDK
