#pragma once

#include <map>

#include "core/data/Expression.h"
#include "engine/scene/Component.h"
#include "items/payment/Recalculator.h"
#include "items/stacks/Item.h"

namespace Tolvar::SDK {

/// Prices an item in gems by a rule of its own.
class ItemPriceOverride : public Component {
public:
    static void Describe(TypeBuilder<ItemPriceOverride>& type);

    /// 0 or less: it has none for this item.
    virtual double ItemPrice(const ItemData& data) const = 0;
};

/// What waiting and missing things cost in gems, and what items are worth after upgrades and effects. One component in
/// the scene that stays loaded.
class GamePricing final : public Component {
public:
    static void Describe(TypeBuilder<GamePricing>& type);

    static const Ref<GamePricing>& Instance() { return instance; }

    /// Somebody who changes every price of a kind. Adding and removing tells those who show prices.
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

    /// Something that runs and can be finished for gems.
    class IHandle {
    public:
        virtual ~IHandle() = default;
        virtual int Timer() const = 0;  // seconds left
        virtual Ref<DatabaseEntry> Entry() const = 0;
    };
    using Handles = std::vector<Ref<IHandle>>;

    /// Of skipping so many seconds.
    static double SpeedUpPrice(int seconds);
    /// By the rule for the category of what waits. The hook acts twice.
    static double SpeedUpPrice(int seconds, const Ref<DatabaseEntry>& entry);
    static double SpeedUpPrice(const Ref<IHandle>& handle);
    /// Of all together, with a discount.
    static double SpeedUpPrice(const Handles& handles);
    static float MassSpeedUpDiscount(const Handles& handles);
    /// How many seconds a tap skips.
    static int TapSpeedUpTime(int64_t seconds);
    static int TapSpeedUpTime(int64_t seconds, const Ref<DatabaseEntry>& entry);

    /// Of what is worth so many coins.
    static double CoinPrice(double coins);
    /// At least a gem for each piece, unless it is money.
    static double ItemPrice(const Item& item);
    static double ItemPrice(const ItemList& items);

    // After all upgrades and effects.
    static double GetFinalPrice(const Ref<ItemData>& data) { return instance->PriceMultiplier.GetValue(data); }
    static int GetFinalTime(const Ref<ItemData>& data) { return instance->TimeMultiplier.GetValue(data); }
    static double GetFinalExp(const Ref<ItemData>& data) { return instance->ExpMultiplier.GetValue(data); }

    Recalculator<double> PriceMultiplier{&ItemData::BasicPrice}, ExpMultiplier{&ItemData::ExpOnUse};
    Recalculator<int> TimeMultiplier{&ItemData::BasicTime};

    void OnEnable() override { instance = this; }

private:
    /// A price for each step, by its highest value; above the last step, its price stays. Formulas know the player's
    /// level as "L" and the value as "V".
    using Table = std::map<int, ExpressionSavedArgs>;
    /// Formulas by the categories of records.
    using ByCategory = std::map<std::string, ExpressionSavedArgs>;

    static double FindValue(const Table& table, double value);
    static const Expression* Find(const ByCategory& formulas, const Ref<DatabaseEntry>& entry);

    static constinit Ref<GamePricing> instance;

    Table timeToGems, coinToGems, tapSpeedup;
    ByCategory settingsExpressions;  // "X": the usual price, "V": the seconds
    ByCategory settingsMassExpressions;
    ByCategory tapSettingsExpressions;                // "X": the usual seconds
    ExpressionSavedArgs massDiscountDefault = "0.2";  // "NUM": how many there are
    std::vector<Ref<ItemPriceOverride>> priceOverrides;
};

}  // namespace Tolvar::SDK
