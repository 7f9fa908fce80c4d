/*
 * Keeps the permission objects given to the camera in step with the two target lists, with one
 * shared object for each kind in use.
 */
#include "progression/stages/StageTargets.h"

#include "entities/base/EntityBase.h"

namespace Tolvar::SDK {

void StageTargets::Allow(const GameCamera::Owner& owner, Restrictions permissions, Kinds kinds) {
    Shared<GameCamera::Allowed>& list = allowed[static_cast<size_t>(kinds)];
    if (!list) list = MakeShared<GameCamera::Allowed>();
    // Filled before the camera gets it. For Kinds::None nothing is copied, so that object stays
    // empty.
    Fill(kinds);
    GameCamera::Allow(owner, permissions, list);
}

void StageTargets::UpdateRestrictions() {
    for (const Kinds kinds : {Kinds::Entities, Kinds::UI, Kinds::Both}) Fill(kinds);
    GameCamera::UpdateRestrictions();
}

void StageTargets::Fill(Kinds kinds) {
    const Shared<GameCamera::Allowed>& list = allowed[static_cast<size_t>(kinds)];
    // No owner has asked for this kind yet.
    if (!list) return;
    if (kinds == Kinds::UI || kinds == Kinds::Both) list->objects = UI;
    if (kinds == Kinds::Entities || kinds == Kinds::Both) list->getters.assign(Entities.begin(), Entities.end());
}

}  // namespace Tolvar::SDK
