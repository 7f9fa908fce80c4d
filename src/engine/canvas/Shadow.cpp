/*
 * Stores the shadow's offset and requests a new mesh whenever it is set.
 */
#include "engine/canvas/Shadow.h"

namespace Engine {

void Shadow::Describe(TypeBuilder<Shadow>& type) {
    type.Name("Shadow").Base<BackCopies>().Field("shift", &Shadow::shift);
}

void Shadow::SetShift(Vec2 newShift) {
    shift = newShift;
    NoteChange();
}

}  // namespace Engine
