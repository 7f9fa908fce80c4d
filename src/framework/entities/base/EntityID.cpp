#include "entities/base/EntityID.h"

#include <fmt/format.h>

#include <stdexcept>

namespace Tolvar::SDK {

EntityID::EntityID(int localId, Flags flags) {
    if (localId < 0 || localId > MaxLocalID) throw std::out_of_range(fmt::format("Maximum value is {}", MaxLocalID));
    packed =
        static_cast<uint16_t>(localId << 1 | (flags.isDefault ? DefaultMask : 0) | (flags.isGlobal ? GlobalMask : 0));
}

std::string EntityID::AsText() const {
    return fmt::format("Packed ID: {}. ID: {}. IsDefault: {}. IsGlobal: {}", packed, GetID(), GetDefault(),
                       GetGlobal());
}

}  // namespace Tolvar::SDK
