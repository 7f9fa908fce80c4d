#pragma once

#include <map>

#include "core/data/Expression.h"
#include "engine/scene/Component.h"
#include "items/payment/Recalculator.h"
#include "items/stacks/Item.h"

namespace Tolvar::SDK {

/// Overrides the gem price of items.
class ItemPriceOverride : public Component {
public:
    static void Describe(TypeBuilder<ItemPriceOverride>& type);

    /// Returns the price in gems, or 0 or less to leave this item's price unchanged.
    virtual double ItemPrice(const ItemData& data) const = 0;
};

/// Computes the gem prices of speed-ups and missing items, and item values after upgrades and effects. There is one
/// instance, in the persistent scene.
class GamePricing final : public Component {
public:
    static void Describe(TypeBuilder<GamePricing>& type);

    static const Ref<GamePricing>& Instance() { return instance; }

    /// A modifier for all prices of one kind. Adding or removing one notifies the views that show prices.
    class Hook {
    public:
        void Add(const Action<double&>& action);
        void Remove(const Action<double&>& action);
        double Apply(double price) const;

    private:
        StaticEvent<double&> event;
    };
    static Hook CoinPriceCalculate, TimePriceCalculate;
    static StaticEvent<> PriceCalculationModified;

    /// A running timer that can be finished for gems.
    class IHandle {
    public:
        virtual ~IHandle() = default;
        virtual int Timer() const = 0;  // seconds left
        virtual Ref<DatabaseEntry> Entry() const = 0;
    };
    using Handles = std::vector<Ref<IHandle>>;

    /// Returns the gem price of skipping `seconds`.
    static double SpeedUpPrice(int seconds);
    /// Uses the formula for the category of `entry`. The hook is applied twice.
    static double SpeedUpPrice(int seconds, const Ref<DatabaseEntry>& entry);
    static double SpeedUpPrice(const Ref<IHandle>& handle);
    /// Returns the discounted price of finishing all the timers.
    static double SpeedUpPrice(const Handles& handles);
    static float MassSpeedUpDiscount(const Handles& handles);
    /// Returns the number of seconds that one tap skips.
    static int TapSpeedUpTime(int64_t seconds);
    static int TapSpeedUpTime(int64_t seconds, const Ref<DatabaseEntry>& entry);

    /// Returns the gem price of something worth `coins`.
    static double CoinPrice(double coins);
    /// Returns the gem price. Items other than currencies cost at least one gem each.
    static double ItemPrice(const Item& item);
    static double ItemPrice(const ItemList& items);

    // These return an item's value with all upgrades and effects applied.
    static double GetFinalPrice(const Ref<ItemData>& data) { return instance->PriceMultiplier.GetValue(data); }
    static int GetFinalTime(const Ref<ItemData>& data) { return instance->TimeMultiplier.GetValue(data); }
    static double GetFinalExp(const Ref<ItemData>& data) { return instance->ExpMultiplier.GetValue(data); }

    Recalculator<double> PriceMultiplier{&ItemData::BasicPrice}, ExpMultiplier{&ItemData::ExpOnUse};
    Recalculator<int> TimeMultiplier{&ItemData::BasicTime};

    void OnEnable() override { instance = this; }

private:
    /// Price formulas keyed by the upper bound of their range; above the last bound, the last price applies. In
    /// formulas, "L" is the player's level and "V" is the value.
    using Table = std::map<int, ExpressionSavedArgs>;
    /// Formulas keyed by record category.
    using ByCategory = std::map<std::string, ExpressionSavedArgs>;

    static double FindValue(const Table& table, double value);
    static const Expression* Find(const ByCategory& formulas, const Ref<DatabaseEntry>& entry);

    static constinit Ref<GamePricing> instance;

    Table timeToGems, coinToGems, tapSpeedup;
    ByCategory settingsExpressions;  // "X": the usual price, "V": the seconds
    ByCategory settingsMassExpressions;
    ByCategory tapSettingsExpressions;                // "X": the usual seconds
    ExpressionSavedArgs massDiscountDefault = "0.2";  // "NUM": the number of timers
    std::vector<Ref<ItemPriceOverride>> priceOverrides;
};

}  // namespace Tolvar::SDK
