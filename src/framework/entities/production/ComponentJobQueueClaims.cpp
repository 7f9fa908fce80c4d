/*
 * Hands finished products to the player and tells listeners about it. A single claim checks that
 * the drop is still listed and that no listener objects, then ClaimOne stores the items, shrinks
 * or removes the drop, grants experience and raises the events. ClaimDropAll has its own loop,
 * which doesn't ask OnTryClaim and raises the list update once for the whole batch. In both paths
 * the items are stored before the drop is touched, so a refused drop stays in the list.
 */
#include <algorithm>
#include <cmath>

#include "entities/base/EntityBase.h"
#include "entities/production/ComponentJobQueue.h"
#include "items/inventory/ItemsHelpers.h"

namespace Tolvar::SDK {

constinit StaticEvent<ComponentJobQueueData&> ComponentJobQueueData::OnGlobalDropUpdate,
    ComponentJobQueueData::OnGlobalDropsClaimed;
constinit StaticEvent<const DropClaim&> ComponentJobQueueData::OnGlobalDropClaimed;

void ComponentJobQueueData::SetDrop(std::vector<Shared<EntityDrop>> newDrop) {
    drop = std::move(newDrop);
    NoteDropUpdate();
}

void ComponentJobQueueData::ClearDrop() {
    if (!drop.empty()) SetDrop({});
}

bool ComponentJobQueueData::IsClaimAllowed() {
    bool isAllowed = true;
    OnTryClaim.Raise(*this, isAllowed);
    return isAllowed;
}

bool ComponentJobQueueData::ClaimDrop(bool one, ProcessMethod method) {
    return GotDrop() && ClaimDrop(*drop.front(), {.one = one, .method = method});
}

bool ComponentJobQueueData::ClaimDrop(EntityDrop& claimed, Claim claim) {
    // Matches by address, so a drop that has already left the list is refused.
    if (std::ranges::find(drop, &claimed, &Shared<EntityDrop>::Get) == drop.end() || !IsClaimAllowed()) return false;
    // Copied now, because the drop may no longer exist after ClaimOne has removed it.
    const int id = claimed.id;
    if (!ClaimOne(Shared(&claimed), claim)) return false;
    while (claim.byType && !claim.one) {
        // Searches afresh each round, since ClaimOne changes the list. If a later drop doesn't
        // fit, the result is false although the earlier ones have been received.
        const auto same = std::ranges::find(drop, id, [](const auto& each) { return each->id; });
        if (same == drop.end()) break;
        if (!ClaimOne(*same, claim)) return false;
    }
    return true;
}

// Takes its own reference to the drop, which keeps it alive for the events after it has been
// erased from the list.
bool ComponentJobQueueData::ClaimOne(Shared<EntityDrop> claimed, const Claim& claim) {
    const Ref<ItemData>& item = claimed->AsItem();
    const double amount = claim.one && item ? 1 : claimed->Count;  // Unknown saved items are claimed whole.
    if (item && claim.putOnStore && !Give(*item, amount, claim.method)) {
        Items().StorageRequestUpgrade(claimed->id);
        return false;
    }
    // Claiming one unit of 3 leaves 2 and keeps the drop. The lower bound of 0 covers a drop with
    // less than one unit left.
    claimed->Count = std::max(claimed->Count - amount, 0.0);
    if (claimed->Count == 0) std::erase(drop, claimed);
    if (item) GiveExperience(*item, amount * item->ExpOnUse);
    NoteDropUpdate();
    NoteDropClaimed(*claimed, amount);
    NoteDropsClaimed();
    return true;
}

bool ComponentJobQueueData::ClaimDropAll(bool onlyAll, const Factors& dropCountKoefs, ProcessMethod method) {
    if (!GotDrop()) return false;
    const auto tight = std::ranges::find_if(drop, [&](const Shared<EntityDrop>& each) {
        return onlyAll && each->AsItem() && !Items().CanAddItem(each->id, each->Count, method);
    });
    if (tight != drop.end()) {
        Items().StorageRequestUpgrade((*tight)->id);
        return false;
    }
    for (bool isFirst = true; GotDrop(); isFirst = false) {
        const Shared<EntityDrop> claimed = drop.front();
        if (const Ref<ItemData>& item = claimed->AsItem()) {
            const auto factor = dropCountKoefs.find(item);
            // A count of 3 with a factor of 1.5 gives 4.5, which becomes 4 in the default rounding
            // mode. The factor doesn't affect the experience.
            const double amount =
                factor != dropCountKoefs.end() ? std::nearbyint(claimed->Count * factor->second) : claimed->Count;
            if (!Give(*item, amount, method)) {
                // If the first drop is refused, nothing has changed and no event is due. After a
                // later refusal the drops already claimed still have to be announced, and the
                // result is true.
                if (isFirst) return false;
                break;
            }
            // Rounded, unlike that of a single claim.
            GiveExperience(*item, std::nearbyint(claimed->Count * item->ExpOnUse));
        }
        // Remove the drop before notifying listeners, so that it can't be claimed twice.
        std::erase(drop, claimed);
        NoteDropClaimed(*claimed, claimed->Count);
    }
    NoteDropUpdate();
    NoteDropsClaimed();
    return true;
}

PlayerItems& ComponentJobQueueData::Items() const { return *ItemsHelpers::Items(Entity()->Player()); }

bool ComponentJobQueueData::Give(const ItemData& item, double count, ProcessMethod method) {
    return Items().AddItem(item.ID(), count, View().Get(), method);
}

// Any item with positive experience yields at least 1, so an amount of 0.2 is raised to 1.
void ComponentJobQueueData::GiveExperience(const ItemData& item, double count) {
    if (item.ExpOnUse <= 0) return;
    Items().AddItem(Item::ExperienceID(), std::max(count, 1.0), View().Get(), ProcessMethod::NoCheck);
}

void ComponentJobQueueData::NoteDropUpdate() {
    OnDropUpdate.Raise(*this);
    OnGlobalDropUpdate.Raise(*this);
}

void ComponentJobQueueData::NoteDropClaimed(EntityDrop& claimed, double amount) {
    const DropClaim claim{*this, claimed, amount};
    OnDropClaimed.Raise(claim);
    OnGlobalDropClaimed.Raise(claim);
}

void ComponentJobQueueData::NoteDropsClaimed() {
    if (GotDrop()) return;
    OnDropsClaimed.Raise(*this);
    OnGlobalDropsClaimed.Raise(*this);
}

}  // namespace Tolvar::SDK
