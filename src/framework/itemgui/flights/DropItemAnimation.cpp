/*
 * Shows an item as a sprite that pops up, hops about and then splits into smaller flights. `Play`
 * sets size and tilt and starts `Bounce`, which waits for `Hop` to do the physics, shrinks the
 * item and launches the follow-up animations through `DropAnimator`. The endpoints and counter
 * given to `Play` go unused.
 */
#include "itemgui/flights/DropItemAnimation.h"

#include <algorithm>
#include <cmath>

#include "core/runtime/AudioController.h"
#include "core/runtime/Effects.h"
#include "engine/chance/Random.h"
#include "engine/drawing/SpriteView.h"
#include "engine/time/Time.h"
#include "presentation/behaviours/Billboard.h"
#include "presentation/tweeners/TweenScale.h"
#include "world/camera/GameCamera.h"

namespace Tolvar::SDK {

void DropItemAnimation::Describe(TypeBuilder<DropItemAnimation>& type) {
    type.Name("DropItemAnimation")
        .Base<DropAnimation>()
        .Field("Image", &DropItemAnimation::image)
        .Field("fixedSize", &DropItemAnimation::fixedSize)
        .Field("defaultItemSize", &DropItemAnimation::defaultItemSize)
        .Field("countScaleDivider", &DropItemAnimation::countScaleDivider)
        .Field("soundDrop", &DropItemAnimation::soundDrop);
}

void DropItemAnimation::Play(const Ref<ItemData>& item, double count, DisplayType, const Ref<SceneObject>&,
                             const Ref<SceneObject>&, const Ref<ResourceIndicator>&) {
    count = std::abs(count);
    // With a divider of 10, a count of 5 gives 0.5, raised to 0.7, and 50 gives 5, lowered to 2.
    const double growth = count > 1 && !fixedSize ? std::clamp(count / countScaleDivider, 0.7, 2.0) : 1;
    const float size = defaultItemSize * static_cast<float>(growth);
    GetObject().SetLocalScale({size, size, size});
    Billboard::ApplyBillboardRotation(GetObject(), {}, GameCamera::Camera());
    GetObject().Turn({0, 0, Random::Shared().Between(-15, 15)});
    image->SetSprite(item->IconDrop());
    Start(Bounce(item->ID(), count));
}

Routine<> DropItemAnimation::Bounce(int itemId, double count) {
    constexpr float TweenSeconds = 0.3f, PieceSeconds = 0.2f;
    constexpr double MostPieces = 5;
    // Read before the first tween, which starts from zero, so it holds the size set by `Play`.
    const Vec3 scale = GetObject().LocalScale();
    TweenScaleMulti::Begin(GetObject(), TweenSeconds, scale, {{}, {1.3f, 1.3f, 1}, {1, 1, 1}});
    co_await Hop(scale);
    TweenScaleMulti::Begin(GetObject(), TweenSeconds, scale, {{1, 1, 1}, {1.1f, 1.1f, 1}, {1, 1, 1}, {}});
    co_await Seconds(TweenSeconds);
    AudioController::Play(soundDrop);
    Effects::Play(GetObject().Position());

    const double pieces = std::clamp(std::floor(count), 1.0, MostPieces);
    for (int i = 0; i < pieces; ++i) {
        // A count of 12 becomes 5 flights of 2.4, and 0.4 becomes one of 1. They start at this
        // object, so it despawns after the loop. A rule that chose this animation for `Normal`
        // would start it over for each piece.
        DropAnimator::PlayParticleEffect(itemId, std::max(count / pieces, 1.0), &GetObject(), DisplayType::Normal);
        co_await Seconds(PieceSeconds);
    }
    Despawn();
}

Routine<> DropItemAnimation::Hop(Vec3 scale) {
    constexpr Vec3 Gravity{0, -8, 0}, Friction{0.8f, -0.2f, 0.8f};
    Random& random = Random::Shared();
    const double end = Time::Now() + random.Between(1.5f, 2.5f);
    Vec3 speed{random.Between(-1.3f, 1.3f), random.Between(3, 6), random.Between(-1.3f, 1.3f)};
    const float firstSpeed = speed.SquaredLength(), spin = random.Between(-15, 15);
    const float floor = std::min(GetObject().Position().y, 0.0f);
    for (; Time::Now() < end; co_await Frame()) {
        const auto seconds = static_cast<float>(Time::Delta());
        Vec3 position = GetObject().LocalPosition() + speed * seconds;
        // The spin fades with the squared speed. `firstSpeed` is squared too, and the upward start
        // of at least 3 keeps it from being 0.
        GetObject().Turn({0, 0, spin * seconds * speed.SquaredLength() / firstSpeed});
        speed += Gravity * seconds;
        // Testing for a fall keeps an item that has just bounced from bouncing again while it
        // rises from below the floor.
        if (position.y <= floor && speed.y < -0.01f) {
            TweenScaleMulti::Begin(GetObject(), 0.3f, scale, {{1, 1, 1}, {1.1f, 0.8f, 1}, {0.95f, 1.1f, 1}, {1, 1, 1}});
            position.y = floor - 0.01f;
            // The negative factor turns a fall into a rise: -6 becomes 1.2, while sideways speed
            // keeps 80%.
            speed = speed * Friction;
        }
        GetObject().SetLocalPosition(position);
    }
}

}  // namespace Tolvar::SDK
