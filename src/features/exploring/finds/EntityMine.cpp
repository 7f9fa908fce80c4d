/*
 * Keeps production going without the player starting it, and turns a tap into a collection.
 * CheckJob is where the queue gets filled. It runs on loading, after a repair, when drops are
 * claimed, and before and after a collection, because a slot may be free at those moments.
 */
#include "exploring/finds/EntityMine.h"

#include <utility>

#include "engine/types/TypeBuilder.h"
#include "entities/map/ComponentMapObject.h"
#include "entities/production/ComponentJobQueue.h"
#include "entities/repair/ComponentRepairable.h"

namespace Tolvar::SDK {

void EntityMine::Describe(TypeBuilder<EntityMine>& type) {
    type.Name("Tolvar.SDK.Entities.EntityMine").Base<EntityProducer>();
}

void EntityMine::PlayerOnLoaded() {
    EntityProducer::PlayerOnLoaded();
    Map()->OnSelectFirst.Add<&EntityMine::OnTap>(this);
    Jobs()->OnDropsClaimed.Add<&EntityMine::CheckJob>(this);
    if (IsBroken()) ComponentRepairable::OnRepaired.Add<&EntityMine::OnRepaired>(this);
    CheckJob();
}

bool EntityMine::IsBroken() const { return RepairableData() && RepairableData()->IsBroken(); }

void EntityMine::OnRepaired(EntityBase& entity) {
    // The event isn't tied to one entity, so the repairs of others are ignored.
    if (&entity == this) CheckJob();
}

void EntityMine::CheckJob() {
    if (!Jobs()) return;
    // With 3 slots, one job and one waiting drop, 2 < 3 starts another job, and 3 < 3 then ends
    // the loop.
    while (std::cmp_less(Jobs()->GetJobs().size() + Jobs()->GetDrop().size(), Jobs()->GetQueueSlots())) {
        if (!StartJob()) return;
    }
}

bool EntityMine::TryCollect(const Ref<EntityDrop>& drop, bool one) {
    CheckJob();
    // Without a drop, the base class would collect everything.
    const bool takesFirst = one && !drop && IsReady();
    if (!EntityProducer::TryCollect(takesFirst ? Ref<EntityDrop>(GetDrop().front().Get()) : drop, one)) return false;
    CheckJob();  // The queue reports a claim only when no drop is left.
    return true;
}

bool EntityMine::OnTap(bool isCurrentPlayer) { return !IsBroken() && TryCollect({}, true) && isCurrentPlayer; }

}  // namespace Tolvar::SDK
