#pragma once

#include "engine/scene/SceneObject.h"

namespace Engine {

namespace Gpu {
class Pass;
}
class Camera;

/// Everything that cameras see: sprites, meshes, particles, tile maps, canvases. One order holds for all kinds: sorting
/// layer, order number, queue of the material, depth along the camera's sort axis, place in the tree.
class Drawable : public Component {
public:
    static void Describe(TypeBuilder<Drawable>& type);

    /// By name, from the list of layers; the first is the lowest.
    int SortingLayer() const { return sortingLayer; }
    void SetSortingLayer(int layer) { sortingLayer = layer; }
    int SortingOrder() const { return sortingOrder; }
    void SetSortingOrder(int order) { sortingOrder = order; }

    /// The box around it in the world; what lies beside the picture isn't drawn.
    virtual Bounds WorldBounds() const = 0;
    virtual int Queue() const { return 0; }
    virtual void Draw(Gpu::Pass& pass, const Camera& camera) = 0;

private:
    int sortingLayer = 0;
    int sortingOrder = 0;
};

}  // namespace Engine
