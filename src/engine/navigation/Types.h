#pragma once

namespace Engine {

void RegisterNavigationTypes();

}  // namespace Engine
