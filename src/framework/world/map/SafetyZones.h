#pragma once

#include <vector>

#include "core/Core.h"

namespace Tolvar::SDK {

class IMapObject;
class Node;

/// TODO(safety-zones): Placeholder for the zones that keep objects at a distance; always returns an empty list.
class SafetyZones {
public:
    static std::vector<IMapObject*> GetSafetyObjects(const Node&) { return {}; }
};

}  // namespace Tolvar::SDK
