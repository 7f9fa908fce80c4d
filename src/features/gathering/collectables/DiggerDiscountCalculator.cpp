/*
 * Adds up, for each category, what the player's active effects take off tool prices, and keeps the
 * sums ready for lookup. OnCreate groups the configured records by category and subscribes to
 * profile and effect events. Those events drive the recalculation, which stores a new sum and then
 * tells listeners to fetch it through GetDiscount. Until a sum has been stored, GetDiscount
 * reports no discount.
 */
#include "gathering/collectables/DiggerDiscountCalculator.h"

#include <algorithm>
#include <array>

#include "player/effects/EffectData.h"
#include "player/effects/PlayerEffects.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

// The enum value is the index into Names, so both must keep the same order: Wood is 3 and gives
// "Wood". A value past the end gives an empty string.
std::string DiggerCategoryName(DiggerCategory category) {
    constexpr std::array Names{"", "TreeFruit", "BushFruit", "Wood", "Garbage", "Rock"};
    const auto index = static_cast<size_t>(category);
    return index < Names.size() ? Names[index] : "";
}

void DiscountEffect::Describe(TypeBuilder<DiscountEffect>& type) {
    type.Field("effectData", &DiscountEffect::effectData).Field("value", &DiscountEffect::value);
}

void DiggerDiscount::Describe(TypeBuilder<DiggerDiscount>& type) {
    type.Field("category", &DiggerDiscount::category).Field("discountEffects", &DiggerDiscount::discountEffects);
}

constinit StaticEvent<DiggerCategory> DiggerDiscountCalculator::OnCategoryDiscountChanged;
constinit Ref<DiggerDiscountCalculator> DiggerDiscountCalculator::instance;

void DiggerDiscountCalculator::Describe(TypeBuilder<DiggerDiscountCalculator>& type) {
    type.Name("DiggerDiscountCalculator")
        .Base<Component>()
        .Field("discountsData", &DiggerDiscountCalculator::discountsData);
}

void DiggerDiscountCalculator::OnCreate() {
    instance = this;
    for (const DiggerDiscount& record : discountsData) {
        if (record.category == DiggerCategory::None) continue;
        // Appending lets several records share one category; their effects end up in a single
        // list.
        std::ranges::copy(record.discountEffects, std::back_inserter(categoryToEffects[record.category]));
    }
    Player::OnAfterLoaded.Add<&DiggerDiscountCalculator::RecalculateAllCategories>(this);
    PlayerEffects::OnEffectStart.Add<&DiggerDiscountCalculator::RecalculateCategoriesByEffect>(this);
    PlayerEffects::OnEffectFinish.Add<&DiggerDiscountCalculator::RecalculateCategoriesByEffect>(this);
}

DiggerDiscountCalculator::CategoryDiscount DiggerDiscountCalculator::GetDiscount(DiggerCategory category) {
    if (!instance) return {};
    const auto found = instance->categoryToDiscount.find(category);
    return found != instance->categoryToDiscount.end() ? found->second : CategoryDiscount();
}

// Fractions are added, not multiplied: active effects of 0.1 and 0.25 give 0.35. The sum isn't
// capped, so code that uses it must cope with 1 or more.
void DiggerDiscountCalculator::CalculateCategoryDiscount(DiggerCategory category,
                                                         const std::vector<DiscountEffect>& effects) {
    CategoryDiscount sum;
    for (const DiscountEffect& effect : effects) {
        if (!effect.effectData || !effect.effectData->IsActive()) continue;
        sum.discount += effect.value;
        if (!effect.effectData->IsPermanent()) sum.isDiscount = true;
    }
    // Stored before the event is raised, because listeners call GetDiscount from their handlers.
    categoryToDiscount[category] = sum;
    OnCategoryDiscountChanged.Raise(category);
}

void DiggerDiscountCalculator::RecalculateAllCategories() {
    for (const auto& [category, effects] : categoryToEffects) CalculateCategoryDiscount(category, effects);
}

// Sums are built afresh instead of adjusted, so the start and the end of an effect can share this
// method.
void DiggerDiscountCalculator::RecalculateCategoriesByEffect(const EffectData& changed) {
    const auto isChanged = [&](const DiscountEffect& effect) { return effect.effectData.Get() == &changed; };
    for (const auto& [category, effects] : categoryToEffects) {
        if (std::ranges::any_of(effects, isChanged)) CalculateCategoryDiscount(category, effects);
    }
}

}  // namespace Tolvar::SDK
