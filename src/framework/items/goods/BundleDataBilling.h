#pragma once

#include "core/config/Bundle.h"

namespace Tolvar::SDK {

/// The billing settings of one build.
class BundleDataBilling final : public BundleData {
public:
    static void Describe(TypeBuilder<BundleDataBilling>& type);

    std::string MarketKey;  // the game's key in the iOS store
    std::string CustomPaymentSuffix;
    bool UseStandInStore = false;

    /// Returns the settings of the running build, or none if it has none.
    static Ref<BundleDataBilling> Current();
    /// Returns what follows a bundle's id in its shop tag: the custom suffix, or else the build's package id.
    const std::string& PaymentSuffix() const;
    /// Returns the link to the game's page in the store of the running platform.
    static std::string StoreAppLink();
};

}  // namespace Tolvar::SDK
