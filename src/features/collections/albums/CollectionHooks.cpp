/*
 * Connects the collection events to tutorial stages, a flight animation and a status icon. The
 * stages subscribe when they begin and complete from the callbacks. The animation component
 * gathers updates in a list and plays them together once the window queue lets it run. The icon
 * component keeps no state of its own: whichever event arrives, it asks the current entity again.
 */
#include "collections/albums/CollectionHooks.h"

#include <algorithm>

#include "engine/animation/StateAnimator.h"
#include "itemgui/flights/DropAnimator.h"
#include "itemgui/lootboxes/LootboxController.h"
#include "player/profile/Player.h"
#include "world/queue/ExQueueConditions.h"

namespace Tolvar::SDK {

// The stages ----------------------------------------------------------------------------------------------------------

void TutorialConditionGiveLootbox::Describe(TypeBuilder<TutorialConditionGiveLootbox>& type) {
    type.Base<TutorialCondition>()
        .Constant("Name", "Lootbox/GiveLootbox")
        .Field("lootbox", &TutorialConditionGiveLootbox::lootbox);
}

void TutorialConditionGiveLootbox::Begin() {
    // Subscribes before the box is opened, so that an opening announced from within TryOpen still
    // completes the stage.
    CompleteOn(LootboxController::OnOpen);
    LootboxBuilder(lootbox).TryOpen();
}

void TutorialConditionWaitCollectionForComplete::Describe(
    TypeBuilder<TutorialConditionWaitCollectionForComplete>& type) {
    type.Base<TutorialCondition>()
        .Constant("Name", "Collections/WaitForPossiblyComplete")
        .Field("collection", &TutorialConditionWaitCollectionForComplete::collection);
}

void TutorialConditionWaitCollectionForComplete::Begin() {
    Listen(EntityCollections::OnCollectionCanCompleted, [this](ItemCollections& ready) {
        if (collection.empty() || std::ranges::count(collection, ready.Data().ID()) > 0) Complete();
    });
    // A load is tested only for the form without a list. A stage that lists collections goes on
    // waiting for the event of one of them.
    Listen(Player::OnLoadFinished, [this] {
        const Ref<EntityCollections> entity = EntityCollections::Current();
        if (collection.empty() && entity && entity->AnyCanComplete()) Complete();
    });
}

// CollectionOnGetItems ------------------------------------------------------------------------------------------------

void CollectionOnGetItems::Describe(TypeBuilder<CollectionOnGetItems>& type) {
    type.Name("CollectionOnGetItems")
        .Base<Component>()
        .Field("animator", &CollectionOnGetItems::animator)
        .Field("refillTrigger", &CollectionOnGetItems::refillTrigger)
        .Field("refillType", &CollectionOnGetItems::refillType);
}

void CollectionOnGetItems::OnCreate() {
    EntityCollections::OnCollectionUpdated.Add<&CollectionOnGetItems::NoteUpdate>(this);
}

void CollectionOnGetItems::OnDestroy() { Delay::RemoveQueue(this); }

// Keeps each item at most once, and drops it again if a backward update comes before the
// animation. Gaining A, A and B leaves A and B in the list, while gaining and then losing A leaves
// nothing to play.
void CollectionOnGetItems::NoteUpdate(const EntityCollections::ItemUpdate& update) {
    if (!update.forward) {
        std::erase(items, update.item);
    } else if (std::ranges::count(items, update.item) == 0) {
        items.push_back(update.item);
    }
    ExQueueConditions::CallInQueue(Bind<&CollectionOnGetItems::OnRefill>(this), QueueConditions::Windows, this);
}

void CollectionOnGetItems::OnRefill() {
    // Each update queues a call, but the first one that runs takes the whole list. The later ones
    // find it empty and stop here, so the trigger isn't set again for the same items.
    if (items.empty()) return;
    // The list is emptied before the effects start, so an update that arrives meanwhile goes into
    // a fresh list and can't disturb this loop.
    for (const Ref<ItemData>& item : std::exchange(items, {})) {
        DropAnimator::PlayParticleEffect(item->ID(), 1, nullptr, &GetObject(), refillType, false);
    }
    if (animator) animator->SetTrigger(refillTrigger);
}

// PlayerCollectionsNotify ---------------------------------------------------------------------------------------------

void PlayerCollectionsNotify::Describe(TypeBuilder<PlayerCollectionsNotify>& type) {
    type.Name("PlayerCollectionsNotify")
        .Base<Component>()
        .Property("CollectionIconMode", &PlayerCollectionsNotify::CollectionIconMode);
}

void PlayerCollectionsNotify::OnEnable() {
    // The first event can turn the icon on, and the second can turn it off once the last ready
    // collection has been handed in.
    whileEnabled.Add<&PlayerCollectionsNotify::Check>(EntityCollections::OnCollectionCanCompleted, this);
    whileEnabled.Add<&PlayerCollectionsNotify::Check>(EntityCollections::OnCollectionCompleted, this);
    whileEnabled.Add<&PlayerCollectionsNotify::Check>(Player::OnLoadFinished, this);
    // Events raised while the component was disabled have been missed, so the state is read once
    // here.
    Check();
}

void PlayerCollectionsNotify::Check() {
    // Without a current entity the icon shows NotCompleted.
    const Ref<EntityCollections> entity = EntityCollections::Current();
    const bool isReady = entity && entity->AnyCanComplete();
    CollectionIconMode.SetValue(isReady ? CollectionStatus::CanBeCompleted : CollectionStatus::NotCompleted);
}

}  // namespace Tolvar::SDK
