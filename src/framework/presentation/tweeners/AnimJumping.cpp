/*
 * Pops an object up on enabling, then runs a coroutine that squashes it, moves it out and back,
 * and lets it settle. Scale tweens and the flight are separate, so they can overlap. The coroutine
 * holds the object and its scale, while a guard in the flight remembers the place to return to.
 */
#include "presentation/tweeners/AnimJumping.h"

#include "engine/chance/Random.h"
#include "engine/time/Time.h"

namespace Tolvar::SDK {

namespace {

/// Restores the object's start position, even if the jump is interrupted.
struct Landing {
    Ref<SceneObject> object;
    Vec3 place = object->LocalPosition();

    // Also runs when the coroutine is destroyed in mid-flight, by which time the object may be
    // gone.
    ~Landing() {
        if (object) object->SetLocalPosition(place);
    }
};

Routine<> Fly(Ref<SceneObject> object, Vec3 offset) {
    const Landing landing{object};
    // The share grows by 1.5 per second, so a flight takes about 0.67 seconds and reaches the full
    // offset at share 0.5. The last frame rarely falls exactly on 1; the guard removes the
    // remaining offset.
    for (float share = 0; share <= 1; share += static_cast<float>(Time::Delta()) * 1.5f) {
        object->SetLocalPosition(landing.place + offset * std::sin(share * Pi));
        co_await Frame();
    }
}

}  // namespace

void AnimJumping::Describe(TypeBuilder<AnimJumping>& type) {
    type.Name("Tolvar.SDK.AnimJumping")
        .Base<PopOnEnable>()
        .Field("JumpHeight", &AnimJumping::jumpHeight)
        .Field("JumpInLocalSpace", &AnimJumping::jumpInLocalSpace);
}

void AnimJumping::OnEnable() {
    Target().SetLocalScale(baseScale);
    PopOnEnable::OnEnable();
    StartJumping();
}

void AnimJumping::StartJumping() {
    const Vec3 up = jumpInLocalSpace ? Target().UpAxis() : Up;
    Start(JumpAnimation(&Target(), up * jumpHeight, true, baseScale));
}

Routine<> AnimJumping::JumpAnimation(Ref<SceneObject> object, Vec3 offset, bool isLooped,
                                     std::optional<Vec3> baseScale) {
    co_await Seconds(Random::Shared().Between(0.1f, 2));
    const Vec3 scale = baseScale.value_or(object->LocalScale());
    const auto squash = [&](float seconds, std::vector<Vec3> stages) {
        TweenScaleMulti::Begin(*object, seconds, scale, std::move(stages));
        return Seconds(seconds);
    };
    for (;;) {
        co_await squash(0.15f, {{1, 1, 1}, {1.05f, 0.95f, 1.05f}});
        // Deliberately not awaited: the stretch plays during the first 0.3 seconds of the flight.
        squash(0.3f, {{1.05f, 0.95f, 1.05f}, {0.9f, 1.15f, 0.9f}, {0.95f, 1.1f, 0.95f}});
        co_await Fly(object, offset);
        co_await squash(0.6f, {{1.05f, 0.95f, 1.05f}, {1.09f, 0.88f, 1.09f}, {0.98f, 1.05f, 0.98f}, {1, 1, 1}});
        if (!isLooped) co_return;
        co_await Seconds(Random::Shared().Between(1, 4));
    }
}

}  // namespace Tolvar::SDK
