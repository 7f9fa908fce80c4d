#pragma once

#include "core/runtime/UnlockCondition.h"
#include "entities/base/IInteractionTagProvider.h"
#include "gathering/collectables/DiggerDiscountCalculator.h"
#include "gathering/collectables/EntityPlant.h"

// The collectables that the player's explorer clears.

namespace Tolvar::SDK {

/// An object whose tool price can be paid partly in advance.
class IDepositable {
public:
    virtual ~IDepositable() = default;

    /// Returns how much of the undiscounted price has been paid.
    virtual double DepositedCount() const = 0;
    /// Takes `value` tools from the inventory and credits them. Does nothing if the player has fewer.
    virtual void Deposit(double value) = 0;
};

/// An object whose tool price player effects can reduce.
class IDiscountable {
public:
    virtual ~IDiscountable() = default;

    /// Returns the fraction that is taken off the price.
    virtual float Discount() const = 0;
    /// Returns whether a discount badge should be shown.
    virtual bool IsDiscount() const = 0;
};

/// Garbage that is removed level by level, each with its own price, drop and category. After the last level it stays
/// on the map until `SelfDestroy` is called.
class EntityDiggerGarbage : public EntityCollectable,
                            public IDepositable,
                            public IDiscountable,
                            public IInteractionTagProvider {
public:
    static void Describe(TypeBuilder<EntityDiggerGarbage>& type);

    struct GarbageLevel {
        static void Describe(TypeBuilder<GarbageLevel>& type);

        ItemLight Price;
        std::vector<ItemLight> Drop;
        RandomWeightedItems RandomDrop;
        DiggerCategory Category = DiggerCategory::None;
        // The DiggerDiscountCalculator overwrites these two.
        float Discount = 0;
        bool IsDiscount = false;
    };

    /// Raised when a digger garbage is destroyed, except when the whole map is cleared.
    static StaticEvent<EntityDiggerGarbage&> OnRemoved;

    /// Returns the condition for working on this garbage, or null. While it isn't met, a tap shows the reason.
    const Shared<SDK::UnlockCondition>& UnlockCondition() const { return unlockCondition; }
    /// Returns the number of levels that have been removed.
    int CurrentLevel() const { return LivesMax() - Lives(); }
    /// Returns the last level once all are removed, and an empty level if the record has none.
    const GarbageLevel& CurrentGarbageLevel() const;
    DiggerCategory Category() const { return CurrentGarbageLevel().Category; }

    Shared<Item> Price() const override;
    double ItemCount() const override;
    bool UseItem() const override { return ItemRequired() && ItemCount() > 0; }
    ItemList Drop() const override;
    uint8_t LivesMax() const override { return static_cast<uint8_t>(std::min<size_t>(levels.size(), UINT8_MAX)); }

    bool IsCollectable() const override { return !unlockCondition || unlockCondition->IsUnlocked(); }
    /// Any amount of the tool is enough here, but `Collect` needs the whole price.
    bool CanCollect() const override;
    CollectResult Collect(bool forced = false, Ref<ItemData> tool = {}) override;
    void SelfDestroy() { DestroySelf(); }

    double DepositedCount() const override { return depositedCount; }
    void Deposit(double value) override;
    float Discount() const override { return CurrentGarbageLevel().Discount; }
    bool IsDiscount() const override { return CurrentGarbageLevel().IsDiscount; }
    std::string InteractionTag() const override { return DiggerCategoryName(Category()); }

    void Destroy(EntityDestruction destruction = {}) override;
    Shared<JsonObject> Serialize() override;
    void Deserialize(const Shared<JsonObject>& saved) override;

protected:
    void Init() override;
    // For the level's own tool, these two ignore `count` and use that of the price.
    bool CanRemoveItem(int itemId, double count) const override;
    void RemoveItem(int itemId, double count, const Ref<SceneObject>& object) override;
    void CollectLivesChange() override;
    bool HasSuccessor() const override { return static_cast<bool>(spawnAfterDestroy); }

private:
    bool ShowLock() { return unlockCondition && !unlockCondition->IsUnlocked(true); }
    void UpdateDiscount(DiggerCategory category);

    // Read from the data file.
    Shared<SDK::UnlockCondition> unlockCondition;
    Ref<SDK::EntityData> spawnAfterDestroy;
    std::vector<GarbageLevel> levels;

    double depositedCount = 0;
};

/// A plant whose harvests cost a tool. `Collect` harvests it while it lives, and clears it once it is dead.
class EntityDiggerPlant : public EntityPlant,
                          public IDepositable,
                          public IDiscountable,
                          public IInteractionTagProvider {
public:
    static void Describe(TypeBuilder<EntityDiggerPlant>& type);

    DiggerCategory Category() const { return category; }
    /// These return the price of one harvest, and of clearing the dead plant, or null if no tool is needed.
    Shared<Item> UsePrice() const;
    Shared<Item> DestroyPrice() const;
    /// Returns whichever of the two applies now.
    Shared<Item> Price() const override { return IsDead() ? DestroyPrice() : UsePrice(); }
    double ItemCount() const override;
    bool UseItem() const override { return EntityPlant::UseItem() && ItemCount() > 0; }

    /// True only for a dead plant. Any amount of the tool is enough here, but `Collect` needs the whole price.
    bool CanCollect() const override;
    CollectResult Collect(bool forced = false, Ref<ItemData> tool = {}) override;

    double DepositedCount() const override { return depositedCount; }
    void Deposit(double value) override;
    float Discount() const override { return IsDead() ? 0 : discount.discount; }
    bool IsDiscount() const override { return !IsDead() && discount.isDiscount; }
    std::string InteractionTag() const override { return DiggerCategoryName(category); }

    Shared<JsonObject> Serialize() override;
    void Deserialize(const Shared<JsonObject>& saved) override;

protected:
    void Init() override;
    void Deinit() override;

private:
    void UpdateDiscount(DiggerCategory changed);

    // Read from the data file.
    Ref<ItemData> destroyItemRequired;
    double destroyItemCount = 1;
    DiggerCategory category = DiggerCategory::None;

    DiggerDiscountCalculator::CategoryDiscount discount;
    double depositedCount = 0;
};

}  // namespace Tolvar::SDK
