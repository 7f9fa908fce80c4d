/*
 * Answers how many people one entity of a record adds and how far the next one raises the
 * population limit. The static lookups go through TryGetData, which turns missing or empty data
 * into null, and callers turn that null into 0. The limit overloads each reduce their input to a
 * count, which then picks a step from the record's table.
 */
#include "entities/population/ComponentPopulations.h"

#include "core/extensions/ExList.h"
#include "entities/base/EntityData.h"
#include "entities/population/Population.h"

namespace Tolvar::SDK {

void ComponentPopulationsSettings::Describe(TypeBuilder<ComponentPopulationsSettings>& type) {
    type.Name("Tolvar.SDK.Entities.ComponentPopulationsSettings").Base<ComponentSettings>();
}

void ComponentPopulations::Describe(TypeBuilder<ComponentPopulations>& type) {
    type.Name("Tolvar.SDK.Entities.ComponentPopulations").Base<ComponentController>();
}

Ref<ComponentPopulationsData> ComponentPopulations::TryGetData(const EntityData& record) {
    const auto data = record.GetData<ComponentPopulationsData>();
    return data && !data->IsEmpty() ? data : nullptr;
}

Ref<ComponentPopulationsData> ComponentPopulations::TryGetData(int recordId) {
    const Ref<EntityData> record = EntityDatabase::Instance()->Get(recordId);
    return record ? TryGetData(*record) : nullptr;
}

int ComponentPopulations::GetPopulationAddInfo(int recordId) {
    const auto data = TryGetData(recordId);
    return data ? data->AddPopulation : 0;
}

int ComponentPopulations::GetPopulationLimitInfo(int recordId, int count) {
    const auto data = TryGetData(recordId);
    return data ? data->GetPopulationLimitInfo(count) : 0;
}

void ComponentPopulationsData::Describe(TypeBuilder<ComponentPopulationsData>& type) {
    type.Name("Tolvar.SDK.Entities.ComponentPopulationsData")
        .Base<ComponentData>()
        .Field("AddPopulation", &ComponentPopulationsData::AddPopulation)
        .Field("AddPopulationLimit", &ComponentPopulationsData::AddPopulationLimit);
}

// With a table of {50, 30, 10}, a count of 0 gives 50, a count of 2 gives 10, and a count of 7
// still gives 10.
int ComponentPopulationsData::GetPopulationLimitInfo(int count) const {
    return count < 0 ? 0 : ExList::GetClamped(AddPopulationLimit, count);
}

// Counts inactive entities too, so one under construction already uses up a step. Without a
// population the count is 0, which selects the first step.
int ComponentPopulationsData::GetPopulationLimitInfo(const Ref<Population>& population) const {
    return GetPopulationLimitInfo(population ? population->GetTotalCount(Data()->ID()) : 0);
}

int ComponentPopulationsData::GetPopulationLimitInfo() const { return GetPopulationLimitInfo(Population::Current()); }

}  // namespace Tolvar::SDK
