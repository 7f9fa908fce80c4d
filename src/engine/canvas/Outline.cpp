/*
 * Surrounds a graphic with eight copies of its mesh, shifted equally far.
 */
#include "engine/canvas/Outline.h"

namespace Engine {

void Outline::Describe(TypeBuilder<Outline>& type) {
    type.Name("Outline").Base<BackCopies>().Field("width", &Outline::width);
}

void Outline::SetWidth(float newWidth) {
    width = newWidth;
    NoteChange();
}

void Outline::EditMesh(GraphicMesh& mesh) {
    // Diagonal copies move this far on both axes: for a width of 10, about 7.07 each way.
    const float slant = width * std::sqrt(0.5f);
    const Vec2 around[] = {{width, 0},  {slant, slant},   {0, width},  {-slant, slant},
                           {-width, 0}, {-slant, -slant}, {0, -width}, {slant, -slant}};
    AddCopies(mesh, around);
}

}  // namespace Engine
