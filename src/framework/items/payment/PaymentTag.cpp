/*
 * Builds payment keys: prefix "shop" with tag "building" gives "shop_building", while a
 * whitespace-only prefix counts as none.
 */
#include "items/payment/PaymentTag.h"

#include "core/Core.h"

namespace Tolvar::SDK {

std::string PaymentTag::GetTag(std::string_view prefix) const {
    const bool isBlank = prefix.find_first_not_of(" \t\r\n") == std::string_view::npos;
    return isBlank ? tag : std::string(prefix) + "_" + tag;
}

}  // namespace Tolvar::SDK
