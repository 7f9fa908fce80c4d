#pragma once

namespace Engine {

void RegisterGraphTypes();

}  // namespace Engine
