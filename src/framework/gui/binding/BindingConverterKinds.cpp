/*
 * Implements the conversions that run between an observable and the view that shows it. The
 * Convert methods work on the boxed value, where a null observable looks the same as one that
 * holds none. CastTo then brings a result to the type of the view, and a result of none makes
 * BoundValue use the default of that type. Substitutes for missing values are chosen here too,
 * before that fallback applies.
 */
#include "gui/binding/BindingConverterKinds.h"

#include "core/data/NumberShortener.h"
#include "engine/drawing/Sprite.h"
#include "engine/log/Log.h"
#include "engine/text/Format.h"
#include "engine/text/Utf8.h"
#include "gui/binding/BDList.h"
#include "gui/binding/BDValues.h"

namespace Tolvar::SDK {

namespace {

// Relies on the order of BoundType, where Int, Float and Double are neighbours. A kind inserted
// between them would count as a number; Bool stands before them and doesn't.
bool IsNumeric(BoundType type) { return type >= BoundType::Int && type <= BoundType::Double; }

Value BoxedOrNone(const IBindingDataType* data) { return data != nullptr ? data->Boxed() : Value(); }

template<class T>
Value CastOrNone(const Value& value) {
    // The optional keeps a failed cast apart from a real zero or false, which must reach the view
    // as a value.
    const std::optional<T> cast = value.TryTo<T>();
    return cast ? Value(*cast) : Value();
}

/// Returns none if the value can't be converted.
Value CastTo(const Value& value, BoundType target) {
    switch (target) {
        case BoundType::Bool:
            return CastOrNone<bool>(value);
        case BoundType::Int:
            return CastOrNone<int>(value);
        case BoundType::Float:
            return CastOrNone<float>(value);
        case BoundType::Double:
            return CastOrNone<double>(value);
        case BoundType::Text:
            return DisplayText(value);
        case BoundType::Sprite:
        case BoundType::Object:
            // Only the presence of a target is checked, not its class. A value without one becomes
            // none, so the view gets an empty reference.
            return value.Target() != nullptr ? value : Value();
        default:
            return value;
    }
}

}  // namespace

Value BindingCastConverter::Convert(const IBindingDataType* data, BoundType target) const {
    return CastTo(BoxedOrNone(data), target);
}

void BindingDefaultSprite::Describe(TypeBuilder<BindingDefaultSprite>& type) {
    type.Base<BindingConverter>().Field("sprite", &BindingDefaultSprite::sprite);
}

Value BindingDefaultSprite::Convert(const IBindingDataType* data, BoundType) const {
    const Value value = BoxedOrNone(data);
    // With no sprite set, BoxData gives none again and the view gets an empty reference.
    return value.IsNone() ? BoxData(sprite) : value;
}

void BindingDefaultValue::Describe(TypeBuilder<BindingDefaultValue>& type) {
    type.Base<BindingConverter>().Field("store", &BindingDefaultValue::store);
}

void BindingDefaultValue::Init(BoundType target) {
    // Flags share the number store, since Convert casts the stored number to the target. Init
    // replaces the whole store, so a value set before it is lost.
    if (target == BoundType::Bool || IsNumeric(target)) {
        store = MakeShared<NumberStore>();
    } else if (target == BoundType::Text) {
        store = MakeShared<StringStore>();
    } else if (target == BoundType::Sprite || target == BoundType::Object) {
        store = MakeShared<ObjectStore>();
    } else {
        store = MakeShared<CustomStore>();
    }
}

Value BindingDefaultValue::Convert(const IBindingDataType* data, BoundType target) const {
    const Value value = BoxedOrNone(data);
    // Only the substitute is cast. A value that is present goes to the view unchanged, and without
    // a store a missing one stays none.
    return value.IsNone() && store ? CastTo(store->Get(), target) : value;
}

bool BindingDefinedConverter::Convert(const IBindingDataType* data) {
    // An observable that offers a bool decides for itself, before its boxed value is examined.
    if (const std::optional<bool> flag = ReadAs<bool>(data)) return *flag;
    const Value value = BoxedOrNone(data);
    if (TypeOf(value) == BoundType::Bool) return value.To<bool>();
    if (TypeOf(value) == BoundType::Text) return !Utf8::Trim(value.Text()).empty();
    // 0.5 is defined, while 0.49 and -3 aren't: the sign isn't dropped.
    if (value.IsNumber()) return value.To<double>() >= 0.5;
    if (const auto elements = ElementsOf(value)) return !elements->empty();
    return !value.IsNone();
}

bool BindingDefinedConverter::CanConvertTo(BoundType, BoundType target) const {
    return target == BoundType::Bool || IsNumeric(target);
}

Value BindingDefinedConverter::Convert(const IBindingDataType* data, BoundType target) const {
    // The flag is cast to the view's type, so a numeric view gets 1 or 0. False is a real result
    // and causes no warning; only a failed cast does.
    const Value result = CastTo(Convert(data), target);
    if (result.IsNone()) Log::Warning("Failed to convert binding value for {}", DisplayText(BoxedOrNone(data)));
    return result;
}

void BindingExpressionConverter::Describe(TypeBuilder<BindingExpressionConverter>& type) {
    type.Base<BindingConverter>().Field("Expression", &BindingExpressionConverter::expression);
}

bool BindingExpressionConverter::CanConvertFrom(BoundType source) const { return IsNumeric(source); }

Value BindingExpressionConverter::Convert(const IBindingDataType* data, BoundType target) const {
    const std::optional<double> x = BoxedOrNone(data).TryTo<double>();
    // The formula runs only if the value can be read as a double. Otherwise the result is none and
    // the view shows its default.
    return x ? CastTo(expression.Evaluate({{"x", *x}}), target) : Value();
}

void BindingNumberToString::Describe(TypeBuilder<BindingNumberToString>& type) {
    type.Base<BindingConverter>()
        .Field("hideOne", &BindingNumberToString::hideOne)
        .Field("shorten", &BindingNumberToString::shorten)
        .Field("format", &BindingNumberToString::format);
}

bool BindingNumberToString::CanConvertFrom(BoundType source) const { return IsNumeric(source); }

Value BindingNumberToString::Convert(const IBindingDataType* data, BoundType target) const {
    const Value value = BoxedOrNone(data);
    if (value.IsNone()) return {};
    const auto number = value.To<double>();
    std::string text;
    // The tolerance absorbs rounding: 1.005 is hidden, 1.02 is shown. This test comes before the
    // formatting, so it applies with and without `shorten`. The result is a space, not an empty
    // string.
    if (hideOne && std::abs(number - 1) < 0.01) {
        text = " ";
    } else if (shorten) {
        text = ToStringShortened(number);
    } else {
        FormatArgument(number).AppendTo(text, format);
    }
    return CastTo(text, target);
}

}  // namespace Tolvar::SDK
