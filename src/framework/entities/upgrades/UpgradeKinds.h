#pragma once

#include "entities/upgrades/UpgradeData.h"
#include "items/payment/Recalculator.h"

namespace Tolvar::SDK {

class ComponentJobQueueData;

/// Changes the sale price of the listed items to `price * Multiplier + Add`.
class UpgradeIncreasePrice final : public UpgradeData {
public:
    static void Describe(TypeBuilder<UpgradeIncreasePrice>& type);

    Description GetDescription() const override;

private:
    void OnActivated() override;
    void OnDeactivated() override;

    std::vector<Ref<ItemData>> Items;
    float Multiplier = 1, Add = 0;
};

/// Base of the effects that apply to all recipes of their owner.
class UpgradeModifyRecipe : public UpgradeData {
public:
    static void Describe(TypeBuilder<UpgradeModifyRecipe>& type);

protected:
    /// Applies the effect to `jobs`, or undoes it.
    virtual void SetForJob(ComponentJobQueueData& jobs, bool isActive) = 0;

private:
    void OnActivated() final;
    void OnDeactivated() final;

    Ref<ComponentJobQueueData> Jobs;
};

/// Multiplies the time of the owner's recipes.
class UpgradeMultiplyRecipeTime final : public UpgradeModifyRecipe {
public:
    static void Describe(TypeBuilder<UpgradeMultiplyRecipeTime>& type);

    Description GetDescription() const override;

private:
    void SetForJob(ComponentJobQueueData& jobs, bool isActive) override;

    float TimeMultiplier = 0.5f;
};

/// Base of the effects that multiply a value of the owner's products, wherever those were made.
class UpgradeRecipeValue : public UpgradeModifyRecipe {
public:
    static void Describe(TypeBuilder<UpgradeRecipeValue>& type);

    float GetMultiplier() const { return Multiplier; }
    Description GetDescription() const final;

protected:
    virtual Recalculator<double>& Values() const = 0;
    /// Returns the item in which the value is measured.
    virtual Ref<ItemData> Unit() const = 0;

private:
    void SetForJob(ComponentJobQueueData& jobs, bool isActive) final;

    float Multiplier = 1;
    bool needsRecipes = true;  // Clear it for an owner without recipes that reads the multiplier itself.
};

/// Multiplies the experience for the owner's products.
class UpgradeRecipeExp final : public UpgradeRecipeValue {
public:
    static void Describe(TypeBuilder<UpgradeRecipeExp>& type);

private:
    Recalculator<double>& Values() const override;
    Ref<ItemData> Unit() const override;
};

/// Multiplies the sale price of the owner's products.
class UpgradeRecipeIncome final : public UpgradeRecipeValue {
public:
    static void Describe(TypeBuilder<UpgradeRecipeIncome>& type);

private:
    Recalculator<double>& Values() const override;
    Ref<ItemData> Unit() const override;
};

}  // namespace Tolvar::SDK
