#pragma once

#include <span>

#include "engine/canvas/Graphic.h"

namespace Engine {

/// Draws copies of the graphic beside it behind that, in one colour: what Shadow and Outline share.
class BackCopies : public Component, public IMeshEffect {
public:
    static void Describe(TypeBuilder<BackCopies>& type);

    Color GetColor() const { return color; }
    void SetColor(Color newColor);

    void OnFilled() override { NoteChange(); }
    void OnEnable() override { NoteChange(); }
    void OnDisable() override { NoteChange(); }

protected:
    void AddCopies(GraphicMesh& mesh, std::span<const Vec2> shifts) const;
    void NoteChange();

private:
    Color color{0, 0, 0, 0.5f};
};

}  // namespace Engine
