/*
 * Picks one of three modes from the state of the tapped producer and then applies a drag to each
 * similar producer it crosses. SetTargets must run first, because the mode it stores decides the
 * panel's contents, what a drag does and which producer may come next. Served producers are
 * remembered as collected, which keeps a drag from serving one twice and tells OnRecipeDragEnd
 * whether anything happened. After a successful drag the panel pays for queued jobs, moves on to a
 * nearby producer or closes.
 */
#include "itemgui/production/UIProduceInterface.h"

#include <algorithm>

#include "entities/map/ComponentMapObject.h"
#include "entities/production/ComponentJobQueue.h"
#include "entities/production/EntityFarm.h"
#include "entities/registry/PlayerEntities.h"
#include "entities/repair/ComponentRepairable.h"
#include "itemgui/production/FeedUIResult.h"
#include "world/map/SelectionHighlight.h"

namespace Tolvar::SDK {

void UIProduceInterface::Describe(TypeBuilder<UIProduceInterface>& type) {
    type.Name("UIProduceInterface")
        .Base<UIFeedBase>()
        .Field("massSelectCategories", &UIProduceInterface::massSelectCategories);
}

bool UIProduceInterface::IsMassSelected(int32_t category) const {
    return std::ranges::any_of(massSelectCategories, [&](const auto& each) { return each.Hash() == category; });
}

void UIProduceInterface::SetTargets(const Ref<EntityBase>& entity) {
    // The cast is to a reference, so the entity must be a non-null EntityProducer; another type
    // would throw.
    const auto& opened = dynamic_cast<const EntityProducer&>(*entity);
    // Working is tested before ready, so a producer that has finished products but is still busy
    // shows its timer.
    produceMode = opened.IsWorking() ? ProduceMode::Timer
                  : opened.IsReady() ? ProduceMode::Collect
                                     : ProduceMode::BeginJob;
    const int32_t category = opened.EntityData().Category();
    targets = {entity};
    if (produceMode == ProduceMode::Timer && !IsMassSelected(category)) return;

    const Ref<Sprite> collector = opened.Jobs()->Settings().CollectorImage();
    // The opened producer is left out because it already stands first in `targets`. Matching
    // collector images lets one basket serve the whole group. Outside Timer mode the producers'
    // states are not compared here; TryCollect and TryBegin sort that out during the drag.
    const auto isOfKind = [&](const EntityProducer& other) {
        return &other != &opened && other.IsComplete() && other.EntityData().Category() == category && other.Jobs() &&
               other.Jobs()->Settings().CollectorImage() == collector &&
               (produceMode != ProduceMode::Timer || other.IsWorking());
    };
    std::vector<Ref<EntityProducer>> others = opened.Controller()->FindAll<EntityProducer>(isOfKind);
    // The progress window may keep just the first few queues, so the nearest ones must come first.
    if (produceMode == ProduceMode::Timer) GameCamera::SortByDistance(others, opened.ViewObjectWorldPosition());
    targets.insert(targets.end(), others.begin(), others.end());
}

void UIProduceInterface::SetUIInfo(FeedUIResult& info) {
    switch (produceMode) {
        case ProduceMode::Timer:
            info.ProgressbarTargets = targetJobs;
            // Makes the progress window display the first working queue in the list, normally the
            // tapped producer's, instead of the one that ends soonest.
            info.AutoMainTarget = false;
            break;
        case ProduceMode::Collect:
            info.HarvestSprite = TargetJob()->Settings().CollectorImage();
            break;
        case ProduceMode::BeginJob:
            info.Receipes = TargetJob()->RecipeList;
            break;
    }
}

bool UIProduceInterface::DragHandle(SceneObject& object, int recipeId) {
    const Ref<EntityView> view = object.FindAbove<EntityView>();
    const Ref<EntityProducer> producer = view ? dynamic_cast<EntityProducer*>(view->Entity().Get()) : nullptr;
    // The pointer can rest on a producer for many frames, so those already served are turned away
    // here.
    if (!producer || std::ranges::find(targets, producer) == targets.end() || IsInCollectedItem(*producer))
        return false;
    // A drag across fields must start at the field that was tapped.
    if (!IsCollected() && producer != Target() && dynamic_cast<EntityFarm*>(Target().Get()) != nullptr) return false;
    // In Timer mode both branches fail and the drag has no effect.
    const bool isServed = produceMode == ProduceMode::Collect
                              ? producer->TryCollect()
                              : produceMode == ProduceMode::BeginJob && TryBegin(*producer, recipeId);
    if (!isServed) return false;
    HidePanelAndItems();
    AddInCollectedItem(*producer);
    return true;
}

// Also returns true if ingredients are lacking and the producer was merely queued. It then counts
// as collected and cannot be queued again by the same drag.
bool UIProduceInterface::TryBegin(EntityProducer& producer, int recipeId) {
    if (!producer.IsIdle() || (producer.RepairableData() && producer.RepairableData()->IsBroken())) return false;
    const Ref<ItemCraftData> recipe = producer.Jobs()->GetRecipe(recipeId);
    if (!recipe) return false;
    if (producer.CanStart(recipe)) return producer.StartJob(recipe);
    StartQueueAdd(producer, recipe->Item.data->Icon());
    return true;
}

void UIProduceInterface::OnRecipeDragEnd(int recipeId, bool isCanceled) {
    ShowPanelAndItems();
    // A drag that served nothing leaves the panel open for another try.
    if (isCanceled || !IsCollected()) return;
    // Queued jobs take priority over moving on, and the panel closes once they have been handed
    // over.
    if (GotStartQueue()) {
        StartQueueJobStart(recipeId);
    } else if (IsOpened() && ShowNext()) {
        return;
    }
    Close();
}

// Whether `entity` is a suitable next producer to show. It must be nearby.
bool UIProduceInterface::IsNext(const EntityBase& entity) const {
    constexpr float Nearby = 10;
    const Ref<ComponentJobQueueData> jobs = entity.GetData<ComponentJobQueueData>();
    // Compares squares to avoid a root: offsets of 6 and 8 give 100, which is still within range.
    if (!jobs || (entity.ViewObjectWorldPosition() - GameCamera::PointCamera()).SquaredLength() > Nearby * Nearby) {
        return false;
    }
    // Collecting continues at a producer with products; starting jobs continues at one with
    // neither products nor a job.
    return produceMode == ProduceMode::Collect ? jobs->GotDrop() : !jobs->GotDrop() && !jobs->GotJob();
}

// Changes nothing and returns false if no target qualifies or the chosen one has no object on the
// map; the caller then closes the panel.
bool UIProduceInterface::ShowNext() {
    const Ref<EntityBase> next =
        GameCamera::FindNearest(targets, [&](const EntityBase& entity) { return IsNext(entity); });
    const Ref<ComponentMapObjectData> map = next ? next->GetData<ComponentMapObjectData>() : nullptr;
    const Ref<MapObject> object = map ? map->GetMapObject() : nullptr;
    if (!object) return false;
    SwitchFirstTarget(next);
    SelectionHighlight::Mark(Ref(&object->GetObject()));
    GameCamera::Instance()->Show(object->GetObject());
    ShowPanelAndItems();
    return true;
}

}  // namespace Tolvar::SDK
