/*
 * Registers the core classes that are used by type, from delays and conditions to the
 * configuration assets, in a single call. A new class of this kind needs an include and a line
 * here.
 */
#include "core/Types.h"

#include "core/config/DataManager.h"
#include "core/data/General.h"
#include "core/runtime/ActionTrigger.h"
#include "core/runtime/Clocks.h"
#include "core/runtime/ConditionComposites.h"
#include "core/runtime/Delay.h"
#include "core/runtime/OnCondition.h"

namespace Tolvar::SDK {

void RegisterCoreTypes() {
    Type::Register<Delay>();
    Type::Register<Clocks>();
    Type::Register<ConditionList>();
    Type::Register<ConditionNot>();
    Type::Register<ConditionDelay>();
    Type::Register<OnCondition>();
    Type::Register<ActionTriggerTimePeriod>();
    Type::Register<DataManager>();
    Type::Register<General>();
}

}  // namespace Tolvar::SDK
