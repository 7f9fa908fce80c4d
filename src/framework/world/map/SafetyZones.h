#pragma once

#include <vector>

#include "core/Core.h"

namespace Tolvar::SDK {

class IMapObject;
class Node;

/// Records the ring of cells around each map object that asks for a free strip (`IMapObjectSafety`). The zones follow
/// the map's events.
class SafetyZones {
public:
    static void Init();
    static void Reset();

    /// Returns the objects whose ring covers `node`.
    static std::vector<IMapObject*> GetSafetyObjects(const Node& node);

private:
    static void SafetyAdd(IMapObject& object);
    static void SafetyRemove(IMapObject& object);
};

}  // namespace Tolvar::SDK
