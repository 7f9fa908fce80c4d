#pragma once

#include <cstdint>
#include <string>

#include "core/Core.h"
#include "core/runtime/Deadline.h"

namespace Tolvar::SDK {

enum class ProductKind { Consumable, NonConsumable, Subscription };

/// Something that the store sells for real money. The setters are for the store, which knows the actual prices.
class IGoodsBundle {
public:
    virtual ~IGoodsBundle() = default;

    virtual const std::string& GetID() const = 0;
    /// Returns the product id in the store.
    virtual std::string GetShopTag() const = 0;
    virtual float GetPrice() const = 0;
    virtual void SetPrice(float price) = 0;
    virtual std::string GetPriceText() const = 0;
    virtual void SetPriceText(std::string text) = 0;
    virtual void SetCurrency(std::string code) = 0;
    virtual bool CanPurchase() const = 0;
    /// Returns whether the bundle belongs in this platform's catalogue.
    virtual bool IsAvailable() const { return true; }
    virtual void SetCanPurchase(bool isSold) = 0;
    bool IsSubscribe() const { return ProductType() == ProductKind::Subscription; }
    virtual ProductKind ProductType() const = 0;
    /// Returns the length of the subscription in seconds.
    virtual int GetSubscribeTime() const = 0;
    /// Grants the contents. To sell a bundle, call Store::Buy.
    virtual void Purchase() = 0;
    /// Sets when a timed bundle ends.
    virtual void SyncTimer(const Deadline& endTime) = 0;
};

}  // namespace Tolvar::SDK
