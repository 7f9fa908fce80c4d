#pragma once

#include "engine/drawing/Sortable.h"
#include "engine/scene/SceneObject.h"

namespace Engine {

/// Makes everything drawn on its object and below count as one in the order of drawing, and sort among itself: the
/// parts of a person never mix with those of another.
class SortGroup final : public Sortable {
public:
    static void Describe(TypeBuilder<SortGroup>& type);

    void OnEnable() override;
    void OnDisable() override;

private:
    void TellMembers();
};

}  // namespace Engine
