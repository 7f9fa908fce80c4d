#pragma once

#include <string>

#include "core/Core.h"

namespace Tolvar::SDK {

/// Implemented by targets of the avatar that choose which work animation it plays on them.
class IInteractionTagProvider {
public:
    virtual ~IInteractionTagProvider() = default;
    /// Returns the name of the kind of work, or an empty string for the default animation.
    virtual std::string InteractionTag() const = 0;
};

}  // namespace Tolvar::SDK
