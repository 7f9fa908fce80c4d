#pragma once

#include "core/Core.h"

namespace Tolvar::SDK::ItemEvents {

/// Start-up hook, after the first scene: reports what players pay gems for.
void SubscribeEvents();

}  // namespace Tolvar::SDK::ItemEvents
