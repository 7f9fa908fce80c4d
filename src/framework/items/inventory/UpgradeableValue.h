#pragma once

#include "core/data/Expression.h"
#include "engine/events/Event.h"
#include "items/stacks/ItemLight.h"

namespace Tolvar::SDK {

/// A value that the player can raise by buying levels, such as a storage's capacity.
class UpgradeableValue : public Counted, public ISerializable<> {
public:
    static void Describe(TypeBuilder<UpgradeableValue>& type);

    /// The upgrade price from a given level on. Entries are sorted by ascending level.
    struct UpgradeItemsLevel {
        static void Describe(TypeBuilder<UpgradeItemsLevel>& type);

        int Level = 0;
        bool Inherited = true;  // also charged at the levels of later entries
        std::vector<ItemLight> UpgradeItems;
    };

    /// Raised with the new level after it has been paid for.
    Event<int> OnUpgrade;

    int Level() const { return level; }
    void SetLevel(int newLevel) { level = newLevel; }
    int MaxLevel() const { return maxLevel; }
    const std::string& PaymentTag() const { return paymentTag; }

    double SizeAtLevel(int atLevel) const;
    double Value() const { return SizeAtLevel(level); }
    double NextValue() const { return SizeAtLevel(level + 1); }
    bool CanUpgrade() const { return level < maxLevel; }
    /// Returns the price of upgrading from the current or given level; an empty list means free.
    ItemList UpgradePrice() const { return UpgradePrice(level); }
    ItemList UpgradePrice(int atLevel) const;
    /// Pays for the next level and shows the payment at `object`. The caller must check that a next level exists.
    void TryUpgrade(SceneObject* object, const Action<>& accepted, const Action<>& declined, bool showBuyDialog);

    Shared<JsonObject> Serialize() const override;
    void Deserialize(const Shared<JsonObject>& saved) override;

private:
    int level = 0, maxLevel = 100;
    double valueBase = 0, valueIncrement = 0;
    Expression valueExpression = "30 + LVL * 10";
    bool useExpression = false;
    std::string paymentTag = "storage";
    std::vector<UpgradeItemsLevel> upgradeItems;
};

}  // namespace Tolvar::SDK
