/*
 * Takes a plant from crop to crop until it can be cleared. A claimed drop leads back to StartGrow,
 * which spends a life on the next job or marks the plant as broken. Init must run before growth
 * starts, because it fetches the job queue and the fruit.
 */
#include "gathering/collectables/EntityPlant.h"

#include "engine/chance/Random.h"
#include "engine/log/Log.h"
#include "entities/production/ComponentJobQueue.h"

namespace Tolvar::SDK {

void RandomWeightedItems::Describe(TypeBuilder<RandomWeightedItems>& type) {
    type.Field("chance", &RandomWeightedItems::chance).Field("possibleRewards", &RandomWeightedItems::possibleRewards);
}

ItemList RandomWeightedItems::Get() const {
    // The draw lies in [0, 1), so a chance of 0 never succeeds and a chance of 1 always does.
    return Random::Shared().UnitBelowOne() < chance ? ItemLight::AsItems(possibleRewards.GetRandom()) : ItemList();
}

ItemList RandomWeightedItems::AddedTo(ItemList fixed) const {
    std::ranges::copy(Get(), std::back_inserter(fixed));
    return fixed;
}

void EntityPlant::Describe(TypeBuilder<EntityPlant>& type) {
    type.Name("Tolvar.SDK.Entities.EntityPlant")
        .Base<EntityFixedCollectable>()
        .Field("randomDroppedItems", &EntityPlant::randomDroppedItems);
}

void EntityPlant::Init() {
    EntityFixedCollectable::Init();
    jobs = GetData<ComponentJobQueueData>();
    jobs->OnDropClaimed.Add<&EntityPlant::StartGrow>(this);
    if (jobs->RecipeList.empty()) return Log::Error("Fruit for {} is not specified!", Name());
    fruit = jobs->RecipeList.front()->Item.data;
}

bool EntityPlant::GotDrop() const { return jobs->GotDrop(); }
bool EntityPlant::IsDead() const { return lives == 0 && !jobs->GotJob() && !jobs->GotDrop(); }

void EntityPlant::StartGrow() {
    if (!IsComplete()) return;
    if (jobs->GotDrop() || jobs->GotJob()) return StateReset();
    if (lives == 0) return StateChange(EntityState::BROKEN);
    // The life is spent when a crop starts. With 2 lives, the second crop ripens while lives is
    // already 0, so IsDead must also look at the queue.
    --lives;
    jobs->AddJob(fruit);
    StateChange(EntityState::PRODUCE);
}

void EntityPlant::SetLives(uint8_t liveCount) {
    lives = liveCount;
    if (lives == 0) {
        jobs->ClearJobs();
        jobs->ClearDrop();
    }
    StartGrow();
    // The argument is tested because StartGrow may have lowered lives: SetLives(1) ends at 0 but
    // still needs a new view.
    if (liveCount == 0 || !ViewObject()) return;
    ViewObjectDestroy();
    ViewObjectCreate();
}

CollectResult EntityPlant::Collect(bool forced, Ref<ItemData> tool) {
    return IsDead() ? EntityFixedCollectable::Collect(forced, tool) : CollectResult::UnknownError;
}

}  // namespace Tolvar::SDK
