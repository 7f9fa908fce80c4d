#include "items/goods/Store.h"

#include "items/goods/PlayerPurchases.h"

namespace Tolvar::SDK {

void IStore::ReportPayment(std::string shopTag, float price, std::string currency) {
    PlayerPurchases::Accept({std::move(shopTag), price, std::move(currency)});
}

void Store::Buy(const IGoodsBundle& bundle, Action<PurchaseResult> onResult) {
    if (provider && bundle.CanPurchase()) {
        provider->Buy(bundle.GetShopTag(), std::move(onResult));
    } else if (onResult) {
        onResult(PurchaseResult::Failed);
    }
}

}  // namespace Tolvar::SDK
