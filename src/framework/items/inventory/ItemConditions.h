#pragma once

#include "core/runtime/Condition.h"
#include "items/stacks/ItemLight.h"

namespace Tolvar::SDK {

/// The base of conditions that sum up changes of one item until they reach the item's count.
class ConditionItemCount : public ConditionProgressable {
public:
    static void Describe(TypeBuilder<ConditionItemCount>& type);

    void ResetCondition() override { counted = 0; }
    /// Returns the item's name in lower case, and the target.
    std::vector<std::string> GetLocalizationParams() const override;

protected:
    /// Returns how much a change of the item adds to the sum.
    virtual double Contribution(double change) const = 0;

    ItemLight item;
    double counted = 0;

private:
    void OnInit() override;
    void OnDeInit() override;
    void CheckItems(int id, double change);
};

/// Holds once the player has received a number of an item. Spending doesn't reduce the progress.
class ConditionCollectItem final : public ConditionItemCount {
public:
    static void Describe(TypeBuilder<ConditionCollectItem>& type);

    Shared<JsonObject> Serialize() const override;
    void Deserialize(const Shared<JsonObject>& saved) override;

private:
    double Contribution(double change) const override { return IsTrue() ? 0 : change; }
};

/// Holds once the player has spent a number of an item. It goes on counting after that.
class ConditionSpendItem final : public ConditionItemCount {
public:
    static void Describe(TypeBuilder<ConditionSpendItem>& type);

    Shared<JsonObject> Serialize() const override;
    void Deserialize(const Shared<JsonObject>& saved) override;

private:
    double Contribution(double change) const override { return -change; }
};

}  // namespace Tolvar::SDK
