#pragma once

namespace Engine {

/// Registers all engine classes by name. Call it before loading any content.
void RegisterEngineTypes();

}  // namespace Engine
