#pragma once

#include "core/Core.h"

/// Shows what producers have ready in bubbles above them; a tap on one collects that item.
namespace Tolvar::SDK::FactoryBubbleCreator {

/// Start-up hook, after the first scene.
void Init();

}  // namespace Tolvar::SDK::FactoryBubbleCreator
