#pragma once

#include "engine/canvas/BackCopies.h"

namespace Engine {

/// Draws a line around the graphic beside it.
class Outline final : public BackCopies {
public:
    static void Describe(TypeBuilder<Outline>& type);

    /// Returns the width in canvas units.
    float Width() const { return width; }
    void SetWidth(float newWidth);

    void EditMesh(GraphicMesh& mesh) override;

private:
    float width = 1;
};

}  // namespace Engine
