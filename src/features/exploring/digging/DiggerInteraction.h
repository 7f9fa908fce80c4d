#pragma once

#include <vector>

#include "characters/avatar/InteractionAnimator.h"
#include "exploring/finds/CollectableHandles.h"
#include "gathering/collectables/DiggerEntities.h"

namespace Tolvar::SDK {

/// Lets an avatar dig garbage away. The level is paid for and its drop given when the work begins, and a piece without
/// lives is removed when it ends. List this handle before InteractionHandleCollectable.
class InteractionHandleDiggerGarbage final : public CollectableHandleOf<EntityDiggerGarbage> {
public:
    static void Describe(TypeBuilder<InteractionHandleDiggerGarbage>& type);

    bool CanUseMultitool(const EntityDiggerGarbage& piece) const;

    bool AutoSelectNextTarget() const override { return true; }
    InteractionPayment GetPaymentData(EntityDiggerGarbage& piece) override;
    void OnBeforeInteractAnimation(EntityDiggerGarbage& piece) override;
    void Interact(EntityDiggerGarbage& piece) override;

private:
    bool checkStorageSpace = false;  // If set, a drop that doesn't fit cancels the work.
    Ref<ItemData> multitool;
    std::vector<StringHashed> toolCategories;  // those of the tools that one multitool can replace
};

/// Like InteractionAnimatorEntity, but only for digger garbage, and the handle is told of the work after the walk. List
/// it before the other animators for entities.
class InteractionBeforeAnimatorEntity final : public InteractionAnimatorEntity {
public:
    static void Describe(TypeBuilder<InteractionBeforeAnimatorEntity>& type);

private:
    bool Accepts(const EntityBase& target) const override;
    Shared<InteractionAnimation> Animate(InteractionHandle& handle, EntityBase& target) override;
};

}  // namespace Tolvar::SDK
