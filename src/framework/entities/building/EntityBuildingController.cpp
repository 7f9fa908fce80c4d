/*
 * Constructs a building on the placed entity itself, without a builder. `BuildStart` either
 * completes it at once or attaches a `CCBuildingData`, which holds all state of the site.
 * `CheckTime` then waits for the end time and announces that the building is ready, and
 * `BuildingComplete` opens it after a short delay. `BuildingComplete` tests neither the time nor
 * the price; both are left to its caller.
 */
#include "entities/building/EntityBuildingController.h"

#include "core/runtime/AudioController.h"
#include "core/runtime/Delay.h"
#include "entities/building/CCBuildingData.h"
#include "entities/building/EntityBuilder.h"
#include "entities/components/CustomComponentsController.h"
#include "entities/registry/PlayerEntities.h"
#include "entities/shop/ComponentShop.h"
#include "gui/windows/GUIController.h"
#include "items/inventory/PlayerItems.h"

namespace Tolvar::SDK {

constinit StaticEvent<EntityBase&> EntityBuildingController::OnStartBuild, EntityBuildingController::OnReadyForComplete;

namespace {

Ref<CCBuildingData> SiteOf(const EntityBase& owner) {
    return CustomComponentsController::GetCustomComponent<CCBuildingData>(owner);
}

}  // namespace

void EntityBuildingController::BuildStart(EntityBase& owner, Terms terms) {
    if (terms.takeMoney) {
        EntityBuilder::OnGlobalPurchased.Raise(owner);
    } else {
        PlayerEntities::Current()->RemoveEntityFromStorage(owner.EntityData());
        // Zero seconds leads to `BuildAtOnce` below, so a stored building needs no second
        // construction and grants no rewards.
        terms.seconds = 0;
        terms.rewards.clear();
    }
    owner.SetTemporary(false);
    if (!terms.sound.empty()) AudioController::Play(terms.sound);
    if (terms.seconds > 0) {
        owner.SetComplete(false);
        CustomComponentsController::AddComponent(
            owner, MakeShared<CCBuildingData>(terms.seconds, std::move(terms.openingPrice), std::move(terms.rewards)));
        OnStartBuild.Raise(owner);
    } else {
        BuildAtOnce(owner, terms.rewards);
    }
    EntityBuilder::OnGlobalConfirm.Raise(owner, true);

    // Reopen the shop if the player can buy another one.
    const Ref<ComponentShopData> shop = owner.GetData<ComponentShopData>();
    if (shop && shop->CanBuy()) GUIController::ShowShop(EntityDatabase::Instance()->Get(owner.EntityData().ID()));
}

void EntityBuildingController::BuildAtOnce(EntityBase& owner, const ItemList& rewards) {
    // Raised here too, so that listeners hear of a start before each completion. The rewards are
    // added directly, as no component exists to grant them.
    OnStartBuild.Raise(owner);
    owner.SetComplete(true);
    PlayerItems::Current()->AddItems(rewards, owner.ViewGameObject().Get(), ProcessMethod::NoCheck);
    owner.OnBuild();
    EntityBuilder::OnGlobalBuilt.Raise(owner, true);
}

void EntityBuildingController::CheckTime(EntityBase& owner) {
    const Ref<CCBuildingData> site = SiteOf(owner);
    if (!site) return;
    if (site->EndTime().IsOver()) return OnReadyForComplete.Raise(owner);
    // The queued action checks again instead of raising the event itself, so it does nothing if
    // the site is gone by then.
    const auto check = [&owner] { CheckTime(owner); };
    Delay::CallInQueueAt(site->EndTime(), Action<>(&owner, check), site);
}

void EntityBuildingController::BuildingComplete(EntityBase& owner) {
    constexpr double Wait = 0.1;
    const Ref<CCBuildingData> site = SiteOf(owner);
    // The first call sets the flag, so a second tap during the 0.1 seconds before `Open` ends
    // here.
    if (!site || std::exchange(site->isOpening, true)) return;
    site->price.clear();  // Prevents a second payment if the game is closed now.
    EntityBuilder::OnGlobalUnpack.Raise(owner);
    Delay::CallIn(Action<>(&owner, [&owner] { Open(owner); }), Wait);
}

void EntityBuildingController::Open(EntityBase& owner) {
    // The entity may have been removed during the delay.
    if (owner.IsDestroyed()) return;
    // Must precede the removal of the component, which grants its rewards on `OnComplete` and
    // stops listening once removed.
    owner.SetComplete(true);
    CustomComponentsController::RemoveComponent<CCBuildingData>(owner);
    owner.OnBuild();
    EntityBuilder::OnGlobalBuilt.Raise(owner, true);
}

void EntityBuildingController::FreeSpeedUp(EntityBase& owner) {
    if (const Ref<CCBuildingData> site = SiteOf(owner)) {
        site->endTime.Finish();
        // With the end time now over, this raises `OnReadyForComplete` immediately; the building
        // itself stays closed.
        CheckTime(owner);
    }
}

}  // namespace Tolvar::SDK
