#pragma once

#include <cstdint>

#include "core/Core.h"

namespace Engine {
class SceneObject;
}

/// The layers of tappable objects, as indices and as raycast masks.
namespace Tolvar::SDK::LayersManager {

int clickableLayer();
int areaLayer();
int clickerLayer();

uint32_t clickable();
uint32_t area();
uint32_t clicker();

bool IsInLayerMask(const SceneObject* object, uint32_t mask);

}  // namespace Tolvar::SDK::LayersManager
