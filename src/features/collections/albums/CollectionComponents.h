#pragma once

#include <utility>
#include <vector>

#include "engine/events/Subscriptions.h"
#include "entities/components/CustomComponent.h"
#include "items/inventory/DisplayType.h"
#include "items/stacks/ItemLight.h"

namespace Tolvar::SDK {

class ComponentRepairableData;

/// The base of the components that pay rewards for the player's item changes. They count only while their owner has a
/// repairable component that is repaired, and only from the first load after the owner was created.
class CCItemCounter : public CustomComponent {
public:
    static void Describe(TypeBuilder<CCItemCounter>& type);

    /// Returns whether the goal is met.
    virtual bool SpendEnough() const = 0;
    /// Resets the count.
    virtual void Flush() = 0;
    /// Pays the rewards and resets the count if the goal is met. The rewards can't cause another payment.
    bool TryOpen();

    void Init(EntityBase& entity) override;
    void DeInit() override;

protected:
    /// Counts a change by a signed amount. Returns false if the component ignores it.
    virtual bool IncrementCounter(const ItemData& item, double change) = 0;
    virtual DisplayType RewardDisplay() const { return addMethod; }

private:
    void Check(int id, double change);

    std::vector<ItemLight> rewards;
    DisplayType addMethod = DisplayType::Hidden;

    Ref<ComponentRepairableData> ccrepairable;
    bool isPaying = false;
    Subscriptions subscriptions;
};

/// Pays its rewards each time the player has received `targetCount` items with certain tags. Any excess is lost.
class CCGiveItemsForCollecting final : public CCItemCounter {
public:
    static void Describe(TypeBuilder<CCGiveItemsForCollecting>& type);

    bool SpendEnough() const override { return counter >= targetCount; }
    void Flush() override { counter = 0; }

    Shared<JsonObject> Serialize() const override;
    void Deserialize(const Shared<JsonObject>& saved) override;

private:
    bool IncrementCounter(const ItemData& item, double change) override;

    int TagMask = -1;  // Bit i stands for tag i of the item database.
    int targetCount = 0;

    double counter = 0;
};

/// Pays its rewards each time the player has spent the largest requested amount of every requested item.
class CCGiveItemsForSpending final : public CCItemCounter {
public:
    static void Describe(TypeBuilder<CCGiveItemsForSpending>& type);

    bool SpendEnough() const override;
    void Flush() override;

    void Init(EntityBase& entity) override;
    Shared<JsonObject> Serialize() const override;
    void Deserialize(const Shared<JsonObject>& saved) override;

private:
    struct Counter {
        int id = 0;
        double spent = 0;

        Shared<JsonObject> Serialize() const;
        void Deserialize(const Shared<JsonObject>& saved);
    };

    bool IncrementCounter(const ItemData& item, double change) override;
    DisplayType RewardDisplay() const override { return DisplayType::Normal; }
    Counter& FindOrAddCounter(int id);

    std::vector<ItemLight> requests;

    std::vector<Counter> counters;
};

/// Turns each complete set of certain items in the inventory into a lootbox.
class CCPayItemForLootbox final : public CustomComponent {
public:
    static void Describe(TypeBuilder<CCPayItemForLootbox>& type);

    struct LootboxRequest {
        static void Describe(TypeBuilder<LootboxRequest>& type);

        std::vector<ItemLight> Items;
        int Lootbox = -1;
        bool ForcedOpen = false;  // The box doesn't wait until other windows have closed.
    };

    void Init(EntityBase& entity) override;
    void DeInit() override;
    /// The settings always come from the entity's record.
    void Deserialize(const Shared<JsonObject>&) override {}

    const std::vector<LootboxRequest>& Settings() const { return settings; }

private:
    void Check(int id);
    void Convert(const LootboxRequest& request);

    std::vector<LootboxRequest> settings;
    DisplayType removeMethod = DisplayType::Hidden;

    bool isConverting = false;
    Subscriptions subscriptions;
};

}  // namespace Tolvar::SDK
