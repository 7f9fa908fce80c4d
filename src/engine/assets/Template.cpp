/*
 * Builds an inactive copy, places it, and only then gives it the root's active state.
 */
#include "engine/assets/Template.h"

namespace Engine {

void Template::Describe(TypeBuilder<Template>& type) { type.Base<Asset>(); }

SceneObject& Template::Spawn(const Place& place) const {
    SceneObject& copy = Build(place.parent);
    place.Put(copy);
    copy.SetActive(root->IsActive());
    return copy;
}

}  // namespace Engine
