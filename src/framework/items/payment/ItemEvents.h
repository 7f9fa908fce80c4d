#pragma once

#include "core/Core.h"

namespace Tolvar::SDK::ItemEvents {

/// Start-up hook, run after the first scene. Reports gem spending to the statistics service.
void SubscribeEvents();

}  // namespace Tolvar::SDK::ItemEvents
