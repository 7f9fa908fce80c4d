#include "items/goods/PlayerValue.h"

#include <algorithm>

#include "core/data/JSONHelper.h"
#include "core/runtime/Clocks.h"
#include "engine/math/Rounding.h"
#include "items/goods/GoodsController.h"
#include "items/inventory/PlayerItems.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

Ref<IGoodsBundle> PlayerValue::PurchaseData::good() const { return GoodsController::GetByID(packageId); }

bool PlayerValue::PurchaseData::Matches(std::string_view tag) const {
    return status != PurchaseStatus::Pending && (packageId == tag || (good() && good()->GetID() == tag));
}

Shared<JsonObject> PlayerValue::PurchaseData::Serialize() const {
    const PurchaseStatus stored = status == PurchaseStatus::inProgress ? PurchaseStatus::Pending : status;
    return MakeShared<JsonObject>(JsonObject{{"pack", packageId},
                                             {"iso", isoCurrencyCode},
                                             {"price", Value(localizedPrice).To<std::string>()},
                                             {"st", static_cast<int>(stored)},
                                             {"dt", date},
                                             {"pn", packageName}});
}

void PlayerValue::PurchaseData::Deserialize(const Shared<JsonObject>& saved) {
    packageId = JSONHelper::Get<std::string>(saved, "pack");
    isoCurrencyCode = JSONHelper::Get<std::string>(saved, "iso", "USD");
    localizedPrice = JSONHelper::Get<float>(saved, "price");
    status = static_cast<PurchaseStatus>(JSONHelper::Get<int>(saved, "st"));
    date = JSONHelper::Get(saved, "dt", Clocks::UnixTime());
    packageName = JSONHelper::Get<std::string>(saved, "pn");
}

StaticEvent<const PlayerValue::PurchaseData&> PlayerValue::OnPurchaseValidated;
StaticEvent<int> PlayerValue::OnValueReached, PlayerValue::OnFirstPurchaseInDays;

void PlayerValue::Describe(TypeBuilder<PlayerValue>& type) {
    type.Name("Tolvar.SDK.PlayerValue")
        .Base<PlayerStored<PlayerValue>>()
        .Field("customEventPoints", &PlayerValue::customEventPoints)
        .Field("firstPurchaseDays", &PlayerValue::firstPurchaseDays)
        .Field("whaleDefiner", &PlayerValue::whaleDefiner)
        .Field("gemStoringNorm", &PlayerValue::gemStoringNorm)
        .Field("coinStoringNorm", &PlayerValue::coinStoringNorm)
        .Field("willStay", &PlayerValue::willStay)
        .Field("willPay", &PlayerValue::willPay);
}

void PlayerValue::OnStart() {
    PlayerItems::Get(GetPlayer())->ItemsUpdatedEvent.Add<&PlayerValue::UpdateSpending>(this);
    GoodsController::OnPurchase.Add<&PlayerValue::ReportThresholds>(this);
}

// Recording -----------------------------------------------------------------------------------------------------------

void PlayerValue::PurchaseValidated(const std::string& productId, float price, const std::string& currency,
                                    bool isValid) {
    const PurchaseStatus status = isValid ? PurchaseStatus::Valid : PurchaseStatus::NotValid;
    const PurchaseData purchase{productId, currency, price, status, Clocks::UnixTime(), productId};
    purchaseList.push_back(purchase);
    Player::Current()->Save(true);
    if (isValid) OnPurchaseValidated.Raise(purchase);
}

void PlayerValue::TryRegisterFirstPurchaseInDays() {
    const int days = GetPlayer()->DaysPlayed();
    const auto bucket = std::ranges::lower_bound(firstPurchaseDays, days);
    if (currentFirstPurchaseDay >= days || bucket == firstPurchaseDays.end()) return;
    currentFirstPurchaseDay = *bucket;
    OnFirstPurchaseInDays.Raise(currentFirstPurchaseDay);
}

