/*
 * Keeps the register of repaired entities by record id and offers repair queries that also work
 * for entities without the component. Components add and remove themselves, and the register is
 * emptied before each profile load.
 */
#include <unordered_map>

#include "entities/base/EntityBase.h"
#include "entities/repair/CCRepairable.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

constinit StaticEvent<EntityBase&> CCRepairableController::OnRepairStart, CCRepairableController::OnRepairFinished,
    CCRepairableController::OnRepairComplete;

namespace {

std::unordered_map<int, CCRepairableController::Repaired> repairedEntities;

}  // namespace

void CCRepairableController::Init() {
    // Removing the hook first keeps it single if `Init` runs again.
    Player::OnBeforeLoad.Remove<&Preparing>();
    Player::OnBeforeLoad.Add<&Preparing>();
}

void CCRepairableController::Preparing() { repairedEntities.clear(); }

CCRepairable::State CCRepairableController::GetRepairState(const EntityBase& owner) {
    const auto data = GetRepairData(owner);
    return data ? data->GetState() : CCRepairable::State::Complete;
}

const CCRepairableController::Repaired& CCRepairableController::GetRepairedComponents(int recordId) {
    // An unknown id gets an empty set, so there is always something to refer to. The reference
    // stays valid until `Preparing` clears the map.
    return repairedEntities[recordId];
}

void CCRepairableController::MarkAsRepaired(EntityBase& owner) {
    repairedEntities[owner.EntityData().ID()].insert(&owner);
}

void CCRepairableController::UnMarkAsRepaired(EntityBase& owner) {
    repairedEntities[owner.EntityData().ID()].erase(&owner);
}

void CCRepairableController::RepairSpeedUp(EntityBase& owner) {
    // An entity without the component counts as `Complete`, so `Of` can't return null below.
    if (GetRepairState(owner) == Repair::State::InProgress) {
        CCRepairable::Of(owner)->SetRepairingFinishTime(Deadline::In(0));
    }
}

}  // namespace Tolvar::SDK
