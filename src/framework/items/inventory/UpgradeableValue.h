#pragma once

#include "core/data/Expression.h"
#include "engine/events/Event.h"
#include "items/stacks/ItemLight.h"

namespace Tolvar::SDK {

/// A value that grows by levels which the player pays for: the room of a storage.
class UpgradeableValue : public Counted, public ISerializable<> {
public:
    static void Describe(TypeBuilder<UpgradeableValue>& type);

    /// What a step costs from a level on; entries stand in ascending order.
    struct UpgradeItemsLevel {
        static void Describe(TypeBuilder<UpgradeItemsLevel>& type);

        int Level = 0;
        bool Inherited = true;  // still counts where a higher entry applies
        std::vector<ItemLight> UpgradeItems;
    };

    /// With the new level, after it was paid for.
    Event<int> OnUpgrade;

    int Level() const { return level; }
    void SetLevel(int newLevel) { level = newLevel; }
    int MaxLevel() const { return maxLevel; }
    const std::string& PaymentTag() const { return paymentTag; }

    double SizeAtLevel(int atLevel) const;
    double Value() const { return SizeAtLevel(level); }
    double NextValue() const { return SizeAtLevel(level + 1); }
    bool CanUpgrade() const { return level < maxLevel; }
    /// Of the step from this level; empty when it costs nothing.
    ItemList UpgradePrice() const { return UpgradePrice(level); }
    ItemList UpgradePrice(int atLevel) const;
    /// Pays for the next level, shown at the object. Who asks has looked whether there is one.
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
