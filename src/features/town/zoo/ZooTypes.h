#pragma once

namespace Tolvar::SDK {

/// Registers the classes and start-up hooks of the zoo. It is part of RegisterTownTypes.
void RegisterZooTypes();

}  // namespace Tolvar::SDK
