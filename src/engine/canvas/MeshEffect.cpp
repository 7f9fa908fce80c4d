/*
 * Passes changes of an effect on to its graphic, and does nothing without one.
 */
#include "engine/canvas/MeshEffect.h"

#include "engine/canvas/Graphic.h"

namespace Engine {

void MeshEffect::Describe(TypeBuilder<MeshEffect>& type) { type.Base<Component>(); }

void MeshEffect::NoteChange() {
    if (const Ref<Graphic> graphic = Find<Graphic>()) graphic->MarkMesh();
}

}  // namespace Engine
