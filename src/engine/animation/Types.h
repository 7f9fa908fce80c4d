#pragma once

namespace Engine {

void RegisterAnimationTypes();

}  // namespace Engine
