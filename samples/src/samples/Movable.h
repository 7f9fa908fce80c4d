#pragma once

#include "world/map/MapCollider.h"

namespace Samples {

using namespace Engine;

/// Sample: a piece of scenery that the player can drag to any free grass.
class Movable final : public Tolvar::SDK::MapCollider, public Tolvar::SDK::IMapObjectDraggable {
public:
    static void Describe(TypeBuilder<Movable>& type);

    std::vector<const Tolvar::SDK::INodeChecker*> GetNodeCheckers() const override;
    bool Draggable() const override { return true; }
    void OnTapCharged() override;
    void OnDragStart() override;
    void OnDragEnd() override;

private:
    void MoveView(Vec3 place, int order);
};

}  // namespace Samples
