#pragma once

#include "engine/types/Type.h"
#include "engine/values/ValueMap.h"

namespace Engine {

/// Fills the declared fields that are there and leaves the others as they are, then tells the object. The members
/// "type" and "key" name its class and the object itself. Mistakes are reported; the rest is filled all the same.
void ReadFields(Tracked& object, const ValueMap& stored, FieldContext& context);

enum class Defaults { Written, Omitted };
/// The declared fields by their names; on request without those that are as the constructor leaves them.
Shared<ValueMap> WriteFields(const Tracked& object, FieldContext& context, Defaults defaults = Defaults::Written);

}  // namespace Engine
