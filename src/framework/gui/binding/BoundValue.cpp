/*
 * Finds the observable behind a key path at the first read, keeps it and passes its changes on as
 * OnValueChanged. Every swap of the observable goes through SetBindingData, which keeps the stored
 * reference and the subscription in step.
 */
#include "gui/binding/BoundValue.h"

#include "engine/scene/SceneObject.h"

namespace Tolvar::SDK {

// The key path is stored as "path", because "key" names the component itself in content files.
void IBoundValue::Describe(TypeBuilder<IBoundValue>& type) {
    type.Field("owner", &IBoundValue::owner)
        .Field("path", &IBoundValue::key)
        .Field("converter", &IBoundValue::converter);
}

void IBoundValue::Set(Ref<Component> newOwner, std::string newKey, Shared<BindingConverter> newConverter) {
    // The check avoids raising OnBindingChanged when nothing was bound.
    if (bindingData) Release();
    owner = newOwner;
    key = std::move(newKey);
    converter = std::move(newConverter);
}

void IBoundValue::SetView(SceneObject& object) { view = &object; }

Ref<Component> IBoundValue::Owner() const {
    // An owner that was set ends the search here; only an omitted one is looked up from the view.
    if (owner.Id() != 0) return owner;
    const std::string_view first = std::string_view(key).substr(0, key.find('/'));
    for (const SceneObject* object = view.Get(); object != nullptr; object = object->Parent()) {
        for (Component* component : object->Components()) {
            if (component->GetType().FindProperty(first) != nullptr) return component;
        }
    }
    return nullptr;
}

IBindingDataType* IBoundValue::BindingData() {
    if (bindingData) return bindingData.Get();
    Tracked* current = Owner().Get();
    for (size_t begin = 0; current != nullptr;) {
        // For "Price/Icon", the first round reads "Price" (0 to 5) and goes on at 6. The second
        // finds no slash, so the rest, "Icon", is the observable to bind. Only this last one is
        // listened to.
        const size_t end = key.find('/', begin);
        const Property* property = Type::Of(*current).FindProperty(std::string_view(key).substr(begin, end - begin));
        if (property == nullptr) break;
        auto* found = dynamic_cast<IBindingDataType*>(property->Read(*current).Target());
        if (end == std::string::npos) {
            SetBindingData(found);
            break;
        }
        current = found;
        begin = end + 1;
    }
    return bindingData.Get();
}

void IBoundValue::SetBindingData(IBindingDataType* data) {
    IBindingDataType* previous = bindingData.Get();
    if (previous != nullptr) previous->OnChanged.Remove<&IBoundValue::InvokeOnValueChanged>(this);
    bindingData = data;
    if (data != nullptr) data->OnChanged.Add<&IBoundValue::InvokeOnValueChanged>(this);
    // Raised last, so that handlers which read the value already get the new observable.
    OnBindingChanged.Raise(previous, data);
}

}  // namespace Tolvar::SDK
