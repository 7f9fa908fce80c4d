/*
 * These reactors change live game state when a profile comes from an older version. Those built on
 * VCOwnProfileReactor do their work in Apply, and the others in OnVersionChanged, where they
 * decide for themselves which player they accept. Repairs of buildings, storages, items and areas
 * go through the entity registry, the inventory or the area manager. The update present is granted
 * at once, while its visible effects are held back for a dialog.
 */
#include "game/migrations/TownReactors.h"

#include <algorithm>

#include "core/localisation/Language.h"
#include "engine/log/Log.h"
#include "entities/building/CCBuildingData.h"
#include "entities/components/CustomComponentsController.h"
#include "entities/registry/PlayerEntities.h"
#include "gathering/collectables/EntityCollectable.h"
#include "gui/windows/GUIManager.h"
#include "hud/dialogs/UIDialog.h"
#include "items/inventory/PlayerItems.h"
#include "land/areas/Area.h"
#include "land/areas/AreaManager.h"

namespace Tolvar::SDK {

void VCCompleteStateFix::Apply(const VCPackBase&) {
    // An unfinished entity with building data is left alone, since it may still be under
    // construction.
    const auto isStuck = [](const EntityBase& entity) {
        return !entity.IsComplete() && !CustomComponentsController::GetCustomComponent<CCBuildingData>(entity);
    };
    for (const Ref<EntityBase>& entity : PlayerEntities::Current()->FindAll(isStuck)) {
        entity->SetComplete(true);
        entity->OnBuild();
    }
}

void VCStorageFixBylevelUp::Apply(const VCPackBase& pack) {
    for (const Shared<Storage>& storage : PlayerItems::Current()->Storages()) {
        // A storage that is exactly full counts as overfilled too. If capacity equals size and the
        // sizes are 50, 100 and 150, a content of 100 raises the level twice, to 150.
        const auto isOverfilled = [&] { return storage->CurrentAmount() >= storage->MaxCapacity(); };
        if (!isOverfilled()) continue;
        Log::Error("Storage FIX for {}v for {}", pack.UpdateTo.ToString(), storage->StorageName());
        while (isOverfilled() && storage->NextSize() > storage->Size()) {
            const double before = storage->Size();
            storage->SetStorageLevel(storage->StorageLevel() + 1);
            // The loop condition only looks at the announced next size. This check compares the
            // real one, so a level that brings no growth can't keep the loop running forever.
            if (storage->Size() <= before) break;
        }
    }
}

void VCRewardForUpdate::Describe(TypeBuilder<VCRewardForUpdate>& type) {
    type.Base<VCOwnProfileReactor>()
        .Field("tagTitle", &VCRewardForUpdate::tagTitle)
        .Field("tagText", &VCRewardForUpdate::tagText)
        .Field("rewards", &VCRewardForUpdate::rewards);
}

// The migration won't run again, so the player gets the present even if the game ends before the dialog is closed. Only
// the effects wait for that.
void VCRewardForUpdate::Apply(const VCPackBase&) {
    // Effects of the items added between Begin and End are held. End returns the handle that the
    // show action later needs to play them.
    PlayerItems::EffectDelayBegin();
    Run();
    const Action<> show(this, [held = PlayerItems::EffectDelayEnd()] { PlayerItems::EffectDelayExecute(held, -1); });
    const Action<> showDialog(this, [this, show] { ShowDialog(show); });
    Delay::Call(Action<>(this, [showDialog] { Delay::CallInQueueLate(showDialog); }));
}

void VCRewardForUpdate::ShowDialog(const Action<>& showItems) {
    GUIController::ShowDialog(Language::Get(tagTitle),
                              {GUIController::AddItemsList(Language::Get(tagText), ItemLight::AsItems(rewards)),
                               GUIController::AddButtonConfirm(showItems, true)});
    // The dialog also gets the action for the case that it is replaced, so the held effects don't
    // depend on the confirm button alone.
    if (const Ref<UIDialog> dialog = GUIManager::GetWindow<UIDialog>()) dialog->CallOnReplace(showItems);
}

void VCRewardForUpdate::Run() const {
    PlayerItems::Current()->AddItems(ItemLight::AsItems(rewards), nullptr, ProcessMethod::NoCheck,
                                     DisplayType::Fountain);
}

void VCGarbage::OnVersionChanged(Player& player) {
    // Collectables outside every area, or in a locked one, stay. The entities are those of the
    // given player, whether or not that player is the current one.
    const auto isOnOpenLand = [](const EntityCollectable& entity) {
        const Ref<Area> area = AreaManager::FindArea(entity.ViewObjectWorldPosition());
        return area && area->Unlocked();
    };
    for (const auto& entity : PlayerEntities::Get(&player)->FindAll<EntityCollectable>(isOnOpenLand)) {
        if (entity) entity->Destroy();
    }
}

void VCMineUpdate::Describe(TypeBuilder<VCMineUpdate>& type) {
    type.Base<VCReactor>()
        .Field("sourceItems", &VCMineUpdate::sourceItems)
        .Field("targetItems", &VCMineUpdate::targetItems);
}

void VCMineUpdate::OnVersionChanged(Player& player) {
    if (!player.IsCurrent()) return;
    PlayerItems& inventory = *PlayerItems::Current();
    // Lists of unequal length are paired up to the shorter one, and a pair with an empty side is
    // skipped.
    for (size_t i = 0; i < std::min(sourceItems.size(), targetItems.size()); ++i) {
        if (!sourceItems[i] || !targetItems[i]) continue;
        const double count = inventory.ItemCount(sourceItems[i]->ID());
        // The target is added only after the removal has succeeded, so a failed removal can't
        // duplicate the stock. Pairs work on the live inventory in order: with A to B and then B
        // to C, 5 A and 2 B end as 7 more C.
        if (count > 0 && inventory.RemoveItem(sourceItems[i]->ID(), count, &GetObject(), DisplayType::Hidden)) {
            inventory.AddItem(targetItems[i]->ID(), count, &GetObject(), ProcessMethod::NoCheck, DisplayType::Hidden);
        }
    }
}

void VCValidateAreas::OnVersionChanged(Player& player) {
    if (!AreaManager::Instance()) return;
    const PlayerEntities& registry = *PlayerEntities::Get(&player);
    std::vector<Ref<Area>> used;
    for (const Shared<EntityBase>& entity : registry.GetEntities()) {
        // Wild animals and workers are temporary: the player hasn't placed them.
        if (entity->IsDefault() || entity->IsTemporary() || entity->Parent()) continue;
        // The list may collect empty references and the same area several times. The unlocking
        // loop skips both, as an area is no longer locked at its second turn.
        used.push_back(AreaManager::FindArea(entity->Position()));
    }
    const auto isGone = [&](uint16_t id) { return !registry.GetEntityByID(EntityID(id)); };
    for (const Ref<Area>& area : AreaManager::Instance()->Areas()) {
        // One owned id without an entity in the registry is enough to count the area as used.
        if (std::ranges::any_of(area->OwnedEntities, isGone)) used.push_back(area);
    }
    // The calls of Begin and End must stay paired, so nothing between them may return early.
    Area::UnlockingBegin();
    for (const Ref<Area>& area : used) {
        if (area && !area->Unlocked()) Guard(this, [&] { area->SetUnlocked(true); });
    }
    Area::UnlockingEnd();
}

}  // namespace Tolvar::SDK
