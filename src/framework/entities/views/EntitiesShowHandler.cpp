#include "entities/views/EntitiesShowHandler.h"

#include <algorithm>
#include <chrono>

#include "engine/log/Log.h"
#include "engine/time/WorkTimer.h"
#include "entities/base/EntityBase.h"
#include "world/camera/GameCamera.h"

namespace Tolvar::SDK {

void EntitiesShowHandler::Describe(TypeBuilder<EntitiesShowHandler>& type) {
    type.Name("Tolvar.SDK.EntitiesShowHandler").Field("secondsPerFrame", &EntitiesShowHandler::secondsPerFrame);
}

void EntitiesShowDefault::Describe(TypeBuilder<EntitiesShowDefault>& type) {
    type.Name("Tolvar.SDK.EntitiesShowDefault").Base<EntitiesShowHandler>();
}

void EntitiesShowFromViewport::Describe(TypeBuilder<EntitiesShowFromViewport>& type) {
    type.Name("Tolvar.SDK.EntitiesShowFromViewport").Base<EntitiesShowHandler>();
}

void EntitiesShowFromViewport::Sort(std::vector<Ref<EntityBase>>& entities) const {
    const Vec3 center = GameCamera::PointCamera();
    std::erase(entities, nullptr);
    std::ranges::stable_sort(entities, {}, [center](const Ref<EntityBase>& entity) {
        return (entity->Position() - center).SquaredLength();
    });
}

Routine<> EntitiesShowHandler::ShowRoutine() {
    Sort(entitiesToShow);
    WorkTimer timer;
    for (size_t i = 0; i < entitiesToShow.size(); ++i) {
        const Ref<EntityBase> entity = entitiesToShow[i];
        if (!entity || entity->ViewObject()) continue;
        try {
            entity->ViewObjectCreate();
        } catch (...) {
            Log::Error("{}: {}", entity->ToString(), Engine::Describe(std::current_exception()));
        }
        if (timer.Seconds() < secondsPerFrame) continue;
        co_await Frame();
        timer = {};
    }
    Clear();
}

}  // namespace Tolvar::SDK
