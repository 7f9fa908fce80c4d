/*
 * Runs a particle flight as two cooperating routines. `Play` and `Set` reduce their endpoints and
 * callbacks to a call of `Launch`, which cancels the previous flight, sizes the new one and starts
 * `Emit` and `Fly`. `Emit` creates particles and raises `currentParticleCount`, while `Fly` pulls
 * them to `to` and lowers that count as they vanish. `emissionDone` keeps `Fly` from taking the
 * empty start for the end.
 */
#include "itemgui/flights/AttractedParticles.h"

#include <cmath>
#include <memory>

#include "engine/particles/Particles.h"
#include "engine/time/Time.h"
#include "gui/indicators/ResourceIndicator.h"
#include "items/inventory/PlayerItems.h"

namespace Tolvar::SDK {

constinit StaticEvent<AttractedParticles&> AttractedParticles::OnAnimationBegin, AttractedParticles::OnAnimationEnd;
constinit StaticEvent<AttractedParticles&, bool> AttractedParticles::OnAnimationHit;

void AttractedParticles::Describe(TypeBuilder<AttractedParticles>& type) {
    type.Name("AttractedParticles")
        .Base<SpawnableProp>()
        .Field("emissionDelayCurve", &AttractedParticles::emissionDelayCurve)
        .Field("attractionPowerCurve", &AttractedParticles::attractionPowerCurve)
        .Field("amountToParticleCount", &AttractedParticles::amountToParticleCount);
}

void AttractedParticles::OnCreate() { particles = Find<Particles>(); }

void AttractedParticles::OnDisable() { CleanUp(); }

void AttractedParticles::CleanUp() {
    particles->Clear();
    // Gives this instance's share back to the static total. The exchange leaves 0, so a second
    // call, as when `Launch` follows `OnDisable`, subtracts nothing.
    totalParticles -= std::exchange(targetParticleCount, 0);
    currentParticleCount = 0;
    item = {};
    from = to = {};
}

void AttractedParticles::Play(const Ref<ItemData>& newItem, double count, DisplayType, const Ref<SceneObject>& start,
                              const Ref<SceneObject>& end, const Ref<ResourceIndicator>& indicator) {
    if (!indicator) {
        Play(newItem, count, start, end, {});
        return;
    }
    // The counter advances when a particle arrives, or when it is emitted if there is no destination.
    const auto step = [this, indicator] {
        if (indicator) indicator->AnimationStep(this);
    };
    const auto finish = [this, indicator] {
        if (indicator) indicator->AnimationEnd(this);
    };
    Callbacks callbacks{.onFinish = Action<>(this, finish)};
    if (end) {
        callbacks.onHit = Action<bool>(this, step);
    } else {
        callbacks.onSpawn = Action<>(this, step);
    }
    // The flight has to start first, because `AnimationStart` needs its particle count.
    const int pieces = Play(newItem, count, start, end, callbacks);
    indicator->AnimationStart(this, newItem ? PlayerItems::Current()->ItemCount(newItem->ID()) : 0, pieces);
}

int AttractedParticles::Play(const Ref<ItemData>& newItem, double amount, const Ref<SceneObject>& start,
                             const Ref<SceneObject>& end, const Callbacks& callbacks) {
    return Launch(newItem, amount, start ? Position(*start) : Position(), end ? Position(*end) : Position(), callbacks);
}

int AttractedParticles::Set(int itemId, double amount, const Flight& flight) {
    // One copy of `finish` sits inside `hit` and another serves as `onFinish`. They share `last`,
    // and whichever runs first empties it before calling, so the other does nothing.
    const auto finish = [last = std::make_shared<Action<>>(flight.onLastParticleHit)] {
        if (const Action<> once = std::exchange(*last, {})) once();
    };
    const auto hit = [finish, others = flight.onParticleHit](bool isLast) {
        if (isLast) {
            finish();
        } else if (others) {
            others();
        }
    };
    Position end;
    if (flight.target) {
        end.emplace(*flight.target);
    } else if (flight.targetPosition.SquaredLength() > 0) {
        end.emplace(flight.targetPosition, CoordSpace::WorldSpace);
    }
    return Launch(
        SDK::Item::Get(itemId), amount, {}, end,
        {.onSpawn = flight.onParticleSpawn, .onHit = Action<bool>(this, hit), .onFinish = Action<>(this, finish)});
}

int AttractedParticles::Launch(const Ref<ItemData>& newItem, double amount, Position start, Position end,
                               const Callbacks& callbacks) {
    // The reset must come before `ParticleCount`, or this instance's previous particles would
    // still count as a crowd and shrink the new flight.
    StopAll();
    CleanUp();
    item = newItem;
    if (item) particles->SetSprite(item->IconDrop());
    from = std::move(start);
    to = std::move(end);
    targetParticleCount = ParticleCount(std::abs(amount));
    totalParticles += targetParticleCount;
    emissionDone = false;
    Start(Emit(callbacks.onSpawn));
    OnAnimationBegin.Raise(*this);
    Start(Fly(callbacks));
    return targetParticleCount;
}

// Amounts up to 10 are truncated, so 3.7 gives 3, and 0.5 gives a flight without particles that
// still finishes. Larger amounts, capped at 2000, go through the curve and then the crowding
// factor: if the curve gives 40 while `totalParticles` is 30, 40 * 15 / 45 = 13.3 is rounded up to
// 14.
int AttractedParticles::ParticleCount(double amount) const {
    constexpr double OneByOne = 10, Most = 2000;
    constexpr float Crowd = 15;  // With this many particles in flight, new flights use half as many.
    if (amount <= OneByOne) return static_cast<int>(amount);
    const float wanted = amountToParticleCount.At(static_cast<float>(std::min(amount, Most) / Most));
    return std::max(static_cast<int>(std::ceil(wanted * Crowd / (static_cast<float>(totalParticles) + Crowd))), 1);
}

Vec3 AttractedParticles::GetPosition(GUIManager::MultispacePosition& place) const {
    const Vec3 position = place.GetPosition(GUIManager::GetSpace(&GetObject()));
    return particles->IsInWorld() ? position : GetObject().ToLocal().Point(position);
}

// The first particle waits until the end of the frame, so that the flight has been registered with the counter.
Routine<> AttractedParticles::Emit(Action<> onSpawn) {
    constexpr float LongestDelay = 0.05f, ShortestDelay = 0.002f;
    co_await EndOfFrame();
    const int count = targetParticleCount;
    for (int i = 0; i < count; ++i) {
        if (from) {
            particles->Emit(1, GetPosition(*from));
        } else {
            particles->Emit(1);
        }
        ++currentParticleCount;
        if (onSpawn) onSpawn();
        // Runs from 0 for the first particle to 1 for the last; a single particle gives 0.
        const float out = static_cast<float>(i) / static_cast<float>(std::max(count - 1, 1));
        const float delay = Clamp01(emissionDelayCurve.At(out)) * LongestDelay;
        // Shorter delays are skipped, so curve values below 0.04 emit several particles in the
        // same frame.
        if (delay > ShortestDelay) co_await Seconds(delay);
    }
    emissionDone = true;
}

Routine<> AttractedParticles::Fly(Callbacks callbacks) {
    while (!emissionDone || particles->LiveCount() > 0) {
        co_await EndOfFrame();
        // Without a destination no hits are reported; the loop just waits for the particles to
        // die.
        if (!to) continue;
        Attract();
        ReportHits(callbacks.onHit);
    }
    if (callbacks.onFinish) callbacks.onFinish();
    OnAnimationEnd.Raise(*this);
    while (particles->IsAnyAlive()) co_await Frame();
    if (settings) {
        DropAnimator::DespawnParticleEffect(this);
    } else {
        Despawn();
    }
}

// The movement is independent of the frame rate.
void AttractedParticles::Attract() {
    constexpr double FramesPerSecond = 60;
    const Vec3 destination = GetPosition(*to);
    const auto frames = static_cast<float>(Time::Delta() * FramesPerSecond);
    for (Particles::Particle& piece : particles->Live()) {
        // A new particle reads the curve at 0.1, and one at the end of its life at 1.1.
        const float power = Clamp01(attractionPowerCurve.At(1.1f - piece.remaining / piece.life));
        // With a power of 0.2 at 30 frames per second, 1 - 0.8^2 = 0.36, the same as two steps of
        // 0.2 at 60.
        piece.position = Lerp(piece.position, destination, 1 - std::pow(1 - power, frames));
    }
}

// A hit is inferred from a drop in the live count, so a particle arrives when its life ends, not
// when it touches the destination. If 3 are outstanding and 1 is live, two hits are reported, both
// with a false flag; the flag is true when the count reaches 0.
void AttractedParticles::ReportHits(const Action<bool>& onHit) {
    while (currentParticleCount > particles->LiveCount()) {
        const bool isLast = --currentParticleCount == 0;
        if (onHit) onHit(isLast);
        OnAnimationHit.Raise(*this, isLast);
    }
}

}  // namespace Tolvar::SDK
