#pragma once

namespace Engine {

/// Makes all classes of the engine known by name, before anything is loaded.
void RegisterEngineTypes();

}  // namespace Engine
