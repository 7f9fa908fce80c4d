#pragma once

namespace Tolvar::SDK {

/// Registers the classes of this library, so that data files can name them.
void RegisterCoreTypes();

}  // namespace Tolvar::SDK
