/*
 * Declares the converters that a BoundValue can apply to an observable before a view shows it. The
 * answers of the small overrides steer BoundValue: CanConvertFromNull lets it go on without an
 * observable, and PrefersTypedView lets it skip Convert when the observable offers the right type.
 * For a view that accepts several types, CanConvertTo picks the first alternative that fits.
 * Convert then does the work on the boxed value.
 */
#pragma once

#include "core/data/Expression.h"
#include "gui/binding/BindingConverter.h"

namespace Tolvar::SDK {

/// Converts by the ordinary rules of Value.
class BindingCastConverter final : public BindingConverter {
public:
    static void Describe(TypeBuilder<BindingCastConverter>& type) { type.Base<BindingConverter>(); }

    bool CanConvertFrom(BoundType) const override { return true; }
    bool CanConvertTo(BoundType, BoundType) const override { return true; }
    // An observable that already offers the view's type is read without boxing. Convert handles
    // the rest.
    bool PrefersTypedView() const override { return true; }
    Value Convert(const IBindingDataType* data, BoundType target) const override;
};

/// Substitutes a sprite for a missing one.
class BindingDefaultSprite final : public BindingConverter {
public:
    static void Describe(TypeBuilder<BindingDefaultSprite>& type);

    bool CanConvertFrom(BoundType source) const override { return source == BoundType::Sprite; }
    bool CanConvertTo(BoundType, BoundType target) const override { return target == BoundType::Sprite; }
    // Without this, BoundValue would give up on a missing observable before Convert could supply
    // the sprite.
    bool CanConvertFromNull() const override { return true; }
    Value Convert(const IBindingDataType* data, BoundType target) const override;

private:
    Ref<Sprite> sprite;
};

/// Substitutes a stored value for a missing one.
class BindingDefaultValue final : public BindingConverter {
public:
    // Hides the type of the stored value, so that a single field can hold a number, a text, an
    // object or any other Value. Init picks the kind that suits the view.
    class IValueStore : public Counted {
    public:
        static void Describe(TypeBuilder<IValueStore>& type) { type.Name("IValueStore"); }
        virtual Value Get() const = 0;
    };
    template<class T>
    class Store final : public IValueStore {
    public:
        static void Describe(TypeBuilder<Store>& type) {
            // "ObjectStore" is the fallback, so a Store of any further type would get that name as
            // well and needs its own case here.
            type.Name(std::is_same_v<T, double>        ? "NumberStore"
                      : std::is_same_v<T, std::string> ? "StringStore"
                      : std::is_same_v<T, Value>       ? "CustomStore"
                                                       : "ObjectStore");
            type.template Base<IValueStore>().Field("value", &Store::value);
        }
        // An empty object reference comes out as none, which leaves the view with its default.
        Value Get() const override { return BoxData(value); }

        T value{};
    };
    using NumberStore = Store<double>;
    using StringStore = Store<std::string>;
    using ObjectStore = Store<Ref<Object>>;
    using CustomStore = Store<Value>;

    static void Describe(TypeBuilder<BindingDefaultValue>& type);

    bool CanConvertFrom(BoundType) const override { return true; }
    // The kinds must match exactly: an Int source doesn't fit a Float target, although both are
    // numbers.
    bool CanConvertTo(BoundType source, BoundType target) const override { return source == target; }
    bool CanConvertFromNull() const override { return true; }
    void Init(BoundType target) override;
    Value Convert(const IBindingDataType* data, BoundType target) const override;

private:
    // Empty until Init runs or the field is loaded. Convert then passes a missing value on as
    // none.
    Shared<IValueStore> store;
};

/// Gives whether there is anything to show. False, numbers below 0.5, blank text, empty lists and missing objects are
/// not defined.
class BindingDefinedConverter final : public BindingConverter {
public:
    static void Describe(TypeBuilder<BindingDefinedConverter>& type) { type.Base<BindingConverter>(); }
    // Gives the plain flag without a converter instance or a target type. A null observable gives
    // false.
    static bool Convert(const IBindingDataType* data);

    bool CanConvertFrom(BoundType) const override { return true; }
    bool CanConvertTo(BoundType source, BoundType target) const override;
    // A missing observable is a valid answer here, namely false, so the bound value counts as
    // readable.
    bool CanConvertFromNull() const override { return true; }
    Value Convert(const IBindingDataType* data, BoundType target) const override;
};

/// Passes a number through a formula of `x`.
class BindingExpressionConverter final : public BindingConverter {
public:
    static void Describe(TypeBuilder<BindingExpressionConverter>& type);

    bool CanConvertFrom(BoundType source) const override;
    // Source and target follow the same rule: both must be Int, Float or Double. Bool is refused
    // on either side.
    bool CanConvertTo(BoundType, BoundType target) const override { return CanConvertFrom(target); }
    Value Convert(const IBindingDataType* data, BoundType target) const override;

private:
    // The initial formula returns its input unchanged.
    Expression expression = "x";
};

/// Formats a number as text.
class BindingNumberToString final : public BindingConverter {
public:
    static void Describe(TypeBuilder<BindingNumberToString>& type);

    bool CanConvertFrom(BoundType source) const override;
    bool CanConvertTo(BoundType, BoundType target) const override { return target == BoundType::Text; }
    Value Convert(const IBindingDataType* data, BoundType target) const override;

private:
    // `hideOne` is tested first, then `shorten`; `format` matters only if neither applies.
    bool hideOne = false, shorten = true;
    std::string format;  // used without `shorten`, for example "N0"
};

}  // namespace Tolvar::SDK
