#pragma once

#include <variant>

#include "engine/scene/Component.h"
#include "gui/binding/BindingConverter.h"

namespace Tolvar::SDK {

/// A connection to one observable of a view model. It resolves its key path at the first read and then listens to the
/// observable until it is released.
///
/// A key path names a property of the owner ("Price") and may continue with properties of that observable
/// ("Price/Icon"). Without an owner, the nearest component around the view that has the first property is used.
class IBoundValue : public Tracked {
public:
    static void Describe(TypeBuilder<IBoundValue>& type);

    /// Changes the settings and releases the observable that was found with the old ones.
    void Set(Ref<Component> newOwner, std::string newKey, Shared<BindingConverter> newConverter = {});
    /// Sets the object from which the search for an omitted owner goes upwards.
    void SetView(SceneObject& object);

    Ref<Component> Owner() const;
    const std::string& Key() const { return key; }
    const Shared<BindingConverter>& Converter() const { return converter; }

    /// Returns the observable, or null if the key path leads nowhere.
    IBindingDataType* BindingData();
    bool IsBound() { return !key.empty() && BindingData() != nullptr; }
    /// Returns false if the converter gives a value even without an observable.
    bool RequireBinding() const { return !converter || !converter->CanConvertFromNull(); }
    /// Returns whether the observable's current value can be read as the type that the view shows.
    virtual bool CanRead() = 0;
    /// Stops listening. The next read resolves the key path again.
    void Release() { SetBindingData(nullptr); }

    Event<> OnValueChanged;
    /// Raised with the previous and the new observable, either of which may be null.
    Event<IBindingDataType*, IBindingDataType*> OnBindingChanged;

private:
    void SetBindingData(IBindingDataType* data);
    void InvokeOnValueChanged() { OnValueChanged.Raise(); }

    Ref<Component> owner;
    std::string key;
    Shared<BindingConverter> converter;

    Ref<SceneObject> view;
    Ref<IBindingDataType> bindingData;
};

/// A bound value that is read as a TValue. For a std::variant, the first alternative that the observable offers is
/// used. As a field it is written `{"owner": "#window", "path": "Progress", "converter": {...}}`.
template<class TValue>
class BoundValue final : public IBoundValue {
public:
    static void Describe(TypeBuilder<BoundValue>& type) { type.template Base<IBoundValue>(); }

    /// Returns the converted value, or nothing if it can't be read. Failures aren't logged.
    std::optional<TValue> TryGetValue() {
        try {
            const IBindingDataType* data = BindingData();
            if (data == nullptr && RequireBinding()) return std::nullopt;
            return Read(data, std::type_identity<TValue>());
        } catch (const std::exception&) {
            return std::nullopt;
        }
    }
    TValue GetOrDefault(TValue otherwise) { return TryGetValue().value_or(std::move(otherwise)); }
    TValue Value() { return GetOrDefault({}); }
    bool CanRead() override { return TryGetValue().has_value(); }

private:
    template<class T>
    std::optional<T> Read(const IBindingDataType* data, std::type_identity<T>) const {
        if (!Converter()) return ReadDirectly<T>(data);
        if (Converter()->PrefersTypedView()) {
            if (std::optional<T> direct = ReadAs<T>(data)) return direct;
        }
        const Engine::Value converted = Converter()->Convert(data, BoundTypeOf<T>);
        return converted.IsNone() ? T() : UnboxData<T>(converted);
    }

    template<class... Members>
    std::optional<TValue> Read(const IBindingDataType* data, std::type_identity<std::variant<Members...>>) const {
        std::optional<TValue> result;
        (void)((result = ReadMember<Members>(data)) || ...);
        return result.value_or(TValue());
    }

    template<class T>
    std::optional<T> ReadMember(const IBindingDataType* data) const {
        if (!Converter() || Converter()->PrefersTypedView()) return ReadDirectly<T>(data);
        const BoundType source = data != nullptr ? BindingConverter::TypeOf(data->Boxed()) : BoundType::None;
        return Converter()->CanConvertTo(source, BoundTypeOf<T>) ? Read(data, std::type_identity<T>()) : std::nullopt;
    }

    template<class T>
    static std::optional<T> ReadDirectly(const IBindingDataType* data) {
        if (std::optional<T> direct = ReadAs<T>(data)) return direct;
        return UnboxData<T>(data->Boxed());
    }
};

}  // namespace Tolvar::SDK
