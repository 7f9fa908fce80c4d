#pragma once

namespace Engine {

void RegisterParticleTypes();

}  // namespace Engine
