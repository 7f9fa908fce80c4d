#pragma once

namespace Engine {

void RegisterPhysicsTypes();

}  // namespace Engine
