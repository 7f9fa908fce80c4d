#pragma once

#include "core/Core.h"

/// Shows a bubble above a producer for each finished product. Tapping a bubble collects that item.
namespace Tolvar::SDK::FactoryBubbleCreator {

/// Start-up hook; runs after the first scene has loaded.
void Init();

}  // namespace Tolvar::SDK::FactoryBubbleCreator
