#pragma once

#include "characters/avatar/InteractionAnimator.h"
#include "characters/avatar/InteractionHandle.h"
#include "town/zoo/EntityZooCompanion.h"

namespace Tolvar::SDK {

/// Opens the care window of a zoo pet. Whenever one of a pet's needs is filled, the avatar plays its animation for
/// that pet by itself.
class InteractionHandleZooCompanion final : public InteractionHandleOf<EntityZooCompanion> {
public:
    static void Describe(TypeBuilder<InteractionHandleZooCompanion>& type);

    void Init() override;
    void DeInit() override;

    using InteractionHandleOf::CanInteract, InteractionHandleOf::Interact;
    /// Opens the window as a side effect, if the avatar can reach the pet.
    bool CanInteract(EntityZooCompanion& pet) override;
    void Interact(EntityZooCompanion&) override {}

private:
    void OnMetricChanged(EntityZooCompanion& pet);
};

/// Walks the avatar to a zoo pet and takes a photo of it.
class InteractionAnimatorCompanion final : public InteractionAnimatorOf<InteractionHandle, EntityZooCompanion> {
public:
    static void Describe(TypeBuilder<InteractionAnimatorCompanion>& type);

private:
    Shared<InteractionAnimation> Animate(InteractionHandle& handle, EntityZooCompanion& pet) override;

    std::string animation = "Photo";
};

}  // namespace Tolvar::SDK
