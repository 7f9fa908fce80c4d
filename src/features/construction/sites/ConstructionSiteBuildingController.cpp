/*
 * Takes a placed building through its build, from the confirmed purchase to the finished entity.
 * `BuildStart` raises the start events and calls `CheckTime`, which queues itself for the end time
 * and then hands over to `SelectCompleteType`. That either completes the build directly or
 * announces it as ready and leaves `Complete` to a tap. `Complete` only schedules `Finish`, which
 * switches the entity to complete.
 */
#include <algorithm>

#include "construction/sites/CCConstructionSite.h"
#include "core/runtime/Delay.h"
#include "entities/base/EntityAction.h"
#include "entities/building/EntityBuilder.h"
#include "entities/shop/ComponentShop.h"
#include "gui/windows/GUIController.h"

namespace Tolvar::SDK {

constinit StaticEvent<EntityBase&> ConstructionSiteBuildingController::OnStartBuild,
    ConstructionSiteBuildingController::OnReadyForComplete;

void ConstructionSiteBuildingController::BuildStart(EntityBase& owner, const EntityBuildData* pack) {
    const auto shop = owner.EntityData().GetData<ComponentShopData>();
    const auto site = CCConstructionSite::Of(owner);
    owner.SetTemporary(false);
    owner.SetComplete(!site);
    if (site) {
        const auto& packs = shop->ShopPacks();
        // Packs are compared by address, so `pack` must point into this very list. The third pack
        // gives 2, while null or a copy of a pack gives -1.
        const auto found = std::ranges::find(packs, pack, [](const EntityBuildData& each) { return &each; });
        site->SetShopPack(found != packs.end() ? static_cast<int>(found - packs.begin()) : -1);
    }
    OnStartBuild.Raise(owner);
    EntityBuilder::OnGlobalConfirm.Raise(owner, true);
    if (!site) EntityBuilder::OnGlobalBuilt.Raise(owner, true);
    CheckTime(owner);
    // Reopen the shop if the player can buy another one.
    if (shop->CanBuy()) GUIController::ShowShop(shop->Data());
}

void ConstructionSiteBuildingController::CheckTime(EntityBase& owner) {
    const auto site = CCConstructionSite::Of(owner);
    if (!site || !site->UnderConstruction()) return;
    if (site->IsReadyForComplete()) {
        Delay::RemoveQueue(site);
        return SelectCompleteType(owner, *site);
    }
    Delay::CallInQueueAt(site->EndTime(), EntityAction(owner, CheckTime), site, Delay::Conditions());
}

void ConstructionSiteBuildingController::SelectCompleteType(EntityBase& owner, const CCConstructionSite& site) {
    // A build without a duration needs no final tap, so `OnReadyForComplete` isn't raised for it.
    if (site.BuildDuration() <= 0) return Complete(owner);
    OnReadyForComplete.Raise(owner);
}

void ConstructionSiteBuildingController::Complete(EntityBase& owner) {
    constexpr double Wait = 0.1;
    const auto site = CCConstructionSite::Of(owner);
    // `isCompleting` is set only if the earlier checks pass. It blocks further taps until `Finish`
    // clears it, so that one build can't finish twice.
    if (!site || (site->Repaired() && !site->UnderConstruction()) || std::exchange(site->isCompleting, true)) return;
    Delay::CallIn(EntityAction(owner, Finish), Wait);
}

void ConstructionSiteBuildingController::Finish(EntityBase& owner) {
    const auto site = CCConstructionSite::Of(owner);
    if (!site) return;
    site->isCompleting = false;
    // Must be read before the entity is switched to complete below. An upgrade starts from a
    // repaired site and so doesn't count as newly built.
    const bool isFirstBuild = !site->Repaired();
    // Switching the flag off first raises the completion event for upgrades too.
    owner.SetComplete(false);
    owner.SetComplete(true);
    owner.OnBuild();
    if (isFirstBuild) EntityBuilder::OnGlobalBuilt.Raise(owner, true);
}

void ConstructionSiteBuildingController::FreeSpeedUp(EntityBase& owner) {
    if (const auto site = CCConstructionSite::Of(owner)) site->SpeedUp(IConstructionSite::Cost::Free);
}

}  // namespace Tolvar::SDK
