#pragma once

#include "engine/canvas/GraphicMesh.h"
#include "engine/scene/Component.h"

namespace Engine {

/// Modifies the mesh of the graphic on the same object each time it is built.
class MeshEffect : public Component {
public:
    static void Describe(TypeBuilder<MeshEffect>& type);

    /// Not called for a graphic that shows nothing.
    virtual void EditMesh(GraphicMesh& mesh) = 0;

    void OnFilled() override { NoteChange(); }
    void OnEnable() override { NoteChange(); }
    void OnDisable() override { NoteChange(); }

protected:
    /// Requests a rebuild of the mesh. Call it when a setting of the effect has changed.
    void NoteChange();
};

}  // namespace Engine
