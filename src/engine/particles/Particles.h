#pragma once

#include "engine/chance/Random.h"
#include "engine/drawing/Drawable.h"
#include "engine/drawing/Sprite.h"
#include "engine/events/Event.h"

namespace Engine {

/// A particle system, for smoke, puffs, sparks and items that fly to a counter.
class Particles final : public Drawable {
public:
    /// Places and directions are in the world or in the space of the object: see IsInWorld.
    struct Particle {
        Vec3 position, velocity;
        float life = 1, remaining = 1;  // the total and the remaining lifetime, in seconds
        float size = 1, angle = 0, spin = 0;
        Color color;
    };

    static void Describe(TypeBuilder<Particles>& type);

    // Starts this system and all below it. Inactive ones start when they become active.
    void Play();
    /// Stops emitting. Existing particles live out their time.
    void Stop();
    void Clear();
    /// Clears the particles and plays from the start, simulating 0 seconds: the first burst exists on return.
    void Replay();
    /// Returns whether this system or any below it is alive.
    bool IsAnyAlive() const;

    /// Emits `count` particles immediately, even if the system isn't playing.
    void Emit(int count);
    void Emit(int count, Vec3 position);
    /// Returns whether particles live or may still come.
    bool IsAlive() const { return playing || !live.empty(); }
    bool IsPlaying() const { return playing; }
    /// Returns the live particles, which the caller may modify.
    std::span<Particle> Live() { return live; }
    int LiveCount() const { return static_cast<int>(live.size()); }
    /// Raised when the last particle is gone and no more will come.
    Event<> OnEnded;

    /// Seconds for which it emits, and the longest that a particle lives.
    float Duration() const { return duration; }
    float LongestLife() const { return life.y; }
    void SetSeed(uint64_t seed) { random = Random(seed); }
    Ref<Sprite> GetSprite() const { return sprite; }
    void SetSprite(Ref<Sprite> newSprite) { sprite = newSprite; }
    /// Particles a second.
    float Rate() const { return rate; }
    void SetRate(float perSecond) { rate = perSecond; }
    /// Each new particle gets a colour between the two.
    void SetStartColors(Color first, Color second);
    /// The box in which they appear, in the space of the object.
    Vec3 EmitterSize() const { return emitterSize; }
    void SetEmitterSize(Vec3 newSize) { emitterSize = newSize; }
    /// Returns whether particles stay where they are when the object moves.
    bool IsInWorld() const { return inWorld; }
    void SetInWorld(bool isInWorld) { inWorld = isInWorld; }
    /// Returns the time scale of the simulation.
    float Speed() const { return speed; }
    void SetSpeed(float newSpeed) { speed = newSpeed; }

    Bounds WorldBounds() const override;
    void Draw(Gpu::Pass& pass, const Camera& camera) override;
    void OnEnable() override;
    void OnDisable() override;

    /// Advances all live systems by this frame's time.
    static void SimulateAll();

private:
    std::vector<Ref<Particles>> AllBelow() const { return GetObject().FindAllBelow<Particles>(Search::All); }
    void Begin();
    void Run();
    void Rest();
    void Simulate(float seconds);
    void EmitDue(float seconds);
    void Add(float age = 0);
    void Age(Particle& particle, float seconds) const;

    static inline std::vector<Particles*> running;
    static inline std::vector<std::vector<Particle>> spareMemory;
    static inline uint64_t nextSeed = 0;

    Ref<Sprite> sprite;
    float duration = 1, rate = 10, speed = 1;
    int burst = 0;  // particles emitted at the start of each cycle
    bool loop = false, playOnEnable = true, inWorld = false;
    Vec3 emitterSize;
    Vec3 velocity, velocitySpread, acceleration;
    Vec2 outward;    // the range of an additional speed in a random direction, for round bursts
    float drag = 0;  // the share of its speed that a particle loses in a second
    /// Random ranges from x to y; angle in degrees, spin in degrees per second.
    Vec2 life{1, 1}, size{1, 1}, angle, spin;
    Color firstColor, secondColor;
    float endSize = 1;              // the size multiplier at the end of a particle's life
    float fadeIn = 0, fadeOut = 0;  // fractions of the lifetime

    Random random{nextSeed++};
    std::vector<Particle> live;
    size_t seen = 0;  // the number of particles that are at least one frame old
    float time = 0;   // since the beginning of this round; negative before the first
    float due = 0;    // particles still to emit, including a fraction
    bool playing = false, isRunning = false;
};

}  // namespace Engine
