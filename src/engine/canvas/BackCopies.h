#pragma once

#include <span>

#include "engine/canvas/MeshEffect.h"

namespace Engine {

/// Draws copies of the graphic beside it behind that, in one colour: what Shadow and Outline share.
class BackCopies : public MeshEffect {
public:
    static void Describe(TypeBuilder<BackCopies>& type);

    Color GetColor() const { return color; }
    void SetColor(Color newColor);

protected:
    void AddCopies(GraphicMesh& mesh, std::span<const Vec2> shifts) const;

private:
    Color color{0, 0, 0, 0.5f};
};

}  // namespace Engine
