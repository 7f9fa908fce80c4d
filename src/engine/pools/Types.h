#pragma once

namespace Engine {

void RegisterPoolTypes();

}  // namespace Engine
