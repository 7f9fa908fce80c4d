#include "gathering/Types.h"

#include "progression/Types.h"

namespace Tolvar::SDK {

void RegisterGatheringTypes() { RegisterProgressionTypes(); }

}  // namespace Tolvar::SDK
