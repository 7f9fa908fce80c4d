#pragma once

namespace Engine {

void RegisterCanvasTypes();

}  // namespace Engine
