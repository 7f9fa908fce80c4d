#pragma once

#include "engine/navigation/Navigation.h"
#include "engine/scene/Component.h"

namespace Engine {

/// Cuts a box out of the navigation mesh while it is enabled. The box moves and turns with its object but ignores its
/// scale, so that a bouncing building causes no rebuilds. The mesh follows at the end of the frame.
class NavObstacle final : public Component {
public:
    static void Describe(TypeBuilder<NavObstacle>& type);

    Vec3 Center() const { return center; }
    Vec3 Size() const { return size; }
    void SetBox(Vec3 newCenter, Vec3 newSize);

    /// Returns a number that changes when an obstacle is enabled, disabled, resized or moved.
    static uint64_t Version();
    /// Returns the boxes of all enabled obstacles in world space.
    static std::vector<NavBox> Boxes();

    void OnFilled() override { ++changes; }
    void OnEnable() override;
    void OnDisable() override;

private:
    static inline std::vector<NavObstacle*> all;
    static inline uint64_t changes = 1;

    Vec3 center, size{1, 1, 1};
    unsigned placeSeen = 0;
};

}  // namespace Engine
