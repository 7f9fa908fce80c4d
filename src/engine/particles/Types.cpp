/*
 * Adds the particle component to the engine's type registry.
 */
#include "engine/particles/Types.h"

#include "engine/particles/Particles.h"

namespace Engine {

void RegisterParticleTypes() { Type::Register<Particles>(); }

}  // namespace Engine
