#include "units/Types.h"

#include "engine/types/Type.h"
#include "entities/Types.h"
#include "units/appearance/UnitAppearance2D.h"
#include "units/walking/Unit.h"
#include "units/walking/UnitPathPosition.h"

namespace Tolvar::SDK {

void RegisterUnitTypes() {
    RegisterEntityTypes();
    Type::Register<Unit>();
    Type::Register<UnitAppearance2D>();
    Type::Register<UnitAppearance2DCar>();
    Type::Register<UnitAppearanceConfig>();
    Type::Register<UnitPath>();
    Type::Register<UnitPathMono>();
    Type::Register<UnitPathPosition>();
}

}  // namespace Tolvar::SDK
