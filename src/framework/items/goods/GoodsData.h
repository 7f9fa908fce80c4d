#pragma once

#include "core/config/PlatformType.h"
#include "core/localisation/StringLocale.h"
#include "core/runtime/Deadline.h"
#include "items/goods/IGoodsBundle.h"
#include "items/triggers/TriggerData.h"

namespace Tolvar::SDK {

/// A bundle that is sold for real money. It grants its contents by firing triggers. Its id is the record's name, which
/// must not contain a dot.
class GoodsData final : public DatabaseEntryOf<>, public IGoodsBundle {
public:
    static void Describe(TypeBuilder<GoodsData>& type);

    enum class BundleType {
        Single,  // has no duration
        Timer,
        WebSyncTimer,  // a subscription, if the store has them
        Permanent,
        WebSyncPermanent,  // a non-consumable, if the store has them
        Slave              // a purchase keeps the present end time
    };

    const std::string& Title() const { return title.Text(); }
    const std::string& Description() const { return description.Text(); }
    BundleType GetBundleType() const { return bundleType; }
    /// Returns the seconds that a purchase lasts.
    int Timer() const;
    /// Returns whether the timer has been started in this run. Neither this nor EndTime is saved.
    bool IsActive() const { return isActive; }
    const Deadline& EndTime() const { return endTime; }
    /// Returns the store's text, or else the price followed by the currency code.
    std::string PriceText() const;
    float PriceLocal() const { return priceLocal >= 0 ? priceLocal : price; }
    const std::string& Currency() const { return currency; }

    /// Returns the items to show as the bundle's contents.
    ItemList GetItems() const;
    /// Returns each effect that the bundle starts, once.
    std::vector<Ref<EffectData>> GetEffects() const;
    int GetPower(int index) const { return triggersList.at(static_cast<size_t>(index)).power; }

    /// Grants the bundle `count` times.
    void BuyGoods(int count);
    /// Forgets the timer.
    void OnInit();

    const std::string& GetID() const override { return Name(); }
    std::string GetShopTag() const override;
    float GetPrice() const override { return priceLoaded >= 0 ? priceLoaded : price; }
    void SetPrice(float newPrice) override { priceLoaded = newPrice; }
    std::string GetPriceText() const override;
    void SetPriceText(std::string text) override { priceText = std::move(text); }
    void SetCurrency(std::string code) override { currency = std::move(code); }
    bool CanPurchase() const override { return canPurchase; }
    bool IsAvailable() const override;
    void SetCanPurchase(bool isSold) override { canPurchase = isSold; }
    ProductKind ProductType() const override;
    int GetSubscribeTime() const override;
    void Purchase() override { BuyGoods(1); }
    void SyncTimer(const Deadline& newEndTime) override;

private:
    float price = 0, priceLocal = -1;
    BundleType bundleType = BundleType::Single;
    int timer = 0;  // seconds
    std::vector<PlatformType> disableOnPlatforms;
    StringLocale title, description;
    std::vector<TriggerCallRecord> triggersList;
    std::vector<TriggerCallRecord> syncList;  // these are also told the end time

    // Reported by the store.
    float priceLoaded = -1;
    std::string priceText, currency;
    bool canPurchase = false;

    Deadline endTime;
    bool isActive = false;
};

class GoodsDatabase final : public DatabaseOf<GoodsDatabase, GoodsData> {
public:
    static void Describe(TypeBuilder<GoodsDatabase>& type);
    /// Start-up hook that makes the records the bundles of GoodsController.
    static void Init();

    /// These return none if there is no such record.
    static Ref<GoodsData> GetByName(std::string_view name) { return Instance() ? Instance()->Get(name) : nullptr; }
    static Ref<GoodsData> GetByShopTag(std::string_view shopTag);
    static std::vector<Ref<GoodsData>> GetListByType(GoodsData::BundleType bundleType);

    void OnLoaded() override;
};

}  // namespace Tolvar::SDK
