#pragma once

#include <optional>

#include "core/Core.h"
#include "engine/math/Math.h"

namespace Tolvar::SDK {

/// Something that may have a door, where characters prefer to stand when they visit it.
class IGotEntrance {
public:
    virtual ~IGotEntrance() = default;
    virtual std::optional<Vec3> Entrance() const = 0;
};

}  // namespace Tolvar::SDK
