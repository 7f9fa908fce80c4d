/*
 * Simulates particle systems and draws them as sprites that face the camera. SimulateAll steps the
 * systems in `running`: each ages the particles it already had, emits those now due and notes how
 * many it has seen. `playing` means that a system emits by itself, `isRunning` that it is
 * simulated, so a stopped system can go on ageing its particles. Run puts a system on the list,
 * and Rest passes its memory on to the next one that runs. Draw builds one batch of quads from the
 * live particles.
 */
#include "engine/particles/Particles.h"

#include <algorithm>

#include "engine/drawing/Camera.h"
#include "engine/gpu/Mesh.h"
#include "engine/log/Log.h"
#include "engine/time/Time.h"

namespace Engine {

void Particles::Describe(TypeBuilder<Particles>& type) {
    type.Name("Particles")
        .Base<Drawable>()
        .Field("sprite", &Particles::sprite)
        .Field("duration", &Particles::duration)
        .Field("loop", &Particles::loop)
        .Field("playOnEnable", &Particles::playOnEnable)
        .Field("inWorld", &Particles::inWorld)
        .Field("rate", &Particles::rate)
        .Field("burst", &Particles::burst)
        .Field("speed", &Particles::speed)
        .Field("emitterSize", &Particles::emitterSize)
        .Field("velocity", &Particles::velocity)
        .Field("velocitySpread", &Particles::velocitySpread)
        .Field("acceleration", &Particles::acceleration)
        .Field("outward", &Particles::outward)
        .Field("drag", &Particles::drag)
        .Field("life", &Particles::life)
        .Field("size", &Particles::size)
        .Field("endSize", &Particles::endSize)
        .Field("angle", &Particles::angle)
        .Field("spin", &Particles::spin)
        .Field("firstColor", &Particles::firstColor)
        .Field("secondColor", &Particles::secondColor)
        .Field("fadeIn", &Particles::fadeIn)
        .Field("fadeOut", &Particles::fadeOut)
        .Operation("Play", &Particles::Play)
        .Operation("Replay", &Particles::Replay)
        .Operation("Stop", &Particles::Stop);
}

// Playing -------------------------------------------------------------------------------------------------------------

void Particles::Play() {
    // Begin ignores a system that is already playing, so this doesn't restart a round; Replay
    // does.
    for (const Ref<Particles>& particles : AllBelow()) particles->Begin();
}

void Particles::Stop() {
    // This ends emission only. Live particles stay and age until their time is up.
    for (const Ref<Particles>& particles : AllBelow()) particles->playing = false;
}

void Particles::Clear() {
    for (const Ref<Particles>& particles : AllBelow()) {
        particles->live.clear();
        // Reset together with `live`, or new particles would pass for old ones and be aged in
        // their first frame.
        particles->seen = 0;
    }
}

void Particles::Replay() {
    // Begin returns early while `playing` is set, so stopping must come first.
    Stop();
    Clear();
    for (const Ref<Particles>& particles : AllBelow()) {
        particles->Begin();
        // Emits the first burst now instead of at the next SimulateAll. A disabled system isn't
        // running and is left out.
        if (particles->isRunning) particles->EmitDue(0);
    }
}

bool Particles::IsAnyAlive() const {
    return std::ranges::any_of(AllBelow(), [](const Ref<Particles>& particles) { return particles->IsAlive(); });
}

void Particles::OnEnable() {
    Drawable::OnEnable();
    if (playOnEnable) Begin();
    // Covers a Play that came while the system was disabled: `playing` was already set, so Begin
    // would do nothing.
    if (playing) Run();
}

void Particles::OnDisable() {
    Drawable::OnDisable();
    playing = false;
    // This must come before Rest, which clears the flag that is tested here.
    if (isRunning) std::erase(running, this);
    Rest();
}

void Particles::Begin() {
    if (playing) return;
    playing = true;
    // A negative time tells EmitDue that the first round hasn't begun.
    time = -1;
    Run();
}

// A disabled system starts when it is enabled.
void Particles::Run() {
    if (isRunning || !IsActiveAndEnabled()) return;
    isRunning = true;
    running.push_back(this);
    if (spareMemory.empty()) return;
    live = std::move(spareMemory.back());
    spareMemory.pop_back();
}

void Particles::Rest() {
    if (!isRunning) return;
    isRunning = false;
    live.clear();
    seen = 0;
    // The cleared vector keeps its capacity, which the next Run takes over without allocating.
    spareMemory.push_back(std::exchange(live, {}));
}

void Particles::SimulateAll() {
    if (running.empty()) return;
    SortAnew();
    std::vector<Ref<Particles>> ended;
    for (Particles* particles : running) {
        particles->Simulate(static_cast<float>(Time::Delta()) * particles->speed);
        if (particles->IsAlive()) continue;
        particles->Rest();
        ended.emplace_back(particles);
    }
    // Systems leave the list after the loop, since erasing within it would disturb the iteration.
    std::erase_if(running, [](const Particles* particles) { return !particles->isRunning; });
    // Handlers run last because they may enable, disable or destroy systems, which changes
    // `running`. The Ref shows whether an earlier handler destroyed this one.
    for (const Ref<Particles>& particles : ended) {
        if (particles) Guard(particles.Get(), [&] { particles->OnEnded.Raise(); });
    }
}

// The particles -------------------------------------------------------------------------------------------------------

void Particles::SetStartColors(Color first, Color second) {
    // Live particles keep their colour, since Add picks it at birth.
    firstColor = first;
    secondColor = second;
}

void Particles::Emit(int count) {
    Run();
    // Run has no effect on a disabled system, which therefore emits nothing.
    for (int i = 0; isRunning && i < count; ++i) Add();
}

// The position is in world space if `inWorld` is set, otherwise in the space of the object. It
// replaces the random place in the emitter.
void Particles::Emit(int count, Vec3 position) {
    const size_t before = live.size();
    Emit(count);
    for (size_t i = before; i < live.size(); ++i) live[i].position = position;
}

void Particles::Simulate(float seconds) {
    // Particles emitted in this frame aren't aged, so that each is drawn at least once however long the frame is.
    for (Particle& particle : Live().first(std::min(seen, live.size()))) Age(particle, seconds);
    std::erase_if(live, [](const Particle& particle) { return particle.remaining <= 0; });
    if (playing) EmitDue(seconds);
    // New particles join at the end and erasing keeps the order, so a count is enough to tell old
    // from new.
    seen = live.size();
}

// Emits what falls due within `seconds`, giving each particle the age it would have reached by the
// end of the step. With a rate of 10, `due` at 0.5 and a step of 0.26, `due` becomes 3.1: three
// particles are added with ages of 0.21, 0.11 and 0.01, and 0.1 is carried over.
void Particles::EmitDue(float seconds) {
    // The lower limit keeps a looping system with no duration from starting rounds forever.
    const float length = std::max(duration, 0.01f);
    // Skip time from which no particle could still be alive.
    float left = std::min(seconds, length + life.y);
    const auto beginRound = [&] {
        time = 0;
        for (int i = 0; i < burst; ++i) Add(left);
    };
    if (time < 0) {
        // The first round starts at the end of the step, so its burst has an age of 0.
        left = due = 0;
        beginRound();
    }
    // One step may span several rounds. With a length of 1, a time of 0.9 and 0.3 left, the first
    // pass uses 0.1 and ends the round; the next burst gets an age of 0.2, and that 0.2 then runs
    // in the new round.
    while (playing) {
        const float step = std::min(left, length - time);
        time += step;
        left -= step;
        for (due += step * rate; due >= 1; --due) Add(left + (due - 1) / rate);
        if (time < length) return;
        playing = loop;
        if (loop) beginRound();
    }
}

void Particles::Add(float age) {
    const auto pick = [&](Vec2 range) { return random.Between(range.x, range.y); };
    const auto spread = [&](float most) { return random.Between(-most, most); };
    Particle& added = live.emplace_back();
    added.position = random.InBox({{}, emitterSize});
    added.velocity = velocity + Vec3{spread(velocitySpread.x), spread(velocitySpread.y), spread(velocitySpread.z)};
    if (outward != Vec2{}) {
        // A uniform height and a uniform turn spread the directions evenly over a sphere. The
        // width keeps the length at 1: a height of 0.6 gives a width of 0.8.
        const float height = spread(1), turn = spread(Pi), width = std::sqrt(1 - height * height);
        added.velocity += Vec3{width * std::cos(turn), height, width * std::sin(turn)} * pick(outward);
    }
    // Converted once at birth, so the particle stays behind when the object moves, and
    // `acceleration` then acts along the world's axes.
    if (inWorld) {
        const Matrix4& world = GetObject().ToWorld();
        added.position = world.Point(added.position);
        added.velocity = world.Direction(added.velocity);
    }
    added.life = added.remaining = pick(life);
    added.size = pick(size);
    added.angle = pick(angle);
    added.spin = pick(spin);
    added.color = Lerp(firstColor, secondColor, random.Unit());
    Age(added, age);
    // Drops a particle that has outlived its life within the step, or was given none.
    if (added.remaining <= 0) live.pop_back();
}

void Particles::Age(Particle& particle, float seconds) const {
    particle.velocity += acceleration * seconds;
    // Drag is the share of velocity lost per second, so it mustn't exceed 1. At 0.5, one second
    // leaves half, and two half seconds leave the same.
    if (drag > 0) particle.velocity = particle.velocity * std::pow(1 - drag, seconds);
    particle.position += particle.velocity * seconds;
    particle.angle += particle.spin * seconds;
    particle.remaining -= seconds;
}

// Drawing -------------------------------------------------------------------------------------------------------------

Bounds Particles::WorldBounds() const {
    if (live.empty()) return {GetObject().Position(), {}};
    // Starts at a particle, as an empty box at the origin would stretch the bounds to there.
    Bounds bounds{live.front().position, {}};
    float largest = 0;
    for (const Particle& particle : live) {
        bounds = bounds.Including(particle.position);
        largest = std::max(largest, particle.size);
    }
    if (!inWorld) bounds = bounds.Through(GetObject().ToWorld());
    // Wide enough for a long picture that lies across.
    bounds.size += Vec3{2, 2, 2} * largest * std::max(endSize, 1.0f) * GetObject().Scale().Length();
    return bounds;
}

void Particles::Draw(Gpu::Pass& pass, const Camera& camera) {
    const Ref<Texture> texture = sprite ? sprite->Picture() : nullptr;
    if (!texture || live.empty()) return;
    // Particles in the world already have world positions, so they need no transform.
    const Matrix4 world = inWorld ? Matrix4() : GetObject().ToWorld();
    const Vec3 right = camera.GetObject().RightAxis(), up = camera.GetObject().UpAxis();
    const Rectangle uv = sprite->Uv(), trim = sprite->Trim();
    // The height of the whole picture is the particle's size.
    const float scale = GetObject().Scale().y / sprite->Size().y;
    // The corners of the trimmed picture, measured from the centre of the whole one. For a size of
    // 40 by 20, a trim of 20 by 10 at (10, 5) and an object scale of 1, they are (-0.5, -0.25) and
    // (0.5, 0.25).
    const Vec2 low = (trim.position - sprite->Size() * 0.5f) * scale, high = low + trim.size * scale;

    // Kept between calls for their capacity, so they must be cleared first.
    static std::vector<Gpu::Vertex> vertices;
    static std::vector<uint32_t> indices;
    vertices.clear();
    indices.clear();
    for (const Particle& particle : live) {
        const float age = 1 - particle.remaining / particle.life;
        // Fades are shares of the life, and 0 turns one off. With a `fadeIn` of 0.2 and a
        // `fadeOut` of 0.5, the opacity is 0.5 at an age of 0.1 and again at 0.75.
        const float opacity = std::min(fadeIn > 0 ? age / fadeIn : 1, fadeOut > 0 ? (1 - age) / fadeOut : 1);
        const Color8 tint = ToColor8(particle.color.WithAlpha(particle.color.a * Clamp01(opacity)));
        const float height = particle.size * Lerp(1, endSize, age), turn = particle.angle * DegreesToRadians;
        // Turns the camera's axes within its plane, so a spinning particle still faces the camera.
        const Vec3 x = (right * std::cos(turn) + up * std::sin(turn)) * height;
        const Vec3 y = (up * std::cos(turn) - right * std::sin(turn)) * height, middle = world.Point(particle.position);
        const auto first = static_cast<uint32_t>(vertices.size());
        vertices.push_back({middle + x * low.x + y * low.y, tint, {uv.Left(), uv.Bottom()}});
        vertices.push_back({middle + x * high.x + y * low.y, tint, {uv.Right(), uv.Bottom()}});
        vertices.push_back({middle + x * high.x + y * high.y, tint, {uv.Right(), uv.Top()}});
        vertices.push_back({middle + x * low.x + y * high.y, tint, {uv.Left(), uv.Top()}});
        // Two triangles share the diagonal from corner 0 to 2. The second particle starts at
        // vertex 4 and gets 4, 5, 6, 4, 6, 7.
        for (const uint32_t corner : {0, 1, 2, 0, 2, 3}) indices.push_back(first + corner);
    }
    pass.Draw(Paint(&texture->Picture()), vertices, indices);
}

}  // namespace Engine
