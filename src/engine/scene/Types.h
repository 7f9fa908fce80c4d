#pragma once

namespace Engine {

void RegisterSceneTypes();

}  // namespace Engine
