#pragma once

#include "world/map/MapCollider.h"

namespace Samples {

using namespace Engine;

/// A piece of scenery that the player can carry to another place: onto grass, and where nothing else stands.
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
