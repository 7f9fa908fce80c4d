#pragma once

namespace Engine {

void RegisterAssetTypes();

}  // namespace Engine
