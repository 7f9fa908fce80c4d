/*
 * Keeps one shared instance of each converter class that was asked for, and sorts a Value into the
 * kinds that converters distinguish.
 */
#include "gui/binding/BindingConverter.h"

#include <map>

#include "engine/drawing/Sprite.h"

namespace Tolvar::SDK {

namespace {

std::map<const Type*, Shared<BindingConverter>> defaultConverters;

}  // namespace

Shared<BindingConverter> BindingConverter::GetDefault(const Type& type) {
    // The lookup inserts an empty entry at the first request for a type. A class that isn't a
    // BindingConverter leaves it empty, so the caller gets an empty Shared.
    Shared<BindingConverter>& converter = defaultConverters[&type];
    if (!converter) converter = Shared(dynamic_cast<BindingConverter*>(type.MakeCounted().Get()));
    return converter;
}

void BindingConverter::Reset() { defaultConverters.clear(); }

BoundType BindingConverter::TypeOf(const Value& value) {
    switch (value.GetKind()) {
        case Value::Kind::None:
            return BoundType::None;
        case Value::Kind::Bool:
            return BoundType::Bool;
        case Value::Kind::Integer:
        // Signed and unsigned numbers share Int because BoundTypeOf also gives Int for every
        // integral type except bool.
        case Value::Kind::Unsigned:
            return BoundType::Int;
        case Value::Kind::Float:
            return BoundType::Float;
        case Value::Kind::Double:
            return BoundType::Double;
        case Value::Kind::Text:
            return BoundType::Text;
        case Value::Kind::Reference:
            return dynamic_cast<Sprite*>(value.Target()) != nullptr ? BoundType::Sprite : BoundType::Object;
        default:
            return BoundType::Other;
    }
}

}  // namespace Tolvar::SDK
