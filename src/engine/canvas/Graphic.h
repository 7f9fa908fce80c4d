#pragma once

#include "engine/canvas/GraphicMesh.h"
#include "engine/canvas/LayoutItem.h"
#include "engine/gpu/Texture.h"
#include "engine/objects/Owned.h"

namespace Engine {

class Material;

/// Everything that shows on a canvas, or takes touches there. Its mesh is built when something about it has changed and
/// it is seen; moving it costs no building.
class Graphic : public Component, public ILayoutWish {
public:
    static void Describe(TypeBuilder<Graphic>& type);

    Color GetColor() const { return color; }
    void SetColor(Color newColor);
    /// The default one unless another is set.
    Ref<Material> GetMaterial() const;
    void SetMaterial(Ref<Material> newMaterial);
    /// The one that all graphics without a material of their own share.
    static Ref<Material> DefaultMaterial();
    /// Whether a touch finds it; what lies behind it is then covered.
    bool TakesTouches() const { return takesTouches; }
    void SetTakesTouches(bool takes) { takesTouches = takes; }
    /// Whether there is anything to see or touch.
    virtual bool IsVisible() const { return color.a > 0; }

    /// To be called when something that its mesh is made of has changed.
    void MarkMesh();
    /// As it was last built.
    const GraphicMesh& Mesh() const { return mesh; }
    /// How often a mesh of any graphic has been built so far.
    static int BuildsSoFar() { return builds; }

    LayoutWish Wish(Axis) const override { return {}; }
    void OnEnable() override;
    void OnDisable() override;
    void OnFilled() override;

    static void Reset();

protected:
    /// Fills the empty mesh of a graphic that covers this area.
    virtual void Build(GraphicMesh& mesh, const Rectangle& area) = 0;
    /// Plain white unless an heir has something else.
    virtual const Gpu::Texture& Picture() const;
    /// Whether something changed that nobody told. A canvas asks while it is drawn, with the pixels that a unit takes
    /// on the screen: as this graphic stands now, and for the canvas as a whole.
    virtual bool HasAged(float /*pixelsPerUnit*/, float /*usualPixelsPerUnit*/) { return false; }
    /// The pixels per unit for which the mesh is made: such a one is only sharp on whole pixels. 0: sharp anywhere.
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
