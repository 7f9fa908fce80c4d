/*
 * Implements the effects that change prices, experience and recipe times while an upgrade is
 * active. Price and experience effects register a modifier in a table of `GamePricing` under the
 * item's id, with the effect itself as the key, and remove it with the same pair. Time effects
 * write into the recipes instead, so undoing them takes the inverse calculation. Effects on
 * recipes go through `UpgradeModifyRecipe`, which looks up the owner's job queue on activation and
 * keeps it for the undo.
 */
#include "entities/upgrades/UpgradeKinds.h"

#include <cmath>

#include "core/localisation/Language.h"
#include "engine/log/Log.h"
#include "entities/base/EntityBase.h"
#include "entities/production/ComponentJobQueue.h"
#include "entities/upgrades/ComponentUpgrades.h"
#include "items/payment/GamePricing.h"

namespace Tolvar::SDK {

// Prices of chosen items ----------------------------------------------------------------------------------------------

void UpgradeIncreasePrice::Describe(TypeBuilder<UpgradeIncreasePrice>& type) {
    type.Name("UpgradeIncreasePrice")
        .Base<UpgradeData>()
        .Field("Items", &UpgradeIncreasePrice::Items)
        .Field("Multiplier", &UpgradeIncreasePrice::Multiplier)
        .Field("Add", &UpgradeIncreasePrice::Add);
}

void UpgradeIncreasePrice::OnActivated() {
    if (!GamePricing::Instance()) return;
    // Multiplies before it adds: with a `Multiplier` of 2 and an `Add` of 5, an incoming 10
    // becomes 25.
    const Action<double&> modify(this, [this](double& price) { price = price * Multiplier + Add; });
    for (const Ref<ItemData>& item : Items) GamePricing::Instance()->PriceMultiplier.Register(item->ID(), this, modify);
}

void UpgradeIncreasePrice::OnDeactivated() {
    if (!GamePricing::Instance()) return;
    // Walks the same list as the activation, so `Items` must not change while the effect is
    // active, or a modifier would stay registered.
    for (const Ref<ItemData>& item : Items) GamePricing::Instance()->PriceMultiplier.Unregister(item->ID(), this);
}

UpgradeData::Description UpgradeIncreasePrice::GetDescription() const {
    Description description;
    description.Help = Language::Get("UpgradeRecipeIncome");
    // Neutral parts are left out: a `Multiplier` of 1.5 with an `Add` of 0 gives "150%", and with
    // an `Add` of 5 it gives "150%+5".
    const std::string change = (Multiplier != 1 ? MultiplierToText(Multiplier) : "") + (Add != 0 ? AddToText(Add) : "");
    // A single item is the main icon, and the coin beside it carries the text. Otherwise the coin
    // is the main icon and the items follow as subicons, with `hintSubIcon` making hints show the
    // first item.
    if (Items.size() == 1) {
        description.Icon = Items.front()->Icon();
        description.Subicons = {{Item::Coin()->Icon(), change}};
    } else {
        description.Icon = Item::Coin()->Icon();
        description.Text = change;
        for (const Ref<ItemData>& item : Items) description.Subicons.push_back({item->Icon()});
        description.hintSubIcon = true;
    }
    return description;
}

// Recipes -------------------------------------------------------------------------------------------------------------

void UpgradeModifyRecipe::Describe(TypeBuilder<UpgradeModifyRecipe>& type) { type.Base<UpgradeData>(); }

void UpgradeModifyRecipe::OnActivated() {
    // `Activate` guarantees an owner here. If that owner has no job queue, `Jobs` stays null and
    // both the activation and the undo skip `SetForJob`.
    Jobs = Owner()->GetData<ComponentJobQueueData>();
    if (Jobs) SetForJob(*Jobs, true);
}

void UpgradeModifyRecipe::OnDeactivated() {
    // Empties `Jobs` before the undo, so the reference isn't kept once the effect is off.
    if (const auto jobs = std::exchange(Jobs, {})) SetForJob(*jobs, false);
}

void UpgradeMultiplyRecipeTime::Describe(TypeBuilder<UpgradeMultiplyRecipeTime>& type) {
    type.Name("UpgradeMultiplyRecipeTime")
        .Base<UpgradeModifyRecipe>()
        .Field("TimeMultiplier", &UpgradeMultiplyRecipeTime::TimeMultiplier);
}

// A negative time marks a hidden recipe, which rounding to 0 would reveal.
void UpgradeMultiplyRecipeTime::SetForJob(ComponentJobQueueData& jobs, bool isActive) {
    // Undoing uses the reciprocal, so `TimeMultiplier` must not be 0. With 0.5, a time of 60
    // becomes 30, and the undo multiplies by 2 to reach 60 again.
    const float factor = isActive ? TimeMultiplier : 1 / TimeMultiplier;
    for (const Shared<ItemCraftData>& recipe : jobs.RecipeList) {
        if (recipe->Time > 0) recipe->Time = static_cast<int>(std::lrint(static_cast<float>(recipe->Time) * factor));
    }
}

UpgradeData::Description UpgradeMultiplyRecipeTime::GetDescription() const {
    Description description = UpgradeData::GetDescription();
    if (!Owner()) return description;
    // Walks the packs in the order of their levels and stops at this effect, so `before` ends as
    // the multiplier of the nearest earlier effect of this class, or as 1 if there is none. With
    // packs of 0.8 and 0.5, the second shows "80%" and "50%".
    float before = 1;
    for (const ComponentUpgradesData::UpgradePack& pack : Owner()->GetData<ComponentUpgradesData>()->Upgrades()) {
        const auto* earlier = dynamic_cast<const UpgradeMultiplyRecipeTime*>(pack.Upgrade.Get());
        if (earlier == this) break;
        if (earlier != nullptr) before = earlier->TimeMultiplier;
    }
    description.StatsValue.push_back({MultiplierToText(before), MultiplierToText(TimeMultiplier)});
    return description;
}

// Values of products --------------------------------------------------------------------------------------------------

void UpgradeRecipeValue::Describe(TypeBuilder<UpgradeRecipeValue>& type) {
    type.Base<UpgradeModifyRecipe>()
        .Field("Multiplier", &UpgradeRecipeValue::Multiplier)
        .Field("needsRecipes", &UpgradeRecipeValue::needsRecipes);
}

void UpgradeRecipeValue::SetForJob(ComponentJobQueueData& jobs, bool isActive) {
    // Only an activation complains about an empty list. With `needsRecipes` cleared, the loop
    // below just has nothing to register.
    if (isActive && needsRecipes && jobs.RecipeList.empty()) {
        return Log::Error("{} require JobQueue component", Type::Of(*this).Name());
    }
    // `Values()` dereferences the `GamePricing` instance, so this check has to come before the
    // loop.
    if (!GamePricing::Instance()) return;
    for (const Shared<ItemCraftData>& recipe : jobs.RecipeList) {
        if (isActive) {
            // The key is the product's id, not the recipe, which is why the modifier also reaches
            // the same item from elsewhere.
            Values().Register(recipe->Item.ID(), this, {this, [this](double& value) { value *= Multiplier; }});
        } else {
            Values().Unregister(recipe->Item.ID(), this);
        }
    }
}

UpgradeData::Description UpgradeRecipeValue::GetDescription() const {
    Description description = UpgradeData::GetDescription();
    // Shows the gain instead of the factor: a `Multiplier` of 1.5 gives "+50%".
    description.Subicons = {{Unit()->Icon(), "+" + MultiplierToText(Multiplier - 1)}};
    return description;
}

void UpgradeRecipeExp::Describe(TypeBuilder<UpgradeRecipeExp>& type) {
    type.Name("UpgradeRecipeExp").Base<UpgradeRecipeValue>();
}

Recalculator<double>& UpgradeRecipeExp::Values() const { return GamePricing::Instance()->ExpMultiplier; }
Ref<ItemData> UpgradeRecipeExp::Unit() const { return Item::Experience(); }

void UpgradeRecipeIncome::Describe(TypeBuilder<UpgradeRecipeIncome>& type) {
    type.Name("UpgradeRecipeIncome").Base<UpgradeRecipeValue>();
}

Recalculator<double>& UpgradeRecipeIncome::Values() const { return GamePricing::Instance()->PriceMultiplier; }
Ref<ItemData> UpgradeRecipeIncome::Unit() const { return Item::Coin(); }

}  // namespace Tolvar::SDK
