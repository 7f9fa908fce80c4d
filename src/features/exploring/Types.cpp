/*
 * Registers the component types of the exploring feature, together with those of land,
 * construction, gathering and characters, on which it calls first. One call to
 * RegisterExploringTypes therefore covers all five groups.
 */
#include "exploring/Types.h"

#include "characters/Types.h"
#include "construction/Types.h"
#include "engine/types/TypeBuilder.h"
#include "exploring/digging/AreaInfoDigger.h"
#include "exploring/digging/AreaInteraction.h"
#include "exploring/digging/DiggerInteraction.h"
#include "exploring/digging/DiggerPathHelper.h"
#include "exploring/digging/EntityDigAnimal.h"
#include "exploring/digging/TargetFeedback.h"
#include "exploring/finds/ClickerObjectAnimal.h"
#include "exploring/finds/CollectableHandles.h"
#include "exploring/finds/EntityCollectableAnimal.h"
#include "exploring/finds/EntityCollectableAnimatorView.h"
#include "exploring/finds/EntityMine.h"
#include "exploring/finds/EntityPresent.h"
#include "exploring/finds/PresentViews.h"
#include "exploring/guidance/LockedPathPreview.h"
#include "exploring/guidance/MazeBorder.h"
#include "exploring/guidance/PathIndicator.h"
#include "exploring/guidance/PathIndicatorNode.h"
#include "exploring/guidance/TeleportGuards.h"
#include "gathering/Types.h"
#include "land/Types.h"

namespace Tolvar::SDK {

// Takes no arguments and reports nothing back. Callers shouldn't also call the four group
// functions below, because this one already runs them.
void RegisterExploringTypes() {
    RegisterLandTypes();
    RegisterConstructionTypes();
    RegisterGatheringTypes();
    RegisterCharactersTypes();

    // These lines are sorted by name, not by dependency, so a base class may well come after a
    // class that uses it. A new type needs its own line, as including its header registers nothing
    // here. Headers and lines don't pair up one to one either: several of the names have no header
    // of their own, since one header can declare more than one type. Each type named here must be
    // fully declared by an include above.
    Type::Register<AreaInfoDigger>();
    Type::Register<AvatarTeleportationBlocker>();
    Type::Register<AvatarTeleportationHandler>();
    Type::Register<AvatarTeleportationOutMeshBlocker>();
    Type::Register<BubbleInteractDiscount>();
    Type::Register<ClickerObjectAnimal>();
    Type::Register<DiggerPathHelper>();
    Type::Register<EntityCollectableAnimal>();
    Type::Register<EntityCollectableAnimalView>();
    Type::Register<EntityCollectableAnimatorView>();
    Type::Register<EntityDigAnimal>();
    Type::Register<EntityMine>();
    Type::Register<EntityPresent>();
    Type::Register<EntityPresentAnimatorView>();
    Type::Register<InteractionAnimatorAnimal>();
    Type::Register<InteractionAnimatorArea>();
    Type::Register<InteractionBeforeAnimatorEntity>();
    Type::Register<InteractionHandleArea>();
    Type::Register<InteractionHandleCollectable>();
    Type::Register<InteractionHandleDiggerGarbage>();
    Type::Register<InteractionHandlePresents>();
    Type::Register<LockedPathPreview>();
    Type::Register<MazeBorder>();
    Type::Register<PathIndicator>();
    Type::Register<PathIndicatorNode>();
    Type::Register<Present>();
    Type::Register<UIDiggerBlinkHandler>();
}

}  // namespace Tolvar::SDK