void PlayerValue::UpdateSpending(int itemId, double count) {
    if (GetPlayer()->IsCurrent() && itemId == Item::GemID()) gemsSpent += count;
}

void PlayerValue::ReportThresholds(IGoodsBundle& bundle) {
    if (!GetPlayer()->IsCurrent()) return;
    const float total = CrudeLTV(), before = total - bundle.GetPrice();
    for (const int point : customEventPoints) {
        const auto threshold = static_cast<float>(point);
        if (before < threshold && threshold <= total) OnValueReached.Raise(point);
    }
}

// Queries -------------------------------------------------------------------------------------------------------------

bool PlayerValue::isPaying() const { return std::ranges::any_of(purchaseList, &PurchaseData::IsPaid); }

std::vector<PlayerValue::PurchaseData> PlayerValue::Select(std::string_view tag) const {
    std::vector<PurchaseData> selected;
    std::ranges::copy_if(purchaseList, std::back_inserter(selected), [&](const PurchaseData& purchase) {
        return tag.empty() ? purchase.status != PurchaseStatus::Pending : purchase.Matches(tag);
    });
    return selected;
}

float PlayerValue::CrudeLTV() const {
    float total = 0;
    for (const PurchaseData& purchase : Current()->Select({})) {
        if (purchase.good()) total += purchase.good()->GetPrice();
    }
    return total;
}

float PlayerValue::MaxPayment() const {
    float highest = 0;
    for (const PurchaseData& purchase : purchaseList) {
        if (purchase.IsPaid() && purchase.good()) highest = std::max(highest, purchase.good()->GetPrice());
    }
    return highest;
}

int PlayerValue::GetBuyCount(std::string_view tag) const { return static_cast<int>(Select(tag).size()); }

int PlayerValue::GetBuySum(std::string_view tag) const {
    double sum = 0;
    for (const PurchaseData& purchase : Select(tag)) sum += purchase.localizedPrice;
    return RoundToInt(sum * 100);
}

int64_t PlayerValue::GetLastBuy(std::string_view tag) const {
    int64_t last = 0;
    for (const PurchaseData& purchase : purchaseList) {
        if (purchase.Matches(tag)) last = std::max(last, purchase.date);
    }
    return last;
}

double PlayerValue::Level() const { return GetPlayer()->Level(); }

double PlayerValue::SpendingPower() const {
    return whaleDefiner.Evaluate({{"L", Level()}, {"S", gemsSpent}}) * (isPaying() ? 5 : 1);
}

double PlayerValue::GemStoringNorm() const {
    return gemStoringNorm.Evaluate({{"L", Level()}, {"SP", SpendingPower()}});
}
double PlayerValue::CoinStoringNorm() const { return coinStoringNorm.Evaluate({{"L", Level()}}); }

// Saving --------------------------------------------------------------------------------------------------------------

Shared<JsonObject> PlayerValue::Serialize() const {
    const auto saved = MakeShared<JsonObject>(
        JsonObject{{"gem", Value(gemsSpent).To<std::string>()}, {"fpd", currentFirstPurchaseDay}});
    if (!purchaseList.empty()) saved->Set("iaps", JSONHelper::Serialize(purchaseList));
    return saved;
}

// Forgets the previous profile, because a section may be missing or lack some of the values.
void PlayerValue::BeforeDeserialize(const Shared<JsonObject>&) {
    purchaseList.clear();
    currentFirstPurchaseDay = -1;
    gemsSpent = 0;
}

void PlayerValue::Deserialize(const Shared<JsonObject>& saved) {
    if (!saved) return;
    gemsSpent = JSONHelper::Get(saved, "gem", 2 * Player::Current()->Level());
    currentFirstPurchaseDay = JSONHelper::Get(saved, "fpd", -1);
    purchaseList = JSONHelper::Deserialize<PurchaseData>(saved, "iaps");
}

}  // namespace Tolvar::SDK
