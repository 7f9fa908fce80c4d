#pragma once

#include "characters/avatar/InteractionAnimator.h"
#include "characters/avatar/InteractionHandle.h"
#include "land/areas/Area.h"
#include "land/areas/ZoneProgressAnimation.h"

namespace Tolvar::SDK {

/// Lets an avatar buy areas. A scene that uses it must not have an AreaSelectionGUI.
class InteractionHandleArea final : public InteractionHandleOf<Area> {
public:
    static void Describe(TypeBuilder<InteractionHandleArea>& type);

    /// Shows the reason in a toast if the area can't be bought.
    bool CanInteract(Area& area) override;
    InteractionPayment GetPaymentData(Area& area) override;
    void Interact(Area& area) override { area.TryUnlock(); }
};

/// Walks the avatar up to an area and lets it work there before the area opens.
class InteractionAnimatorArea final : public InteractionAnimatorOf<InteractionHandleArea, Area> {
public:
    static void Describe(TypeBuilder<InteractionAnimatorArea>& type);

private:
    Shared<InteractionAnimation> Animate(InteractionHandleArea& handle, Area& target) override;
    Routine<> Work(Ref<EntityAvatarView> view, Ref<Area> area);

    float minDuration = 1;      // in seconds
    std::string animationName;  // If it is blank, the avatar only waits.
    Ref<ZoneProgressAnimation> cleanAnimation;

    Ref<ZoneProgressAnimation> progress;  // the copy on the area that is being worked on
};

}  // namespace Tolvar::SDK
