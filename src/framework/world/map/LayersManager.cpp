/*
 * Looks up layers by name on each call and turns their indices into one-bit masks. A name that
 * isn't found gives the default layer.
 */
#include "world/map/LayersManager.h"

#include "engine/scene/Layers.h"
#include "engine/scene/SceneObject.h"

namespace Tolvar::SDK {

int LayersManager::clickableLayer() { return Layers::Find("Clickable").value_or(SceneObject::DefaultLayer); }
int LayersManager::areaLayer() { return Layers::Find("Area").value_or(SceneObject::DefaultLayer); }
int LayersManager::clickerLayer() { return Layers::Find("Clicker").value_or(SceneObject::DefaultLayer); }

uint32_t LayersManager::clickable() { return 1u << clickableLayer(); }
uint32_t LayersManager::area() { return 1u << areaLayer(); }
uint32_t LayersManager::clicker() { return 1u << clickerLayer(); }

bool LayersManager::IsInLayerMask(const SceneObject* object, uint32_t mask) {
    // Moves the bit of the object's layer to position 0: an object on layer 3 matches mask 8.
    return object != nullptr && (mask >> object->Layer() & 1) != 0;
}

}  // namespace Tolvar::SDK
