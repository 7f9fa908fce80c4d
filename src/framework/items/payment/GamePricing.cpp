/*
 * Turns seconds, coins and items into gem prices by picking a formula from a table of ranges, then
 * lets category formulas and hooks adjust the result. Item prices ask the overrides first and fall
 * back to the coin price of the stack. Tap speed-ups use the same lookup but yield seconds and
 * pass through no hook. The static functions read their tables from the instance, so the component
 * must have been enabled before a price is requested.
 */
#include "items/payment/GamePricing.h"

#include <cmath>

#include "core/database/Database.h"
#include "engine/math/Rounding.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

constinit Ref<GamePricing> GamePricing::instance;
GamePricing::Hook GamePricing::CoinPriceCalculate, GamePricing::TimePriceCalculate;
StaticEvent<> GamePricing::PriceCalculationModified;

void ItemPriceOverride::Describe(TypeBuilder<ItemPriceOverride>& type) {
    type.Name("Tolvar.SDK.ItemPriceOverride").Base<Component>();
}

void GamePricing::Describe(TypeBuilder<GamePricing>& type) {
    type.Name("Tolvar.SDK.GamePricing")
        .Base<Component>()
        .Field("timeToGems", &GamePricing::timeToGems)
        .Field("settingsExpressions", &GamePricing::settingsExpressions)
        .Field("massDiscountDefault", &GamePricing::massDiscountDefault)
        .Field("settingsMassExpressions", &GamePricing::settingsMassExpressions)
        .Field("coinToGems", &GamePricing::coinToGems)
        .Field("priceOverrides", &GamePricing::priceOverrides)
        .Field("tapSpeedup", &GamePricing::tapSpeedup)
        .Field("tapSettingsExpressions", &GamePricing::tapSettingsExpressions);
}

// The event is raised after the change, so views that recalculate at once already get the new
// modifier.
void GamePricing::Hook::Add(const Action<double&>& action) {
    event.Add(action);
    PriceCalculationModified.Raise();
}

void GamePricing::Hook::Remove(const Action<double&>& action) {
    event.Remove(action);
    PriceCalculationModified.Raise();
}

double GamePricing::Hook::Apply(double price) const {
    event.Raise(price);
    return price;
}

double GamePricing::FindValue(const Table& table, double value) {
    // This also protects the step back from the end below, which needs at least one entry.
    if (value <= 0 || table.empty()) return 0;
    // The map is sorted, so this finds the lowest range that covers the value. With bounds 60 and
    // 3600, a value of 60 uses the first formula, while 61 and 5000 both use the second.
    auto step = std::ranges::find_if(table, [&](const auto& one) { return one.first >= value; });
    if (step == table.end()) --step;
    // Without a current player, formulas are evaluated for level 1.
    const double level = Player::Current() ? Player::Current()->Level() : 1;
    return step->second.Evaluate({{"L", level}, {"V", value}});
}

const Expression* GamePricing::Find(const ByCategory& formulas, const Ref<DatabaseEntry>& entry) {
    if (!entry) return nullptr;
    for (const auto& [category, formula] : formulas) {
        // A category with an undefined formula is passed over, so the caller keeps the usual
        // price.
        if (Database::GetCategoryHash(category) == entry->Category() && formula.IsDefined()) return &formula;
    }
    return nullptr;
}

// Speed-ups ---------------------------------------------------------------------------------------------------------

double GamePricing::SpeedUpPrice(int seconds) {
    return TimePriceCalculate.Apply(FindValue(instance->timeToGems, seconds));
}

double GamePricing::SpeedUpPrice(int seconds, const Ref<DatabaseEntry>& entry) {
    // This price has already been through the hook. Without a category formula, a hook that halves
    // prices turns 40 into 20 here and into 10 on return.
    double price = SpeedUpPrice(seconds);
    if (const Expression* formula = Find(instance->settingsExpressions, entry)) {
        price = formula->EvaluateToInt({{"X", price}, {"V", static_cast<double>(seconds)}});
    }
    return TimePriceCalculate.Apply(price);
}

double GamePricing::SpeedUpPrice(const Ref<IHandle>& handle) {
    return handle ? SpeedUpPrice(handle->Timer(), handle->Entry()) : 0;
}

double GamePricing::SpeedUpPrice(const Handles& handles) {
    double sum = 0;
    for (const Ref<IHandle>& handle : handles) sum += SpeedUpPrice(handle);
    // A total this small is free, and the discount isn't evaluated.
    if (sum <= 0.1f) return 0;
    // With a discount of 0.2, a sum of 12 becomes 9.6 and is rounded down to 9. The lower bound of
    // 0 covers discounts above 1.
    return std::max(std::floor(sum * (1 - MassSpeedUpDiscount(handles))), 0.0);
}

float GamePricing::MassSpeedUpDiscount(const Handles& handles) {
    double count = 0;
    const Expression* formula = nullptr;
    for (const Ref<IHandle>& handle : handles) {
        if (!handle) continue;
        ++count;
        // The first timer whose category has a formula decides the discount for the whole batch.
        // Null handles are neither priced nor counted.
        if (formula == nullptr) formula = Find(instance->settingsMassExpressions, handle->Entry());
    }
    if (count == 0) return 0;
    if (formula == nullptr) formula = &instance->massDiscountDefault;
    return static_cast<float>(formula->Evaluate({{"NUM", count}}));
}

int GamePricing::TapSpeedUpTime(int64_t seconds) {
    return ToInt(FindValue(instance->tapSpeedup, static_cast<double>(seconds)));
}

int GamePricing::TapSpeedUpTime(int64_t seconds, const Ref<DatabaseEntry>& entry) {
    const int usual = TapSpeedUpTime(seconds);
    const Expression* formula = Find(instance->tapSettingsExpressions, entry);
    // The formula sees only the usual result, not the remaining seconds.
    return formula != nullptr ? formula->EvaluateToInt({{"X", static_cast<double>(usual)}}) : usual;
}

// Items -------------------------------------------------------------------------------------------------------------

double GamePricing::CoinPrice(double coins) { return CoinPriceCalculate.Apply(FindValue(instance->coinToGems, coins)); }

double GamePricing::ItemPrice(const Item& item) {
    const Ref<ItemData>& data = item.Data();
    if (!data) return 0;
    // Five items worth 2 gems by the table still cost 5, but a currency has no such minimum.
    const double least = data->Settings().IsCurrency ? 0 : item.Count();
    for (const Ref<ItemPriceOverride>& other : instance->priceOverrides) {
        const double price = other ? other->ItemPrice(*data) : 0;
        // The first override with a positive price wins, so the order of the list matters.
        if (price > 0) return std::max(price, least);
    }
    // The worth of the whole stack is looked up once: 10 items at 5 coins use the range for 50,
    // not the range for 5 ten times.
    return std::max(CoinPrice(item.Count() * data->BasicPrice), least);
}

double GamePricing::ItemPrice(const ItemList& items) {
    double sum = 0;
    for (const Shared<Item>& item : items) sum += ItemPrice(*item);
    return sum;
}

}  // namespace Tolvar::SDK
