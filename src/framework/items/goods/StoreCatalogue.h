#pragma once

#include <string>

#include "core/Core.h"
#include "engine/events/Event.h"
#include "engine/objects/Object.h"

namespace Tolvar::SDK {

/// Reports whether the app store has delivered its prices, and in which currency.
class StoreCatalogue {
public:
    static inline constinit StaticEvent<> OnLoaded;

    static bool IsLoaded() { return static_cast<bool>(source); }
    /// Returns the currency code of the prices, or an empty string until the catalogue has loaded.
    static std::string CurrencyCode() { return IsLoaded() ? currency : ""; }

    /// Called by a store once its prices are known. The catalogue counts as loaded for as long as `store` lives.
    static void ReportLoaded(Object& store, std::string currencyCode) {
        source = &store;
        currency = std::move(currencyCode);
        OnLoaded.RaiseAndLog("Store catalogue: ");
    }

private:
    static inline constinit Ref<Object> source;
    static inline std::string currency;
};

}  // namespace Tolvar::SDK
