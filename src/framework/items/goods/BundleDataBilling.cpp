/*
 * Supplies the build-specific parts of selling: the suffix that turns a bundle id into a store
 * product id, and the link to the game's store page. Both depend on the running build, and the
 * link also on its platform.
 */
#include "items/goods/BundleDataBilling.h"

#include "core/config/BundleManager.h"
#include "core/config/CurrentBundle.h"
#include "engine/text/Utf8.h"

namespace Tolvar::SDK {

void BundleDataBilling::Describe(TypeBuilder<BundleDataBilling>& type) {
    type.Name("BundleDataBilling")
        .Base<BundleData>()
        .Field("MarketKey", &BundleDataBilling::MarketKey)
        .Field("CustomPaymentSuffix", &BundleDataBilling::CustomPaymentSuffix)
        .Field("UseStandInStore", &BundleDataBilling::UseStandInStore);
}

Ref<BundleDataBilling> BundleDataBilling::Current() { return BundleManager::GetData<BundleDataBilling>(); }

const std::string& BundleDataBilling::PaymentSuffix() const {
    // A suffix of nothing but whitespace counts as unset. Otherwise the suffix is returned as
    // entered, untrimmed.
    return Utf8::Trim(CustomPaymentSuffix).empty() ? Owner->BundleName : CustomPaymentSuffix;
}

std::string BundleDataBilling::StoreAppLink() {
    switch (CurrentBundle::platform()) {
        case PlatformType::AMAZON:
            return "amzn://apps/android?p=" + CurrentBundle::identifier();
        case PlatformType::BAZAAR:
            return "bazaar://details?id=" + CurrentBundle::identifier();
        case PlatformType::IOS:
            // Apple's store finds an app by its own key and not by the package id, so this link
            // needs the build's billing settings.
            return "itms-apps://apps.apple.com/app/id" + (Current() ? Current()->MarketKey : "");
        default:
            return "market://details?id=" + CurrentBundle::identifier();
    }
}

}  // namespace Tolvar::SDK
