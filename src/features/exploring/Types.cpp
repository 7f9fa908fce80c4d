#include "exploring/Types.h"

#include "characters/Types.h"
#include "construction/Types.h"
#include "gathering/Types.h"
#include "land/Types.h"

namespace Tolvar::SDK {

void RegisterExploringTypes() {
    RegisterLandTypes();
    RegisterConstructionTypes();
    RegisterGatheringTypes();
    RegisterCharactersTypes();
}

}  // namespace Tolvar::SDK
