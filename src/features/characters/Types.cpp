#include "characters/Types.h"

#include "progression/Types.h"

namespace Tolvar::SDK {

void RegisterCharactersTypes() { RegisterProgressionTypes(); }

}  // namespace Tolvar::SDK
