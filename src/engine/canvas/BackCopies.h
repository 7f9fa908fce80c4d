#pragma once

#include <span>

#include "engine/canvas/MeshEffect.h"

namespace Engine {

/// The base of Shadow and Outline: draws single-coloured copies behind the graphic on the same object.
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
