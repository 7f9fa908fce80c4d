/*
 * Keeps a list of the enabled obstacles and one change counter for them. Setting a box, filling
 * fields, enabling and disabling raise the counter directly, while moves are found by comparing
 * places when Version is called. Boxes turns the list into unwalkable rectangles.
 */
#include "engine/navigation/NavObstacle.h"

#include "engine/scene/SceneObject.h"

namespace Engine {

void NavObstacle::Describe(TypeBuilder<NavObstacle>& type) {
    type.Name("NavObstacle").Base<Component>().Field("center", &NavObstacle::center).Field("size", &NavObstacle::size);
}

void NavObstacle::SetBox(Vec3 newCenter, Vec3 newSize) {
    center = newCenter;
    size = newSize;
    ++changes;
}

void NavObstacle::OnEnable() {
    all.push_back(this);
    ++changes;
}

void NavObstacle::OnDisable() {
    std::erase(all, this);
    ++changes;
}

uint64_t NavObstacle::Version() {
    for (NavObstacle* obstacle : all) {
        const unsigned place = obstacle->GetObject().PlaceVersion();
        // Storing the new place while comparing makes one move count once.
        if (std::exchange(obstacle->placeSeen, place) != place) ++changes;
    }
    return changes;
}

std::vector<NavBox> NavObstacle::Boxes() {
    std::vector<NavBox> boxes;
    boxes.reserve(all.size());
    for (const NavObstacle* obstacle : all) {
        const SceneObject& object = obstacle->GetObject();
        const Quaternion rotation = object.Rotation();
        // Only the heading is kept, since navigation boxes lie on the ground.
        const float yaw = rotation == Quaternion() ? 0 : rotation.ToEuler().y;
        boxes.push_back({object.Position() + rotation * obstacle->center, obstacle->size, NavBox::NotWalkable, yaw});
    }
    return boxes;
}

}  // namespace Engine
