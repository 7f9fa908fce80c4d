#pragma once

#include <vector>

#include "core/Core.h"

namespace Tolvar::SDK {

class IMapObject;
class Node;

/// The strips around objects that keep others at a distance. So far none has one.
class SafetyZones {
public:
    static std::vector<IMapObject*> GetSafetyObjects(const Node&) { return {}; }
};

}  // namespace Tolvar::SDK
