#pragma once

#include "engine/canvas/BackCopies.h"

namespace Engine {

/// Draws a drop shadow behind the graphic on the same object.
class Shadow final : public BackCopies {
public:
    static void Describe(TypeBuilder<Shadow>& type);

    /// Returns the offset in canvas units; positive is right and up.
    Vec2 Shift() const { return shift; }
    void SetShift(Vec2 newShift);

    void EditMesh(GraphicMesh& mesh) override { AddCopies(mesh, {&shift, 1}); }

private:
    Vec2 shift{2, -2};
};

}  // namespace Engine
