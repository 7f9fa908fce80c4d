#pragma once

#include "entities/components/ComponentController.h"

namespace Tolvar::SDK {

class ComponentRepairableData;

/// Entities that are broken at first. So far none is.
class ComponentRepairable final : public ComponentControllerOf<ComponentSettings, ComponentRepairableData> {
public:
    static void Describe(TypeBuilder<ComponentRepairable>& type) {
        type.Name("Tolvar.SDK.Entities.ComponentRepairable").Base<ComponentController>();
    }

    static inline StaticEvent<EntityBase&> OnRepaired;

    std::string_view NameShort() const override { return "Repairable"; }
    std::string_view NameFull() const override { return "Repairable Data"; }
};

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
