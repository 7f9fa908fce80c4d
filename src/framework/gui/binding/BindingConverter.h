#pragma once

#include "engine/types/Type.h"
#include "gui/binding/BindingDataType.h"

namespace Engine {
class Sprite;
}

namespace Tolvar::SDK {

/// The types that converters distinguish.
enum class BoundType { None, Bool, Int, Float, Double, Text, Sprite, Object, Other };

template<class T>
inline constexpr BoundType BoundTypeOf = std::is_same_v<T, bool>          ? BoundType::Bool
                                         : std::is_integral_v<T>          ? BoundType::Int
                                         : std::is_same_v<T, float>       ? BoundType::Float
                                         : std::is_same_v<T, double>      ? BoundType::Double
                                         : std::is_same_v<T, std::string> ? BoundType::Text
                                         : std::is_same_v<T, Ref<Sprite>> ? BoundType::Sprite
                                         : IsObjectHolder<T>              ? BoundType::Object
                                                                          : BoundType::Other;

/// Converts the value of an observable to the type that a view shows.
class BindingConverter : public Counted {
public:
    static void Describe(TypeBuilder<BindingConverter>& type) { type.Name("BindingConverter"); }
    /// Returns the shared instance of a converter class, with its default settings.
    static Shared<BindingConverter> GetDefault(const Type& type);
    static void Reset();
    static BoundType TypeOf(const Value& value);

    virtual bool CanConvertFrom(BoundType source) const = 0;
    virtual bool CanConvertTo(BoundType source, BoundType target) const = 0;
    /// Returns whether the converter gives a value even without an observable.
    virtual bool CanConvertFromNull() const { return false; }
    /// Returns whether an observable that offers the view's type is read directly, without Convert.
    virtual bool PrefersTypedView() const { return false; }
    /// Resets the settings to suit views of `target`.
    virtual void Init(BoundType /*target*/) {}
    /// Returns the converted value; none stands for the default of `target`.
    virtual Value Convert(const IBindingDataType* data, BoundType target) const = 0;
};

}  // namespace Tolvar::SDK
