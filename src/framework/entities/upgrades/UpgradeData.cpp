/*
 * Implements the one-way life cycle of an upgrade's effect, from inactive to active to
 * deactivated, and the default texts that describe it. `Init` has to supply the owner first, or
 * `Activate` returns without a change.
 */
#include "entities/upgrades/UpgradeData.h"

#include <fmt/format.h>

#include <cmath>

#include "core/data/NumberShortener.h"
#include "core/localisation/Language.h"
#include "entities/base/EntityBase.h"

namespace Tolvar::SDK {

void UpgradeData::Describe(TypeBuilder<UpgradeData>& type) { type.Name("UpgradeData"); }

void UpgradeData::Init(EntityBase& entity) { owner = &entity; }

void UpgradeData::Activate() {
    if (state != ActivationState::Inactive || !owner) return;
    // The state changes before the hook runs, so a nested `Activate` from within it returns at the
    // guard.
    state = ActivationState::Active;
    OnActivated();
}

void UpgradeData::Deactivate() {
    if (state != ActivationState::Active) return;
    state = ActivationState::Deactivated;
    OnDeactivated();
}

UpgradeData::Description UpgradeData::GetDescription() const {
    Description description;
    if (owner) description.Icon = owner->EntityData().Icon();
    description.Help = Language::Get(Type::Of(*this).Name());
    return description;
}

// Rounds to whole percents: 0.756 gives "76%".
std::string UpgradeData::MultiplierToText(float multiplier) { return fmt::format("{}%", std::lrint(multiplier * 100)); }

std::string UpgradeData::AddToText(double amount) {
    return (amount < 0 ? "-" : "+") + ToStringShortened(std::abs(amount));
}

}  // namespace Tolvar::SDK
