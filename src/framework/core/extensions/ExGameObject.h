#pragma once

#include <string>
#include <string_view>

#include "core/Core.h"
#include "engine/scene/SceneObject.h"

namespace Tolvar::SDK {

namespace ExComponent {
/// Copies the declared fields. Returns `target`, or none if the two aren't of exactly the same class.
Ref<Component> CopyValues(Component& target, const Component& source);
}  // namespace ExComponent

namespace ExGameObject {
/// Adds a component with the class and the values of `model`.
template<std::derived_from<Component> T>
T& AddComponent(SceneObject& object, const T& model) {
    return static_cast<T&>(*ExComponent::CopyValues(object.Add(model.GetType()), model));
}
/// Returns the first active object with this name, searching `root` and then its descendants depth first.
Ref<SceneObject> FindChildGameObject(SceneObject& root, std::string_view name);
/// Returns the names from the root down, as in "Root.Panel.Button", or an empty string for null.
std::string NameInHierarchy(const SceneObject* object);
}  // namespace ExGameObject

}  // namespace Tolvar::SDK
