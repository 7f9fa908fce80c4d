#pragma once

namespace Engine {

void RegisterTileTypes();

}  // namespace Engine
