#pragma once

#include "core/extensions/WeightedList.h"
#include "gathering/collectables/EntityCollectable.h"

namespace Tolvar::SDK {

class ComponentJobQueueData;

/// A random extra drop: with the probability `chance`, one of several lists of items.
struct RandomWeightedItems {
    static void Describe(TypeBuilder<RandomWeightedItems>& type);

    float chance = 0;
    WeightedList<std::vector<ItemLight>> possibleRewards;

    /// Draws once. The result is empty if the chance fails.
    ItemList Get() const;
    /// Returns `fixed`, followed by one draw.
    ItemList AddedTo(ItemList fixed) const;
};

/// A tree or bush that bears one crop for each of its lives. Then it dies and can be cleared like garbage. The first
/// recipe of its job queue defines the fruit.
class EntityPlant : public EntityFixedCollectable {
public:
    static void Describe(TypeBuilder<EntityPlant>& type);

    const Ref<ComponentJobQueueData>& Jobs() const { return jobs; }
    const Ref<ItemData>& Fruit() const { return fruit; }
    /// Whether ripe fruit is waiting.
    bool GotDrop() const;
    /// Whether the last crop has been harvested.
    bool IsDead() const;

    /// Returns what the dead plant pays when it is cleared.
    ItemList Drop() const override { return randomDroppedItems.AddedTo(EntityFixedCollectable::Drop()); }
    /// Kills the plant, or lets it grow that many more crops.
    void SetLives(uint8_t liveCount) override;
    bool IsCollectable() const override { return IsDead(); }
    bool CanCollect() const override { return IsDead() && EntityFixedCollectable::CanCollect(); }
    CollectResult Collect(bool forced = false, Ref<ItemData> tool = {}) override;

    void Start() override { StartGrow(); }
    void OnBuild() override { StartGrow(); }

protected:
    void Init() override;

private:
    /// Begins the next crop, unless one is under way. A plant that the player is still placing doesn't grow.
    void StartGrow();

    RandomWeightedItems randomDroppedItems;

    Ref<ComponentJobQueueData> jobs;
    Ref<ItemData> fruit;
};

}  // namespace Tolvar::SDK
