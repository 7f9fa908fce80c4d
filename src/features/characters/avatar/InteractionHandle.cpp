/*
 * Supplies the default rules of interaction handles: a free payment whose dialogs start at the
 * target's object, a conversion that falls back to the target itself, and the test whether the
 * avatar can get there.
 */
#include "characters/avatar/InteractionHandle.h"

#include "characters/avatar/EntityAvatar.h"
#include "world/navigation/NavUtilities.h"

namespace Tolvar::SDK {

Ref<SceneObject> SceneObjectOfTarget(const InteractionTarget& target) {
    const Ref<Component> component = TargetAs<Component>(target);
    return component ? &component->GetObject() : TargetAs<SceneObject>(target);
}

void InteractionHandle::Describe(TypeBuilder<InteractionHandle>& type) {
    type.Name("Tolvar.SDK.PlayerAvatar.InteractionHandle");
}

InteractionPayment InteractionHandle::GetPaymentData(const InteractionTarget& target) {
    if (const Ref<EntityBase> entity = TargetAs<EntityBase>(target)) {
        return {.paymentObject = entity->ViewGameObject(), .statTag = entity->EntityData().Settings().PaymentTag};
    }
    return {.paymentObject = SceneObjectOfTarget(target)};
}

InteractionTarget InteractionHandle::ConvertOrKeep(const InteractionTarget& target) {
    const InteractionTarget converted = Convert(target);
    return converted ? converted : target;
}

bool InteractionHandle::CanReach(const InteractionTarget& target) const {
    // Without a need for contact every target counts as reachable, even null. Otherwise a missing
    // owner or target gives false before either is dereferenced.
    return !RequireContact() || (Owner && target && NavUtilities::GetReachable(*target, Owner->ViewObjectPosition()));
}

}  // namespace Tolvar::SDK
