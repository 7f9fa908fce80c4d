/*
 * Provides the registration function for presentation types, which registers none.
 */
#include "presentation/Types.h"

#include "engine/types/Type.h"

namespace Tolvar::SDK {

void RegisterPresentationTypes() {}

}  // namespace Tolvar::SDK
