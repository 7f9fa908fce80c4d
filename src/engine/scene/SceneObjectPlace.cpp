/*
 * Stores local transforms and derives world transforms on demand. The setters mark the object and
 * its descendants as moved, and ToWorld rebuilds an outdated matrix through the parents. World
 * setters convert into the parent's space and then use the local ones, so the counters stay right.
 */
#include "engine/scene/SceneObject.h"

namespace Engine {

void SceneObject::SetLocalPosition(Vec3 position) {
    localPosition = position;
    ++localPositionVersion;
    MarkMoved();
}

void SceneObject::SetLocalRotation(Quaternion rotation) {
    localRotation = rotation;
    MarkMoved();
}

void SceneObject::SetLocalScale(Vec3 scale) {
    localScale = scale;
    MarkMoved();
}

void SceneObject::MarkMoved() {
    ++changesOfAll;
    ++placeVersion;
    worldIsOld = true;
    // This doesn't stop at matrices that are already old, because the placeVersion of each
    // descendant has to rise as well.
    for (SceneObject* child : children) child->MarkMoved();
}

const Matrix4& SceneObject::ToWorld() const {
    if (worldIsOld) {
        worldIsOld = false;
        world = Matrix4::Placement(localPosition, localRotation, localScale);
        if (parent != nullptr) world = parent->ToWorld() * world;
    }
    return world;
}

Vec3 SceneObject::Position() const {
    return parent != nullptr ? parent->ToWorld().Point(localPosition) : localPosition;
}

Quaternion SceneObject::Rotation() const {
    return parent != nullptr ? parent->Rotation() * localRotation : localRotation;
}

Vec3 SceneObject::Scale() const { return parent != nullptr ? parent->Scale() * localScale : localScale; }

void SceneObject::SetPosition(Vec3 position) {
    SetLocalPosition(parent != nullptr ? parent->ToLocal().Point(position) : position);
}

void SceneObject::SetRotation(Quaternion rotation) {
    // Rotation() multiplies by the parent's rotation from the left, which this inverse cancels.
    SetLocalRotation(parent != nullptr ? parent->Rotation().Inverse() * rotation : rotation);
}

}  // namespace Engine
