#include "town/Types.h"

#include "characters/Types.h"
#include "construction/Types.h"
#include "gathering/Types.h"
#include "land/Types.h"
#include "orders/Types.h"

namespace Tolvar::SDK {

void RegisterTownTypes() {
    RegisterLandTypes();
    RegisterConstructionTypes();
    RegisterGatheringTypes();
    RegisterOrdersTypes();
    RegisterCharactersTypes();
}

}  // namespace Tolvar::SDK
