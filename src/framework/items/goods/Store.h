#pragma once

#include "core/facades/Facade.h"
#include "engine/events/Action.h"
#include "items/goods/IGoodsBundle.h"

namespace Tolvar::SDK {

enum class PurchaseResult {
    Paid,  // the goods are granted at once, or as soon as the profile has loaded
    Cancelled,
    Failed
};

/// An app store: it shows the payment dialog and reports confirmed payments.
class IStore {
public:
    virtual ~IStore() = default;

    virtual bool Supports(ProductKind kind) const = 0;
    /// Starts a purchase, and calls `onResult` once when it has ended.
    virtual void Buy(const std::string& shopTag, Action<PurchaseResult> onResult) = 0;

protected:
    /// Records and grants a purchase. Call it exactly once for each confirmed payment.
    static void ReportPayment(std::string shopTag, float price, std::string currency);
};

/// Sells bundles through the installed store. Without one, every purchase fails.
class Store : public Facade<IStore> {
public:
    static bool Supports(ProductKind kind) { return provider && provider->Supports(kind); }
    /// `onResult` may be empty. GoodsController::OnPurchase is raised once the goods have been granted.
    static void Buy(const IGoodsBundle& bundle, Action<PurchaseResult> onResult = {});
};

}  // namespace Tolvar::SDK
