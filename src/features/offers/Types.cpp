#include "offers/Types.h"

#include "progression/Types.h"

namespace Tolvar::SDK {

void RegisterOffersTypes() { RegisterProgressionTypes(); }

}  // namespace Tolvar::SDK
