/*
 * Builds the message for a combined refusal: flags 6 give 6 & -6 = 2, hence
 * `FailInsufficientLevel`.
 */
#include "entities/shop/CanBuyInfo.h"

#include "engine/types/Enumeration.h"

namespace Tolvar::SDK {

CanBuyInfo::CanBuyInfo(CanBuyResult result) : Type(result) {
    const int bits = static_cast<int>(result);
    Message = Enumeration::Of<CanBuyResult>().NameOf(bits & -bits);
}

}  // namespace Tolvar::SDK
