#pragma once

#include "core/data/Expression.h"
#include "engine/events/Event.h"
#include "items/goods/IGoodsBundle.h"
#include "player/profile/PlayerStored.h"

namespace Tolvar::SDK {

/// The player's spending profile: the record of all purchases, and what offers and statistics derive from it.
class PlayerValue final : public PlayerStored<PlayerValue> {
public:
    static constexpr const char* NameShort = "ltv";
    static constexpr const char* NameFull = "Life Time Value";
    static void Describe(TypeBuilder<PlayerValue>& type);

    enum class PurchaseStatus { Pending, Valid, NotValid, inProgress, Subscribed };
    enum class SpendingType { Unknown = 1, NotSpend = 2, WillSpend = 4, IsPaying = 8 };
    enum class StayingType { Unknown = 1, NotStay = 2, WillStay = 4 };
    enum class SpendingValue { FreeCustomer, PayingCustomer, FormerSubscriber, CurrentSubscriber };

    struct PurchaseData {
        std::string packageId, isoCurrencyCode;
        float localizedPrice = 0;
        PurchaseStatus status = PurchaseStatus::Pending;
        int64_t date = 0;  // Unix time
        std::string packageName;

        /// Returns the bundle, or none if it is unknown.
        Ref<IGoodsBundle> good() const;
        bool IsPaid() const { return status == PurchaseStatus::Valid || status == PurchaseStatus::Subscribed; }
        /// Returns whether the record isn't pending and `tag` is its product id or the id of its bundle.
        bool Matches(std::string_view tag) const;

        Shared<JsonObject> Serialize() const;
        void Deserialize(const Shared<JsonObject>& saved);
    };

    /// Raised after an accepted purchase has been recorded.
    static StaticEvent<const PurchaseData&> OnPurchaseValidated;
    /// Raised with each threshold that a purchase has taken CrudeLTV across.
    static StaticEvent<int> OnValueReached;
    static StaticEvent<int> OnFirstPurchaseInDays;

    /// Records a purchase and saves the profile.
    void PurchaseValidated(const std::string& productId, float price, const std::string& currency, bool isValid);
    /// Reports the bucket that the days played fall into, unless it has been reported.
    void TryRegisterFirstPurchaseInDays();

    const std::vector<PurchaseData>& GetPurchaseList() const { return purchaseList; }
    bool isPaying() const;
    SpendingType Spending() const { return isPaying() ? SpendingType::IsPaying : willPay; }
    StayingType Staying() const { return willStay; }
    SpendingValue SpendingCategory() const {
        return isPaying() ? SpendingValue::PayingCustomer : SpendingValue::FreeCustomer;
    }
    /// Returns the sum of the bundle prices of all records that aren't pending.
    float CrudeLTV() const;
    /// Returns the highest bundle price that was paid.
    float MaxPayment() const;
    /// These two cover all records that aren't pending if `tag` is empty. The sum is in hundredths of the local price.
    int GetBuyCount(std::string_view tag = {}) const;
    int GetBuySum(std::string_view tag = {}) const;
    /// Returns the Unix time of the last matching purchase, or 0.
    int64_t GetLastBuy(std::string_view tag) const;

    double SpendingPower() const;
    double GemStoringNorm() const;
    double CoinStoringNorm() const;

    void OnStart() override;
    Shared<JsonObject> Serialize() const override;
    void BeforeDeserialize(const Shared<JsonObject>& saved) override;
    void Deserialize(const Shared<JsonObject>& saved) override;

private:
    std::vector<PurchaseData> Select(std::string_view tag) const;
    double Level() const;
    void UpdateSpending(int itemId, double count);
    void ReportThresholds(IGoodsBundle& bundle);

    std::vector<int> customEventPoints{1,  2,  3,  5,  8,   10,  15,  20,  30,  40, 50,
                                       60, 70, 80, 90, 100, 110, 120, 130, 140, 150};
    std::vector<int> firstPurchaseDays{0, 3, 7, 10, 14, 20, 30};
    Expression whaleDefiner;    // "L": the level, "S": gemsSpent
    Expression gemStoringNorm;  // "L", and "SP": SpendingPower
    Expression coinStoringNorm;
    StayingType willStay = StayingType::Unknown;
    SpendingType willPay = SpendingType::NotSpend;

    std::vector<PurchaseData> purchaseList;
    int currentFirstPurchaseDay = -1;
    double gemsSpent = 0;  // the net change of the player's gems; it falls when they are spent
};

}  // namespace Tolvar::SDK
