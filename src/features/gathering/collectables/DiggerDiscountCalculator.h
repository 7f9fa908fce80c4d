#pragma once

#include <map>

#include "core/Core.h"
#include "engine/events/Event.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

class EffectData;

/// The kind of work that clearing an object takes. Discounts and the explorer's animations depend on it.
enum class DiggerCategory { None, TreeFruit, BushFruit, Wood, Garbage, Rock };

/// Returns the name of `category`, or an empty string for `None`.
std::string DiggerCategoryName(DiggerCategory category);

/// A player effect that takes the fraction `value` off a tool price while it is active.
struct DiscountEffect {
    static void Describe(TypeBuilder<DiscountEffect>& type);

    Ref<EffectData> effectData;
    float value = 0;
};

struct DiggerDiscount {
    static void Describe(TypeBuilder<DiggerDiscount>& type);

    DiggerCategory category = DiggerCategory::None;
    std::vector<DiscountEffect> discountEffects;

    std::string Name() const { return DiggerCategoryName(category); }
};

/// Sums up the discounts that the player's effects give on each category. A scene has at most one.
class DiggerDiscountCalculator final : public Component {
public:
    static void Describe(TypeBuilder<DiggerDiscountCalculator>& type);

    struct CategoryDiscount {
        float discount = 0;       // The fraction taken off the price.
        bool isDiscount = false;  // Whether a timed effect contributes, for which a badge is shown.
    };

    /// Raised after a profile has loaded, and whenever one of the category's effects starts or ends.
    static StaticEvent<DiggerCategory> OnCategoryDiscountChanged;

    static const Ref<DiggerDiscountCalculator>& Instance() { return instance; }
    /// Returns no discount in a scene without a calculator.
    static CategoryDiscount GetDiscount(DiggerCategory category);

    void OnCreate() override;

private:
    void CalculateCategoryDiscount(DiggerCategory category, const std::vector<DiscountEffect>& effects);
    void RecalculateAllCategories();
    void RecalculateCategoriesByEffect(const EffectData& changed);

    static constinit Ref<DiggerDiscountCalculator> instance;

    std::vector<DiggerDiscount> discountsData;

    std::map<DiggerCategory, std::vector<DiscountEffect>> categoryToEffects;
    std::map<DiggerCategory, CategoryDiscount> categoryToDiscount;
};

}  // namespace Tolvar::SDK
