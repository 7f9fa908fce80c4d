/*
 * Spreads the creation of views over several frames. `RegisterShow` fills a list, and
 * `ShowRoutine` sorts it once in the subclass's order, works through it and empties it.
 */
#include "entities/views/EntitiesShowHandler.h"

#include <algorithm>

#include "engine/log/Log.h"
#include "entities/base/EntityBase.h"
#include "world/camera/GameCamera.h"

namespace Tolvar::SDK {

void EntitiesShowHandler::Describe(TypeBuilder<EntitiesShowHandler>& type) {
    type.Name("Tolvar.SDK.EntitiesShowHandler")
        .Field("viewCreationPerFrame", &EntitiesShowHandler::viewCreationPerFrame);
}

void EntitiesShowDefault::Describe(TypeBuilder<EntitiesShowDefault>& type) {
    type.Name("Tolvar.SDK.EntitiesShowDefault").Base<EntitiesShowHandler>();
}

void EntitiesShowFromViewport::Describe(TypeBuilder<EntitiesShowFromViewport>& type) {
    type.Name("Tolvar.SDK.EntitiesShowFromViewport").Base<EntitiesShowHandler>();
}

void EntitiesShowFromViewport::Sort(std::vector<Ref<EntityBase>>& entities) const {
    const Vec3 center = GameCamera::PointCamera();
    // The sort below dereferences each entry, so null ones must go first.
    std::erase(entities, nullptr);
    std::ranges::stable_sort(entities, {}, [center](const Ref<EntityBase>& entity) {
        return (entity->Position() - center).SquaredLength();
    });
}

Routine<> EntitiesShowHandler::ShowRoutine() {
    Sort(entitiesToShow);
    int created = 0;
    // Counts by index, because entities registered during a wait may reallocate the list. They are
    // handled in the same run, after the sorted ones.
    for (size_t i = 0; i < entitiesToShow.size(); ++i) {
        const Ref<EntityBase> entity = entitiesToShow[i];
        if (!entity || entity->ViewObject()) continue;
        try {
            if (!entity->ViewObjectCreate()) continue;
        } catch (...) {
            Log::Error("{}: {}", entity->ToString(), Engine::Describe(std::current_exception()));
        }
        // A creation that threw counts too, one that returned false doesn't. With a limit of 5,
        // the routine waits after the fifth.
        if (++created < viewCreationPerFrame) continue;
        co_await Frame();
        created = 0;
    }
    Clear();
}

}  // namespace Tolvar::SDK
