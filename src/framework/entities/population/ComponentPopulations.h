#pragma once

#include "entities/components/ComponentController.h"

namespace Tolvar::SDK {

class ComponentPopulationsData;
class Population;

class ComponentPopulationsSettings final : public ComponentSettings {
public:
    static void Describe(TypeBuilder<ComponentPopulationsSettings>& type);
};

/// The component kind for entities that house people or raise the town's population limit.
class ComponentPopulations final
    : public ComponentControllerOf<ComponentPopulationsSettings, ComponentPopulationsData> {
public:
    static void Describe(TypeBuilder<ComponentPopulations>& type);

    std::string_view NameShort() const override { return "Population"; }
    std::string_view NameFull() const override { return "Population Component"; }

    /// These return null if the record adds neither people nor room for them.
    static Ref<ComponentPopulationsData> TryGetData(const EntityData& record);
    static Ref<ComponentPopulationsData> TryGetData(int recordId);
    /// Returns the number of people that one entity of the record adds.
    static int GetPopulationAddInfo(int recordId);
    /// Returns how much an entity of the record raises the limit if the player already has `count` of them.
    static int GetPopulationLimitInfo(int recordId, int count);
};

class ComponentPopulationsData final : public ComponentDataOf<ComponentPopulations, ComponentPopulationsSettings> {
public:
    static void Describe(TypeBuilder<ComponentPopulationsData>& type);

    int AddPopulation = 0;
    /// The limit added by the first, second, third... entity. The last element also serves all further ones.
    std::vector<int> AddPopulationLimit;

    bool IsEmpty() const { return AddPopulation == 0 && AddPopulationLimit.empty(); }
    /// These return how much the next entity raises the limit: after `count` others, in the town of `population`, or in
    /// the current player's town.
    int GetPopulationLimitInfo(int count) const;
    int GetPopulationLimitInfo(const Ref<Population>& population) const;
    int GetPopulationLimitInfo() const;
};

}  // namespace Tolvar::SDK
