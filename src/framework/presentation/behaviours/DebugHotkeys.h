#pragma once

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

/// Marks the place of debugging keys in a scene. The game defines none, so it does nothing.
class DebugHotkeys final : public Component {};

}  // namespace Tolvar::SDK
