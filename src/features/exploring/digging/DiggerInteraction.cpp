/*
 * Splits the digging of garbage into two moments: the level is collected when the avatar arrives,
 * and a piece without lives is destroyed when the work ends. The animator's script calls
 * OnBeforeInteractAnimation on the handle, which either cancels for lack of storage or collects.
 * The script then plays the work only if the piece is still the avatar's target. A multitool may
 * replace the piece's own tool, and the same test decides this for the price and for the
 * collecting.
 */
#include "exploring/digging/DiggerInteraction.h"

#include <algorithm>

#include "characters/avatar/EntityAvatar.h"
#include "characters/avatar/EntityAvatarView.h"
#include "engine/types/TypeBuilder.h"
#include "itemgui/storage/UICustomStorage.h"
#include "items/inventory/PlayerItems.h"

namespace Tolvar::SDK {

namespace {

// Reached both from Interact and from a cancelled script, so a piece that is already destroyed is
// left alone.
void RemoveIfDugOut(EntityDiggerGarbage& piece) {
    if (piece.Lives() == 0 && !piece.IsDestroyed()) piece.SelfDestroy();
}

Routine<> DigOnArrival(Ref<EntityAvatarView> view, Ref<InteractionHandle> handle, Ref<EntityBase> piece,
                       AvatarWork work) {
    handle->OnBeforeInteractAnimation(piece);
    // The handle may have cancelled the interaction, which has already stopped the figure.
    if (view->Owner()->ActiveInteractionTarget() == piece) co_await AvatarWork::Perform(work, view, piece);
}

}  // namespace

void InteractionHandleDiggerGarbage::Describe(TypeBuilder<InteractionHandleDiggerGarbage>& type) {
    type.Name("Tolvar.SDK.PlayerAvatar.InteractionHandleDiggerGarbage")
        .Base<InteractionHandle>()
        .Field("CheckStorageSpace", &InteractionHandleDiggerGarbage::checkStorageSpace)
        .Field("multitool", &InteractionHandleDiggerGarbage::multitool)
        .Field("toolCategories", &InteractionHandleDiggerGarbage::toolCategories);
}

bool InteractionHandleDiggerGarbage::CanUseMultitool(const EntityDiggerGarbage& piece) const {
    const Ref<ItemData> tool = piece.ItemRequired();
    // The player must own at least one multitool, and the hash of the tool's category must be in
    // `toolCategories`. An empty list therefore rules the multitool out.
    return piece.allowSpecialTools && multitool && tool && PlayerItems::Current()->ItemCount(multitool->ID()) > 0 &&
           std::ranges::count(toolCategories, tool->Category(), &StringHashed::Hash) > 0;
}

InteractionPayment InteractionHandleDiggerGarbage::GetPaymentData(EntityDiggerGarbage& piece) {
    InteractionPayment payment = CollectableHandleOf::GetPaymentData(piece);
    // One multitool replaces the whole price, whatever the count: a piece that needs 3 of its own
    // tool costs 1 multitool.
    if (piece.UseItem() && CanUseMultitool(piece)) payment.price = {MakeShared<Item>(multitool, 1)};
    return payment;
}

void InteractionHandleDiggerGarbage::OnBeforeInteractAnimation(EntityDiggerGarbage& piece) {
    PlayerItems& inventory = *PlayerItems::Current();
    // Without `checkStorageSpace` the list stays empty, which skips the test just as a piece
    // without a drop does.
    if (const ItemList drop = checkStorageSpace ? piece.Drop() : ItemList();
        !drop.empty() && !inventory.CanAddItems(drop)) {
        // Cancelling changes the active target, which is how DigOnArrival learns that it must not
        // play the work.
        Owner->CancelInteractWith(&piece);
        if (Storage* const tight = inventory.GetStorageTight(drop, ProcessMethod::Reject))
            UICustomStorage::Extend(*tight);
        return;
    }
    // The multitool is tested again here, since the inventory may have changed during the walk.
    piece.Collect(false, CanUseMultitool(piece) ? multitool : nullptr);
    Owner->ReleasePrice();
}

// Must not call the base version, which would collect a second time: the level was already
// collected in OnBeforeInteractAnimation.
void InteractionHandleDiggerGarbage::Interact(EntityDiggerGarbage& piece) { RemoveIfDugOut(piece); }

void InteractionBeforeAnimatorEntity::Describe(TypeBuilder<InteractionBeforeAnimatorEntity>& type) {
    type.Base<InteractionAnimatorEntity>();
}

// Animate relies on this filter, because its cast to a reference throws std::bad_cast for an
// entity of another type.
bool InteractionBeforeAnimatorEntity::Accepts(const EntityBase& target) const {
    return dynamic_cast<const EntityDiggerGarbage*>(&target) != nullptr;
}

Shared<InteractionAnimation> InteractionBeforeAnimatorEntity::Animate(InteractionHandle& handle, EntityBase& target) {
    const Ref<EntityDiggerGarbage> piece = &dynamic_cast<EntityDiggerGarbage&>(target);
    const AvatarWork work{GetAnimation(target.EntityData()), minDuration, maxDuration};
    const Shared<InteractionAnimation> script = MakeEntityScript(
        handle, target,
        [used = Ref(&handle), piece, work](EntityAvatarView& view) { return DigOnArrival(&view, used, piece, work); });
    // A piece whose last level was paid for can't be worked on again, so a cancel must not leave it in the way.
    script->OnStop.Add(script.Get(), [piece](bool isCancelled) {
        if (isCancelled && piece) RemoveIfDugOut(*piece);
    });
    return script;
}

}  // namespace Tolvar::SDK
