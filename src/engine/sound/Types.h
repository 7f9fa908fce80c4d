#pragma once

namespace Engine {

void RegisterSoundTypes();

}  // namespace Engine
