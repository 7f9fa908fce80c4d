#pragma once

#include "engine/types/Type.h"
#include "engine/values/ValueMap.h"

namespace Engine {

/// Fills the declared fields that occur in `stored`, then calls OnFilled. The members "type" and "key" are reserved for
/// the class and the object's name. Errors are reported and the remaining fields are still filled.
void ReadFields(Tracked& object, const ValueMap& stored, FieldContext& context);

enum class Defaults { Written, Omitted };
/// Returns the declared fields by name. Defaults::Omitted leaves out those that have their default value.
Shared<ValueMap> WriteFields(const Tracked& object, FieldContext& context, Defaults defaults = Defaults::Written);

}  // namespace Engine
