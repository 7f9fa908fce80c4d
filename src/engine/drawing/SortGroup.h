#pragma once

#include "engine/drawing/Sortable.h"
#include "engine/scene/SceneObject.h"

namespace Engine {

/// Sorts all drawables on its object and descendants as one unit, so that, for example, the body parts of two
/// characters never interleave.
class SortGroup final : public Sortable {
public:
    static void Describe(TypeBuilder<SortGroup>& type);

    void OnEnable() override;
    void OnDisable() override;

private:
    void TellMembers();
};

}  // namespace Engine
