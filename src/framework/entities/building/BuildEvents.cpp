/*
 * Sends a statistics event for each confirmed purchase that EntityBuilder announces, naming the
 * category, the record and how many such entities the player has.
 */
#include "entities/building/BuildEvents.h"

#include <fmt/format.h>

#include "core/facades/StatEvent.h"
#include "core/facades/Statistics.h"
#include "entities/building/EntityBuilder.h"
#include "entities/registry/PlayerEntities.h"

namespace Tolvar::SDK {

namespace {

void ReportPurchase(EntityBase& entity, bool isConfirmed) {
    if (!isConfirmed) return;
    const EntityData& kind = entity.EntityData();
    Statistics::SetEvent(StatEvent::EVENT,
                         {"BUY_" + EntityDatabase::Instance()->GetCategoryName(kind.Category()),
                          fmt::format("{}_{}", kind.Name(), PlayerEntities::Current()->GetEntities(kind).size())});
}

}  // namespace

void BuildEvents::SubscribeEvents() {
    // Removing the handler first keeps it registered once if this hook runs again; otherwise one
    // purchase would be reported twice.
    EntityBuilder::OnGlobalConfirm.Remove<&ReportPurchase>();
    EntityBuilder::OnGlobalConfirm.Add<&ReportPurchase>();
}

}  // namespace Tolvar::SDK
