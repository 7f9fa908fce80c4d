/*
 * Moves an object's declared fields to and from a map of values, using the field list of its exact
 * type. Defaults aren't declared anywhere: they are read from a newly made instance.
 */
#include "engine/types/Fields.h"

#include <memory>

namespace Engine {

void ReadFields(Tracked& object, const ValueMap& stored, FieldContext& context) {
    Field::ReadAll(Type::Of(object).Fields(), &object, stored, context);
    object.OnFilled();
}

Shared<ValueMap> WriteFields(const Tracked& object, FieldContext& context, Defaults defaults) {
    const Type& type = Type::Of(object);
    Shared<ValueMap> stored = Field::WriteAll(type.Fields(), &object, context);
    if (defaults == Defaults::Written) return stored;
    // At most one of these two is set, depending on whether the class is an Object or Counted. An
    // abstract class gives neither, and then all fields are kept.
    const std::unique_ptr<Object> freshObject(type.Make());
    const Shared<Counted> freshCounted = type.MakeCounted();
    const Tracked* fresh = freshObject ? static_cast<Tracked*>(freshObject.get()) : freshCounted.Get();
    if (fresh == nullptr) return stored;
    for (const auto& [name, value] : *Field::WriteAll(type.Fields(), fresh, context)) {
        if (value == stored->Get(name)) stored->Remove(name);
    }
    return stored;
}

}  // namespace Engine
