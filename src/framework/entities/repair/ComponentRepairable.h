#pragma once

#include "entities/components/ComponentController.h"

namespace Tolvar::SDK {

class ComponentRepairableData;

/// The component kind for entities that start out broken and must be repaired.
/// TODO(repair): Placeholder; no entity is ever broken and `OnRepaired` is never raised.
class ComponentRepairable final : public ComponentControllerOf<ComponentSettings, ComponentRepairableData> {
public:
    static void Describe(TypeBuilder<ComponentRepairable>& type) {
        type.Name("Tolvar.SDK.Entities.ComponentRepairable").Base<ComponentController>();
    }

    static inline StaticEvent<EntityBase&> OnRepaired;

    std::string_view NameShort() const override { return "Repairable"; }
    std::string_view NameFull() const override { return "Repairable Data"; }
};

/// TODO(repair): Placeholder; the flags are neither read from records nor saved.
class ComponentRepairableData final : public ComponentDataOf<ComponentRepairable> {
public:
    static void Describe(TypeBuilder<ComponentRepairableData>& type) {
        type.Name("Tolvar.SDK.Entities.ComponentRepairableData").Base<ComponentData>();
    }

    bool isRepairable = false;
    bool isRepaired = true;

    bool IsBroken() const { return isRepairable && !isRepaired; }
};

}  // namespace Tolvar::SDK
