/*
 * Keeps a house working without orders: it starts its first recipe once the player is loaded and
 * again after a repair, provided nothing is in work or waiting.
 */
#include "entities/production/ComponentJobQueue.h"
#include "entities/production/EntityProducer.h"
#include "entities/repair/ComponentRepairable.h"

namespace Tolvar::SDK {

void EntityHouse::PlayerOnLoaded() {
    EntityProducer::PlayerOnLoaded();
    Jobs()->OnDropsClaimed.Add<&EntityHouse::NoteDropsClaimed>(this);
    ComponentRepairable::OnRepaired.Add<&EntityHouse::StartJobSafe>(this);
    StartJobSafe();
}

void EntityHouse::Deinit() {
    // The event is static and outlives the house, so the listener must be removed.
    ComponentRepairable::OnRepaired.Remove<&EntityHouse::StartJobSafe>(this);
    EntityProducer::Deinit();
}

void EntityHouse::StartJobSafe() {
    // `OnRepaired` is shared by all entities, so these checks make unrelated calls harmless.
    if (IsComplete() && Jobs() && !Jobs()->GotJob() && !Jobs()->GotDrop()) StartJob();
}

}  // namespace Tolvar::SDK
