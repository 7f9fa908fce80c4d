/*
 * Enabling the component records the object's position as home and starts an endless routine,
 * which alternates a random rest with a walk to a random point around that home.
 */
#include "game/meadow/Wanderer.h"

#include "engine/chance/Random.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/SpriteView.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"
#include "game/meadow/AnimalDatabase.h"

namespace Game {

void Wanderer::Describe(TypeBuilder<Wanderer>& type) {
    type.Base<Component>().Field("kind", &Wanderer::kind).Field("view", &Wanderer::view);
}

void Wanderer::OnEnable() {
    home = GetObject().Position();
    view->SetSprite(kind->Icon());
    Start(Stroll());
}

Routine<> Wanderer::Stroll() {
    for (;;) {
        co_await Seconds(Random::Shared().Between(1, 4));
        // The offset is applied to home and not to the current position, so successive strolls
        // can't add up to a drift.
        const Vec2 way = Random::Shared().InCircle(kind->reach);
        co_await WalkTo(home + Vec3{way.x, 0, way.y});
    }
}

Routine<> Wanderer::WalkTo(Vec3 goal) {
    // Pictures of animals look to the left.
    const Ref<Camera> camera = Camera::Main();
    const bool goesRight = camera && Dot(goal - GetObject().Position(), camera->GetObject().RightAxis()) > 0;
    view->SetMirrored(goesRight);
    while (true) {
        const Vec3 way = goal - GetObject().Position();
        const float step = kind->speed * static_cast<float>(Time::Delta());
        // Stopping before a step that would reach or pass the goal prevents overshooting, and a
        // way of zero length is never normalized.
        if (way.Length() <= step) break;
        GetObject().SetPosition(GetObject().Position() + way.Normalized() * step);
        co_await Frame();
    }
    GetObject().SetPosition(goal);
}

}  // namespace Game
