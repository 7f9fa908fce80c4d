#pragma once

#include "engine/canvas/GraphicMesh.h"
#include "engine/canvas/LayoutItem.h"
#include "engine/gpu/Texture.h"
#include "engine/objects/Owned.h"

namespace Engine {

class Material;

/// The base of everything that is drawn or touchable on a canvas. The mesh is rebuilt only when the graphic has changed
/// and is visible; moving it causes no rebuild.
class Graphic : public Component, public ILayoutWish {
public:
    static void Describe(TypeBuilder<Graphic>& type);

    Color GetColor() const { return color; }
    void SetColor(Color newColor);
    /// Returns the assigned material, or the default material.
    Ref<Material> GetMaterial() const;
    void SetMaterial(Ref<Material> newMaterial);
    /// Returns the material shared by all graphics that have none of their own.
    static Ref<Material> DefaultMaterial();
    /// Returns whether the graphic receives touches, blocking whatever is behind it.
    bool TakesTouches() const { return takesTouches; }
    void SetTakesTouches(bool takes) { takesTouches = takes; }
    /// Returns whether there is anything to see or touch.
    virtual bool IsVisible() const { return color.a > 0; }

    /// Marks the mesh for rebuilding. Call it when any of its inputs has changed.
    void MarkMesh();
    /// Returns the mesh from the last build.
    const GraphicMesh& Mesh() const { return mesh; }
    /// Returns the total number of mesh builds of all graphics.
    static int BuildsSoFar() { return builds; }

    LayoutWish Wish(Axis) const override { return {}; }
    void OnEnable() override;
    void OnDisable() override;
    void OnFilled() override;

    static void Reset();

protected:
    /// Fills the empty mesh of a graphic that covers this area.
    virtual void Build(GraphicMesh& mesh, const Rectangle& area) = 0;
    /// Returns the texture to draw with; white by default.
    virtual const Gpu::Texture& Picture() const;
    /// Returns whether the mesh is stale although MarkMesh wasn't called. The canvas calls it while drawing, with the
    /// screen pixels per unit of this graphic and of the canvas as a whole.
    virtual bool HasAged(float /*pixelsPerUnit*/, float /*usualPixelsPerUnit*/) { return false; }
    /// Returns the pixels per unit that the mesh was built for if it must be pixel-aligned to look sharp, otherwise 0.
    virtual float SharpAt() const { return 0; }

private:
    friend class Canvas;

    void Rebuild(const Rectangle& area);

    Color color;
    Ref<Material> material;
    bool takesTouches = true;

    GraphicMesh mesh;
    Rectangle builtFor, extent;
    bool meshIsOld = true;

    static inline int builds = 0;
};

}  // namespace Engine
