/*
 * Serves plants in whichever state they are in: it harvests ripe fruit, shows the progress of
 * growing plants, and clears or revives dead ones. SetUIInfo picks the mode from the tapped plant,
 * and DragHandle follows it by sending each plant under the finger to Treat or Harvest. Tools that
 * are missing during the sweep are queued and paid for in OnRecipeDragEnd, which then refreshes
 * the panel for the plant's new state.
 */
#include "gathering/collectables/UIPlantsInterface.h"

#include "core/runtime/Delay.h"
#include "entities/production/ComponentJobQueue.h"
#include "entities/production/TableItem.h"
#include "entities/registry/PlayerEntities.h"
#include "gathering/collectables/EntityPlant.h"
#include "gui/windows/GUIController.h"

namespace Tolvar::SDK {

void UIPlantsInterface::Describe(TypeBuilder<UIPlantsInterface>& type) {
    type.Name("UIPlantsInterface")
        .Base<UIToolPanel>()
        .Field("PossibleTargets", &UIPlantsInterface::possibleTargets)
        .Field("fertilizeBonus", &UIPlantsInterface::fertilizeBonus);
}

void UIPlantsInterface::OnOpen() {
    ForgetHarvested();
    UIToolPanel::OnOpen();
}

Ref<EntityPlant> UIPlantsInterface::Opened() const { return dynamic_cast<EntityPlant*>(Target().Get()); }

bool UIPlantsInterface::IsFertilizer(int itemId) const { return fertilizeBonus && fertilizeBonus->ID() == itemId; }

void UIPlantsInterface::SetTargets(const Ref<EntityBase>& entity) {
    if (dynamic_cast<EntityPlant*>(entity.Get()) == nullptr) return;
    const PlayerEntities& registry = *entity->Controller();
    std::vector<Ref<EntityBase>> others;
    // Without configured categories, the sweep reaches plants that share the tapped one's data.
    if (possibleTargets.empty()) others = registry.GetEntities(entity->EntityData());
    for (const StringHashed& category : possibleTargets) {
        std::ranges::copy(registry.GetEntities(category.Hash()), std::back_inserter(others));
    }
    SetTargetsFrom(entity, std::move(others));
}

void UIPlantsInterface::SetUIInfo(FeedUIResult& info) {
    const EntityPlant& plant = *Opened();
    // Harvest compares this mask with the fruit it finds. A plant without a fruit gives 0, which
    // matches nothing.
    itemGroup = plant.Fruit() ? plant.Fruit()->TagMask : 0;
    offersTools = plant.IsDead();
    info.HideHighLevelItems = false;
    ItemList missing;
    if (offersTools) {
        OfferTool(info, plant, missing);
        OfferBonus(info, fertilizeBonus, missing);
        OfferBonus(info, ToolBonus(), missing);
    } else if (plant.GotDrop()) {
        info.HarvestSprite = plant.Jobs()->Settings().CollectorImage();
    } else {
        info.ProgressbarTargets = {plant.Jobs()};
    }
    OnPriceUpdate.Raise(*this, missing);
}

FeedUIResult::CustomSettings UIPlantsInterface::GetCustomData(FeedUIResult::CustomSettings custom, int recipeId) const {
    if (IsFertilizer(recipeId)) AddRefillTimer(custom, fertilizeBonus);
    return UIToolPanel::GetCustomData(custom, recipeId);
}

// Sweeping ------------------------------------------------------------------------------------------------------------

bool UIPlantsInterface::DragHandle(SceneObject& object, int recipeId) {
    const Ref<EntityPlant> plant = dynamic_cast<EntityPlant*>(TargetAt(object).Get());
    // Moving to another plant, or to something that isn't a plant, counts as leaving the last one
    // and starts its waiting time.
    if (lastCollect && plant != lastCollect) DragHandleEmpty();
    if (!plant) return false;
    return offersTools ? Treat(*plant, recipeId) : Harvest(*plant, object);
}

// The basket takes from a plant again only after it has been away for a moment.
void UIPlantsInterface::DragHandleEmpty() {
    constexpr double SecondsAway = 0.5;
    const Ref<EntityPlant> left = std::exchange(lastCollect, {});
    // The plant is captured by value because lastCollect has already been emptied and may name
    // another plant when the delay ends.
    if (left) Delay::CallIn(Action<>(this, [this, left] { std::erase(lastCollectList, left); }), SecondsAway);
}

void UIPlantsInterface::ForgetHarvested() {
    lastCollect = nullptr;
    lastCollectList.clear();
}

bool UIPlantsInterface::Harvest(EntityPlant& plant, const SceneObject& object) {
    if (std::ranges::count(lastCollectList, &plant, &Ref<EntityPlant>::Get) > 0) return false;
    const Ref<ITableItem> place = object.Find<ITableItem>();
    const bool isFromTable = place && place->Drop();
    // An item on the table takes precedence over the drop in the job queue.
    if (!isFromTable && !plant.GotDrop()) return false;
    const Ref<ItemData> fruit = isFromTable ? place->Drop()->AsItem() : plant.Jobs()->GetDrop().front()->AsItem();
    // One shared tag is enough: with a group of 6 (binary 110), a fruit with mask 4 (100) is taken
    // and one with mask 1 (001) is left.
    if (!fruit || (fruit->TagMask & itemGroup) == 0) return false;

    lastCollect = &plant;
    // Listed before the claim, so the plant isn't harvested again in the next frame while the
    // finger rests on it.
    lastCollectList.push_back(lastCollect);
    AddInCollectedItem(plant);
    return isFromTable ? place->TryClaim() : plant.Jobs()->ClaimDrop(!plant.CollectAllAtOnce());
}

bool UIPlantsInterface::Treat(EntityPlant& plant, int toolId) {
    // As with garbage, the tapped plant must be treated before its neighbours.
    if (!IsCollected() && Target().Get() != &plant) return false;
    const bool isSuitable = toolId == plant.ItemRequiredID() || IsFertilizer(toolId) || IsToolBonus(toolId);
    if (!plant.IsCollectable() || !isSuitable || IsInCollectedItem(plant)) return false;
    AddInCollectedItem(plant);

    if (!IsFertilizer(toolId)) {
        if (plant.Collect(false, Item::Get(toolId)) == CollectResult::RequiredItemError) QueueForTool(plant, toolId);
    } else if (PlayerItems::Current()->RemoveItem(toolId, 1, plant.ViewGameObject().Get())) {
        Revive(plant);
    } else {
        QueueForTool(plant, toolId);
    }
    return true;
}

bool UIPlantsInterface::Revive(EntityCollectable& plant) {
    // The plant is checked again because a queued revival runs later, at the end of the drag.
    if (!plant.IsCollectable() || plant.IsTemporary()) return false;
    // Growth starts at once and spends a life: with a maximum of 3, the plant is left with 2 and a
    // running job.
    plant.SetLives(plant.LivesMax());
    return true;
}

void UIPlantsInterface::OnRecipeDragEnd(int recipeId, bool isCanceled) {
    // The callback has to match the dragged item, since fertilizer revives the queued plants and
    // other tools clear them.
    PayStartQueue(recipeId, IsFertilizer(recipeId) ? &Revive : &CollectPaid);
    UIToolPanel::OnRecipeDragEnd(recipeId, isCanceled);
    // The base class may have closed the panel, and then there is nothing left to refresh.
    if (!IsOpened()) return;
    ShowPanelAndItems();
    ForgetHarvested();
    // A plant that was cleared in this drag may be gone, so the panel closes instead of reading
    // its state.
    if (!Opened() || Opened()->IsTemporary()) return Close();
    UpdateUI();  // This hands over to the progress panel if the plant is growing.
}

}  // namespace Tolvar::SDK
