#include "entities/base/EntityID.h"

#include <fmt/format.h>

#include <stdexcept>

namespace Tolvar::SDK {

EntityID::EntityID(int localId, bool isDefault, bool isGlobal) {
    if (localId < 0 || localId > MaxLocalID) throw std::out_of_range(fmt::format("Maximum value is {}", MaxLocalID));
    packed = static_cast<uint16_t>(localId << 1 | (isDefault ? DefaultMask : 0) | (isGlobal ? GlobalMask : 0));
}

std::string EntityID::AsText() const {
    return fmt::format("Packed ID: {}. ID: {}. IsDefault: {}. IsGlobal: {}", packed, GetID(), GetDefault(),
                       GetGlobal());
}

}  // namespace Tolvar::SDK
