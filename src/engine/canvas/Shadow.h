#pragma once

#include "engine/canvas/BackCopies.h"

namespace Engine {

/// Lets the graphic beside it throw a shadow.
class Shadow final : public BackCopies {
public:
    static void Describe(TypeBuilder<Shadow>& type);

    /// In units, to the right and up.
    Vec2 Shift() const { return shift; }
    void SetShift(Vec2 newShift);

    void EditMesh(GraphicMesh& mesh) override { AddCopies(mesh, {&shift, 1}); }

private:
    Vec2 shift{2, -2};
};

}  // namespace Engine
