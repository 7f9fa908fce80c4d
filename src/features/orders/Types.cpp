#include "orders/Types.h"

#include "progression/Types.h"

namespace Tolvar::SDK {

void RegisterOrdersTypes() { RegisterProgressionTypes(); }

}  // namespace Tolvar::SDK
