#pragma once

namespace Tolvar::SDK {

/// Registers the classes, start-up hooks and resets of this library and of those below it.
void RegisterTownTypes();

}  // namespace Tolvar::SDK
