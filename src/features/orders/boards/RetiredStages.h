#pragma once

#include "progression/stages/TutorialStage.h"

namespace Tolvar::SDK {

/// Registers the transport stages that old content may still contain. Each logs an error that asks the designers to
/// remove it, and completes.
void RegisterRetiredTransportStages();

}  // namespace Tolvar::SDK
