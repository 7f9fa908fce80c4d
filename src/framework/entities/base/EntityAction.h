#pragma once

#include "entities/base/EntityBase.h"

namespace Tolvar::SDK {

/// Returns a callback for a payment, dialog or delayed call that may answer after `entity` is gone. It calls `step`
/// with the entity, unless the entity has been destroyed in the meantime.
template<class F>
Action<> EntityAction(EntityBase& entity, F step) {
    const auto call = [target = Ref(&entity), step] {
        if (target && !target->IsDestroyed()) step(*Shared(target.Get()));
    };
    return {&entity, call};
}

}  // namespace Tolvar::SDK
