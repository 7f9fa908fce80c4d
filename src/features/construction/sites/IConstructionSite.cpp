/*
 * Holds the rules that all sites share: collecting the price, running the timer and speeding it
 * up. `DepositItem` adds to the deposits and calls `StartConstruction`, which spends them and sets
 * the end time as soon as the whole price is covered. The build then stays under construction,
 * even after its time is over, until the concrete site completes it. `ConstructionSites` keeps a
 * register of sites, which a site leaves when its build starts.
 */
#include "construction/sites/IConstructionSite.h"

#include <algorithm>

#include "core/extensions/ExList.h"
#include "core/localisation/ExLocalization.h"
#include "gui/windows/GUIController.h"
#include "items/inventory/PlayerItems.h"
#include "items/payment/Payment.h"
#include "player/profile/Player.h"
#include "world/map/IOpenLand.h"

namespace Tolvar::SDK {

namespace {

double CountIn(const ItemList& items, int itemId) {
    double count = 0;
    // Adds up repeated entries, so a price that lists 5 and 3 of the same item counts as 8.
    for (const Shared<Item>& item : items) count += item->ID() == itemId ? item->Count() : 0;
    return count;
}

}  // namespace

void IConstructionSite::UseDesignedItems() {
    price = ItemLight::AsItems(designedPrice);
    buildRewards = ItemLight::AsItems(designedRewards);
}

ItemList IConstructionSite::KnownItems(const ItemList& saved) {
    ItemList known;
    for (const Shared<Item>& item : saved) {
        // Drops empty entries and items without a record, and merges repeated ones.
        // `SpendDepositedItems` relies on one entry per item.
        if (item && item->Data() && item->Count() > 0) AddItemsToListWithoutDuplicates(*item, known);
    }
    return known;
}

// Deliveries ----------------------------------------------------------------------------------------------------------

double IConstructionSite::Deposited(int itemId) const { return CountIn(depositedItems, itemId); }

double IConstructionSite::Outstanding(int itemId) const {
    // With a price of 10, a deposit of 4 leaves 6. A deposit of 12 leaves 0 and not -2, which
    // matters if surplus is carried over.
    return std::max(CountIn(price, itemId) - Deposited(itemId), 0.0);
}

void IConstructionSite::DepositItem(int itemId, Cost cost) {
    if (!TakesDeliveries() || itemId == Item::NoID || CountIn(price, itemId) <= 0) return;
    // A delivery always covers the whole rest of one item. If the player can't pay it, nothing is
    // deposited.
    if (const Item part(itemId, Outstanding(itemId)); part.Count() > 0) {
        if (cost == Cost::Paid && !PlayerItems::Current()->RemoveItem(part, ViewGameObject().Get())) return;
        AddItemsToListWithoutDuplicates(part, depositedItems);
    }
    // Reached even if nothing was outstanding, so a site whose deposits already cover the price
    // can still start.
    StartConstruction();
}

bool IConstructionSite::SpendDepositedItems() {
    const auto isCovered = [this](const Shared<Item>& item) { return Outstanding(item->ID()) <= 0; };
    // Checks the whole price before anything is taken, so a partly covered price leaves the
    // deposits as they are. An empty price never starts a build here.
    if (price.empty() || !std::ranges::all_of(price, isCovered)) return false;
    // Surplus stays for later: of 12 deposited at a price of 10, 2 remain.
    for (const Shared<Item>& item : depositedItems) item->SetCount(item->Count() - CountIn(price, item->ID()));
    std::erase_if(depositedItems, [](const Shared<Item>& item) { return item->Count() <= 0; });
    return true;
}

// The timer -----------------------------------------------------------------------------------------------------------

void IConstructionSite::StartConstruction() {
    // The order matters, because `SpendDepositedItems` takes the items. A site that takes no
    // deliveries must not lose them.
    if (!TakesDeliveries() || !SpendDepositedItems()) return;
    underConstruction = true;
    endTime = Deadline::In(buildDuration);
    OnEndTimeChanged();
    ConstructionSites::Remove(*this);
    // Raised last, so that the listeners find the timer running.
    OnConstructionStarted.Raise();
}

bool IConstructionSite::IsReadyForComplete() const { return underConstruction && endTime.IsSet() && endTime.IsOver(); }

void IConstructionSite::SpeedUp(Cost cost) {
    if (!underConstruction || IsReadyForComplete()) return;
    if (cost == Cost::Free) return ResetEndTime();
    // The paid way comes back through the free one, which tests the state again. If the build
    // ended during the payment, it changes nothing.
    const auto finish = [self = Ref(this)] {
        if (self) self->SpeedUp(Cost::Free);
    };
    Payment::PaySpeedUp(endTime, Action<>(dynamic_cast<Tracked*>(this), finish), SpeedUpTag(), ViewGameObject().Get());
}

void IConstructionSite::ShowProgress() {
    const auto speedUp = [self = Ref(this)] {
        if (self) self->SpeedUp();
    };
    GUIController::ShowProgress(ViewGameObject(), {.finishTime = endTime,
                                                   .seconds = buildDuration,
                                                   .name = ExLocalization::CapitalLocalize(Title()),
                                                   .speedUp = {dynamic_cast<Tracked*>(this), speedUp}});
}

void IConstructionSite::ResetEndTime() {
    // Ends the deadline instead of clearing it, because `IsReadyForComplete` needs one that is set
    // and over.
    endTime.Finish();
    OnEndTimeChanged();
}

// The register --------------------------------------------------------------------------------------------------------

void ConstructionSites::Add(IConstructionSite& site) { ExList::AddOnce(sites, Ref(&site)); }

void ConstructionSites::Remove(IConstructionSite& site) { std::erase(sites, Ref(&site)); }

std::vector<Ref<IConstructionSite>> ConstructionSites::GetSortedList() {
    std::vector<Ref<IConstructionSite>> list = sites;
    // Filters a copy, so sites that are hidden now stay registered and can appear later, for
    // instance at a higher level.
    std::erase_if(list, [level = Player::Current()->Level()](const Ref<IConstructionSite>& site) {
        return !site || site->NeededPlayerLevel() > level || !site->CanBuildMore() || !site->ViewGameObject() ||
               !OpenLand::IsOpen(site->ViewGameObject()->Position());
    });
    // Stable, so sites of the same level keep their order of registration: levels 3, 1, 3 become
    // 1, then the first 3, then the second.
    std::ranges::stable_sort(list, {}, [](const Ref<IConstructionSite>& site) { return site->NeededPlayerLevel(); });
    return list;
}

}  // namespace Tolvar::SDK
