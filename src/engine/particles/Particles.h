#pragma once

#include "engine/chance/Random.h"
#include "engine/drawing/Drawable.h"
#include "engine/drawing/Sprite.h"
#include "engine/events/Event.h"

namespace Engine {

/// Small pictures that rise, fly and fade: smoke, puffs, sparks, items on their way to a counter.
class Particles final : public Drawable {
public:
    /// Places and directions are in the world or in the space of the object: see IsInWorld.
    struct Particle {
        Vec3 position, velocity;
        float life = 1, remaining = 1;  // seconds: from its start, and from now
        float size = 1, angle = 0, spin = 0;
        Color color;
    };

    static void Describe(TypeBuilder<Particles>& type);

    // With all Particles below this one, the inactive ones too; these begin once they are active.
    void Play();
    /// No new ones come; the living go on to their end.
    void Stop();
    void Clear();
    /// Whether it or one below is alive.
    bool IsAnyAlive() const;

    /// At once, whether it plays or not; they count from now on.
    void Emit(int count);
    void Emit(int count, Vec3 position);
    /// Whether particles live or may still come.
    bool IsAlive() const { return playing || !live.empty(); }
    bool IsPlaying() const { return playing; }
    /// The living, to read and to change.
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
    /// Whether particles stay where they are when the object moves.
    bool IsInWorld() const { return inWorld; }
    void SetInWorld(bool isInWorld) { inWorld = isInWorld; }
    /// How fast its time runs.
    float Speed() const { return speed; }
    void SetSpeed(float newSpeed) { speed = newSpeed; }

    Bounds WorldBounds() const override;
    void Draw(Gpu::Pass& pass, const Camera& camera) override;
    void OnEnable() override;
    void OnDisable() override;

    /// All that are alive, by the time of this frame.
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
    int burst = 0;  // at the beginning of each round of `duration`
    bool loop = false, playOnEnable = true, inWorld = false;
    Vec3 emitterSize;
    Vec3 velocity, velocitySpread, acceleration;
    Vec2 life{1, 1}, size{1, 1}, angle, spin;  // each particle gets a value from x to y; degrees, degrees a second
    Color firstColor, secondColor;
    float endSize = 1;              // what a particle's size is multiplied by in the end
    float fadeIn = 0, fadeOut = 0;  // shares of its life

    Random random{nextSeed++};
    std::vector<Particle> live;
    size_t seen = 0;  // as many of them have been alive for a frame
    float time = 0;   // since the beginning of this round; negative before the first
    float due = 0;    // particles to come, with the part of the next one
    bool playing = false, isRunning = false;
};

}  // namespace Engine
