#include "land/Types.h"

#include "progression/Types.h"

namespace Tolvar::SDK {

void RegisterLandTypes() { RegisterProgressionTypes(); }

}  // namespace Tolvar::SDK
