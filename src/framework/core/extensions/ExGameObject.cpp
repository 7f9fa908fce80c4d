/*
 * Copies values between components and walks the object tree recursively, downwards to find a name
 * and upwards to build a path.
 */
#include "core/extensions/ExGameObject.h"

#include "engine/types/Copier.h"

namespace Tolvar::SDK {

Ref<Component> ExComponent::CopyValues(Component& target, const Component& source) {
    if (&target.GetType() != &source.GetType()) return nullptr;
    Copier copier;
    copier.CopyFields(source, target);
    // Finish precedes OnFilled so that the component is notified only after the copying is
    // complete.
    copier.Finish();
    target.OnFilled();
    return &target;
}

Ref<SceneObject> ExGameObject::FindChildGameObject(SceneObject& root, std::string_view name) {
    // An inactive object ends the search of its whole branch, even if its own name matches.
    if (!root.IsActiveInScene()) return nullptr;
    if (root.Name() == name) return &root;
    for (SceneObject* child : root.Children()) {
        if (const Ref<SceneObject> found = FindChildGameObject(*child, name)) return found;
    }
    return nullptr;
}

std::string ExGameObject::NameInHierarchy(const SceneObject* object) {
    if (object == nullptr) return {};
    return object->Parent() != nullptr ? NameInHierarchy(object->Parent()) + '.' + object->Name() : object->Name();
}

}  // namespace Tolvar::SDK
