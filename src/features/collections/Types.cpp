#include "collections/Types.h"

#include "progression/Types.h"

namespace Tolvar::SDK {

void RegisterCollectionsTypes() { RegisterProgressionTypes(); }

}  // namespace Tolvar::SDK
