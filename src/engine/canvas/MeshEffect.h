#pragma once

#include "engine/canvas/GraphicMesh.h"
#include "engine/scene/Component.h"

namespace Engine {

/// Changes the mesh of the graphic beside it, each time that is built.
class MeshEffect : public Component {
public:
    static void Describe(TypeBuilder<MeshEffect>& type);

    /// Not called for a graphic that shows nothing.
    virtual void EditMesh(GraphicMesh& mesh) = 0;

    void OnFilled() override { NoteChange(); }
    void OnEnable() override { NoteChange(); }
    void OnDisable() override { NoteChange(); }

protected:
    /// To be called when the mesh would come out differently.
    void NoteChange();
};

}  // namespace Engine
