/*
 * Feeds a yard's animals and collects from them while the player drags a card across the map.
 * SetTargets gathers the animals, SetUIInfo derives the cards from their states, and DragHandle
 * passes each animal under the pointer to OnRecieptEnter, which feeds it or hands it to
 * OnBasketEnter. Feed that can't be paid for at once waits in the base's start queue until
 * OnRecipeDragEnd.
 */
#include "itemgui/production/UIFeedAnimalInterface.h"

#include "engine/log/Log.h"
#include "entities/production/ComponentJobQueue.h"
#include "gui/windows/GUIController.h"
#include "items/inventory/PlayerItems.h"
#include "units/animals/EntityAnimal.h"
#include "units/animals/EntityYard.h"

namespace Tolvar::SDK {

void UIFeedAnimalInterface::Describe(TypeBuilder<UIFeedAnimalInterface>& type) {
    type.Name("UIFeedAnimalInterface").Base<UIFeedBase>();
}

void UIFeedAnimalInterface::SetTargets(const Ref<EntityBase>& entity) {
    // Tapping an animal leads to its home, so the whole yard becomes the target either way. An
    // entity that has no yard is handled as a single target.
    const auto* yard = dynamic_cast<const EntityYard*>((entity->Home() ? entity->Home() : entity).Get());
    if (yard == nullptr) return UIFeedBase::SetTargets(entity);
    targets.assign(yard->Units().begin(), yard->Units().end());
    if (targets.empty()) GUIController::ShowShop(yard->UnitType());
}

void UIFeedAnimalInterface::SetUIInfo(FeedUIResult& info) {
    bool isAnyReady = false, isAnyHungry = false, isAnyBusy = false;
    for (const Ref<ComponentJobQueueData>& jobs : targetJobs) {
        // An animal counts once, and finished products come before a running job. With one animal
        // ready, one busy and one hungry, the basket and the recipes are active and progress is
        // shown; if all are busy, both are inactive and AutoClose is set.
        if (jobs) (jobs->GotDrop() ? isAnyReady : jobs->GotJob() ? isAnyBusy : isAnyHungry) = true;
    }
    info.ShowRecipeComponent = true;
    info.HarvestSprite = TargetJob()->Settings().CollectorImage();
    info.HarvestActive = isAnyReady;
    info.Receipes = TargetJob()->RecipeList;
    info.RecipesActive = isAnyHungry;
    info.AutoClose = !isAnyHungry && !isAnyReady;
    if (isAnyBusy) info.ProgressbarTargets = targetJobs;
}

bool UIFeedAnimalInterface::DragHandle(SceneObject& object, int recipeId) {
    const Ref<EntityView> view = object.FindAbove<EntityView>();
    const Ref<EntityBase> animal = view ? view->Entity() : nullptr;
    if (!animal || !Target() || animal->EntityData().Category() != Target()->EntityData().Category()) return false;
    // The panel is hidden only once an animal has been served, so a drag that has achieved nothing
    // leaves it visible.
    if (OnRecieptEnter(recipeId, *animal) && IsOpened()) HidePanelAndItems();
    return true;
}

bool UIFeedAnimalInterface::OnRecieptEnter(int recipeId, EntityBase& animal) {
    if (IsInCollectedItem(animal)) return false;
    // A negative id stands for the basket, not for a recipe.
    if (recipeId < 0) return OnBasketEnter(animal);
    const Ref<ComponentJobQueueData> jobs = animal.GetData<ComponentJobQueueData>();
    if (&animal.EntityData() != &Target()->EntityData() || jobs->IsFull() || jobs->GotDrop()) return false;

    AddInCollectedItem(animal);
    const Ref<ItemCraftData> recipe = jobs->GetRecipe(recipeId);
    if (!recipe) {
        Log::Error("Can't find recipe for item with it {}", recipeId);
        return false;
    }
    // Feed is paid for animal by animal. With 5 units and a price of 2, two animals start at once
    // and the third joins the start queue, to be paid for when the drag ends.
    if (PlayerItems::Current()->RemoveItems(recipe->Price(), animal.ViewGameObject().Get())) {
        AddJob(*recipe, animal);
    } else {
        StartQueueAdd(animal, recipe->Components.front().data->Icon());
    }
    return true;
}

// If the products don't fit, the claim itself offers a storage upgrade.
bool UIFeedAnimalInterface::OnBasketEnter(EntityBase& animal) {
    if (!animal.GetData<ComponentJobQueueData>()->ClaimDropAll()) return false;
    AddInCollectedItem(animal);
    return true;
}

void UIFeedAnimalInterface::OnRecipeDragEnd(int recipeId, bool isCanceled) {
    ClearCollectedItem();
    ShowPanelAndItems();
    // The jobs must start before the queue is cleared, because StartQueueJobStart reads the
    // animals from it.
    StartQueueJobStart(recipeId);
    StartQueueClear();
    if (IsOpened() && !isCanceled) Init(Target());
}

void UIFeedAnimalInterface::OnProduceBegin(const JobStart&) {
    if (IsOpened() && !IsDragging()) Init(Target());
}

void UIFeedAnimalInterface::OnProduceEnd(ComponentJobQueueData&, EntityJob&) {
    if (!IsDragging()) Close();
}

}  // namespace Tolvar::SDK
