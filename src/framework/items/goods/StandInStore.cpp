#include "items/goods/StandInStore.h"

#include <fmt/format.h>

#include "core/runtime/Messages.h"
#include "items/goods/BundleDataBilling.h"
#include "items/goods/GoodsController.h"
#include "items/goods/GoodsData.h"
#include "items/goods/StoreCatalogue.h"

namespace Tolvar::SDK {

namespace {

constexpr const char* StandInCurrency = "USD";

}  // namespace

void StandInStore::Describe(TypeBuilder<StandInStore>& type) {
    type.Name("Tolvar.SDK.Goods.StandInStore")
        .Base<Component>()
        .Field("answer", &StandInStore::answer)
        .Field("delay", &StandInStore::delay)
        .Operation("SetAnswer", &StandInStore::SetAnswer)
        .Operation("SetDelay", &StandInStore::SetDelay)
        .Operation("BuyBundle", &StandInStore::BuyBundle);
}

void StandInStore::OnStart() {
    const Ref<BundleDataBilling> billing = BundleDataBilling::Current();
    if (!billing || !billing->UseStandInStore) return;
    Store::Install(this);
    for (const GoodsController::Product& product : GoodsController::BundlesList()) {
        IGoodsBundle& bundle = *GoodsController::GetByID(product.shopTag);
        bundle.SetCurrency(StandInCurrency);
        bundle.SetPriceText(fmt::format("${:.2f}", bundle.GetPrice()));
        bundle.SetCanPurchase(true);
    }
    StoreCatalogue::ReportLoaded(*this, StandInCurrency);
}

void StandInStore::BuyBundle(const std::string& id) { Store::Buy(*GoodsController::GetByID(id)); }

void StandInStore::Buy(const std::string& shopTag, Action<PurchaseResult> onResult) {
    const auto conclude = [this, shopTag, onResult](PurchaseResult result) {
        Start(Conclude(shopTag, result, onResult));
    };
    const Ref<GoodsData> goods = GoodsDatabase::GetByShopTag(shopTag);
    if (!goods || answer == Answer::Fail) return conclude(PurchaseResult::Failed);
    if (answer != Answer::Ask)
        return conclude(answer == Answer::Pay ? PurchaseResult::Paid : PurchaseResult::Cancelled);

    const Action<int> onButton(
        this, [conclude](int button) { conclude(button == 0 ? PurchaseResult::Paid : PurchaseResult::Cancelled); });
    const ItemList items = goods->GetItems();
    const std::string& about = goods->Description();
    const std::string notice = Language::Get("store_notice", {goods->GetPriceText()});
    Messages::ShowDialog({.title = goods->Title(),
                          .onResult = onButton,
                          .message = about.empty() ? notice : about + '\n' + notice,
                          .icons = {items.begin(), items.end()},
                          .buttons = {Language::Get("store_confirm")}});
}

Routine<> StandInStore::Conclude(std::string shopTag, PurchaseResult result, Action<PurchaseResult> onResult) {
    if (delay > 0) co_await RealSeconds(delay);
    if (result == PurchaseResult::Paid) {
        ReportPayment(shopTag, GoodsController::GetByID(shopTag)->GetPrice(), StandInCurrency);
    } else if (result == PurchaseResult::Failed) {
        Messages::Show(Language::Get("store_failed"), 2);
    }
    if (onResult) onResult(result);
}

}  // namespace Tolvar::SDK
