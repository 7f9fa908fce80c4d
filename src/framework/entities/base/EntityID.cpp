/*
 * Builds an id by chaining the setters from zero, and formats ids as text.
 */
#include "entities/base/EntityID.h"

#include <fmt/format.h>

namespace Tolvar::SDK {

// A negative localId turns into a huge unsigned value and throws too. Local id 5 with only
// isDefault set gives 5 << 1 | 1, which is 11.
EntityID::EntityID(int localId, Flags flags)
    : EntityID(EntityID().SetID(localId).SetDefault(flags.isDefault).SetGlobal(flags.isGlobal)) {}

std::string EntityID::AsText() const {
    return fmt::format("Packed ID: {}. ID: {}. IsDefault: {}. IsGlobal: {}", packed, GetID(), GetDefault(),
                       GetGlobal());
}

std::string EntityID::AsBinary() const { return fmt::format("{:b}", packed); }

}  // namespace Tolvar::SDK
