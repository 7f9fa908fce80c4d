/*
 * Turns the selection of a map object into work for its producer. OnStart loads the profile and
 * subscribes Work, which then runs for each selection reported.
 */
#include "samples/Farmyard.h"

#include "entities/map/ComponentMapObject.h"
#include "entities/production/ComponentJobQueue.h"
#include "entities/production/EntityProducer.h"
#include "player/profile/Player.h"

namespace Samples {

void Farmyard::Describe(TypeBuilder<Farmyard>& type) { type.Name("Samples.Farmyard").Base<Component>(); }

void Farmyard::OnStart() {
    SDK::Player::Current()->LoadProfile({});
    SDK::ComponentMapObjectData::OnSelectSecondGlobal.Add<&Farmyard::Work>(this);
}

void Farmyard::Work(SDK::ComponentMapObjectData& tapped) {
    auto* const producer = dynamic_cast<SDK::EntityProducer*>(tapped.Entity().Get());
    // The order matters: a tap that collects something ends here, and a producer that is still
    // busy starts nothing.
    if (producer == nullptr || producer->TryCollect() || !producer->IsIdle()) return;
    for (const Shared<SDK::ItemCraftData>& recipe : producer->Jobs()->RecipeList) {
        // StartJob can still refuse, in which case the next recipe is tried.
        if (producer->CanStart(recipe) && producer->StartJob(recipe)) return;
    }
}

}  // namespace Samples
