/*
 * Enabling or disabling a group makes the sortables on its object and below look up their nearest
 * enabled group again through FindGroup.
 */
#include "engine/drawing/SortGroup.h"

namespace Engine {

void SortGroup::Describe(TypeBuilder<SortGroup>& type) { type.Name("SortGroup").Base<Sortable>(); }

void SortGroup::OnEnable() { TellMembers(); }
void SortGroup::OnDisable() { TellMembers(); }

// Includes this group itself.
void SortGroup::TellMembers() {
    for (const Ref<Sortable>& member : GetObject().FindAllBelow<Sortable>(Search::All)) member->FindGroup();
}

}  // namespace Engine
