#pragma once

#include <typeinfo>

#include "engine/events/Event.h"
#include "gui/binding/BoxedData.h"

namespace Tolvar::SDK {

/// An observable value of any type. A view model holds its observables as members and declares each one with
/// `TypeBuilder::Property`, so that the views in its layout can find it by name. See content/docs/bindings.md.
class IBindingDataType : public Tracked {
public:
    IBindingDataType() = default;
    IBindingDataType(const IBindingDataType&) = delete;
    IBindingDataType& operator=(const IBindingDataType&) = delete;

    Event<> OnChanged;
    /// Returns whether anything listens, which usually means that a view is showing the value.
    bool IsBound() const { return !OnChanged.IsEmpty(); }
    /// Raises OnChanged although the value is the same.
    virtual void Refresh() = 0;

    virtual Value Boxed() const = 0;
    /// Throws std::bad_cast if `boxed` holds another type.
    virtual void SetBoxed(const Value& boxed) = 0;

protected:
    template<class T>
    static T Unboxed(const Value& boxed) {
        std::optional<T> unboxed = UnboxData<T>(boxed);
        if (!unboxed) throw std::bad_cast();
        return *std::move(unboxed);
    }
};

/// Access to an observable as a T. An observable may offer several types, so that views need no converter for them.
template<class T>
class IBindingDataTypeOf {
public:
    virtual void Read(T& result) const = 0;
    virtual void Write(const T& newValue) = 0;

protected:
    ~IBindingDataTypeOf() = default;
};

/// Returns the value of `data` as a T, or nothing if it doesn't offer that type.
template<class T>
std::optional<T> ReadAs(const IBindingDataType* data) {
    const auto* view = dynamic_cast<const IBindingDataTypeOf<T>*>(data);
    if (view == nullptr) return std::nullopt;
    T result{};
    view->Read(result);
    return result;
}

/// An observable T. Every write raises OnChanged, even if the value is the same.
template<class T>
class BindingDataType : public IBindingDataType, public IBindingDataTypeOf<T> {
public:
    BindingDataType() = default;
    explicit BindingDataType(T initial) : value(std::move(initial)) {}

    const T& Value() const { return value; }
    virtual void SetValue(T newValue) {
        value = std::move(newValue);
        OnChanged.Raise();
    }
    void Refresh() override { SetValue(value); }

    Engine::Value Boxed() const override { return BoxData(value); }
    void SetBoxed(const Engine::Value& boxed) override { SetValue(Unboxed<T>(boxed)); }

protected:
    void Read(T& result) const final { result = value; }
    void Write(const T& newValue) final { SetValue(newValue); }

private:
    T value{};
};

}  // namespace Tolvar::SDK
