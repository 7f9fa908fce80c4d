#pragma once

namespace Engine {

void RegisterDrawingTypes();

}  // namespace Engine
