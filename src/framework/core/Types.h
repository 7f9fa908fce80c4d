#pragma once

namespace Tolvar::SDK {

/// Puts the classes of this folder on the list, so that data files can name them.
void RegisterCoreTypes();

}  // namespace Tolvar::SDK
