/*
 * Turns flat objects to match the camera's rotation and then fixes up their scale. Both components
 * go through the static ApplyBillboardRotation: Billboard when it is enabled, reparented or
 * resized, BillboardRealtime on each view update. The rotation is set first, because ApplyFlip
 * turns the object relative to it and the final y scale is derived from the x scale that ApplyFlip
 * leaves.
 */
#include "presentation/behaviours/Billboard.h"

#include <cmath>

#include "core/extensions/ExVectors.h"
#include "engine/drawing/Camera.h"

namespace Tolvar::SDK {

namespace {

Quaternion WithoutRoll(Quaternion rotation) {
    const Vec3 angles = rotation.ToEuler();
    return Quaternion::Euler({angles.x, angles.y, 0});
}

// Works from absolute scales, so repeated calls don't toggle a mirrored object back and forth.
void ApplyFlip(SceneObject& object, bool flip, bool withScale) {
    const Vec3 scale = object.LocalScale(), positive = ExVectors::Abs(scale);
    if (flip && withScale) {
        object.SetLocalScale({-positive.x, positive.y, positive.z});
    } else if (flip) {
        // This half turn is relative, so the caller must have set a fresh rotation; a second call
        // on its own would undo it.
        object.Turn({0, 180, 0});
        object.SetLocalScale(positive);
    } else if (scale.x < 0) {
        // Clears the mirroring left by an earlier flip with scale.
        object.SetLocalScale(positive);
    }
}

}  // namespace

void Billboard::Describe(TypeBuilder<Billboard>& type) {
    type.Name("Tolvar.SDK.Billboard")
        .Base<Component>()
        .Field("FlipRandom", &Billboard::FlipRandom)
        .Field("Flip", &Billboard::Flip)
        .Field("FlipWithScale", &Billboard::FlipWithScale)
        .Field("InvertRotation", &Billboard::InvertRotation)
        .Field("Vertical", &Billboard::Vertical)
        .Field("DoNotChangeMaterial", &Billboard::DoNotChangeMaterial);
}

void Billboard::ApplyBillboardRotation(SceneObject& object, const BillboardRotation& how, Ref<Camera> camera) {
    if (!camera) camera = Camera::Main();
    if (!camera) return;
    const Quaternion seen = camera->GetObject().Rotation();
    const Quaternion rotation = how.invertRotation ? seen.Inverse() : WithoutRoll(seen);
    object.SetRotation(rotation);
    // Removing the roll in world space can still leave some relative to a turned parent, hence the
    // second pass on the local rotation.
    if (how.nullifyZ && !how.invertRotation) object.SetLocalRotation(WithoutRoll(object.LocalRotation()));
    float stretch = 1;
    if (how.vertical) {
        const Vec3 angles = rotation.ToEuler();
        object.SetRotation(Quaternion::Euler({0, angles.y, 0}));
        // A camera pitched by 60 degrees sees an upright picture at cos 60 = 0.5 of its height, so
        // the stretch is 2.
        stretch = 1 / std::cos(angles.x * DegreesToRadians);
    }
    ApplyFlip(object, how.flip, how.flipWithScale);
    const Vec3 scale = object.LocalScale();
    // Starting from x and not from the old y keeps the stretch from growing with each call: x = -3
    // and stretch 2 give y = 6 every time.
    object.SetLocalScale({scale.x, std::abs(scale.x) * stretch, scale.z});
}

void Billboard::ApplyBillboardRotation(SceneObject& object, Quaternion rotation, bool flip, bool flipWithScale) {
    object.SetRotation(WithoutRoll(rotation));
    ApplyFlip(object, flip, flipWithScale);
}

void Billboard::UpdateOrientation() {
    ApplyBillboardRotation(
        GetObject(),
        {.flip = GetFlipped(), .flipWithScale = FlipWithScale, .invertRotation = InvertRotation, .vertical = Vertical});
}

bool Billboard::GetFlipped() const {
    if (!FlipRandom) return Flip;
    // Left of or below the origin the result is NaN, which means not flipped.
    const Vec3 place = GetObject().Position();
    // The remainder lies between 0 and 20, and its upper half means flipped. It depends on the
    // position alone, so an object gets the same answer each time until it moves.
    return std::fmod(std::pow(place.x * 4172.452f, 1.8f) + std::pow(place.y * 2409.124f, 4.2f), 20.0f) >= 10;
}

void Billboard::SetSize(const SizeInfo& info) {
    Flip = info.IsFlipped && info.RootFlip == RootFlipMode::None;
    // While inactive, the flip is only stored; OnEnable applies it later.
    if (IsActiveAndEnabled()) UpdateOrientation();
}

// With Flip off, the next OnEnable would reach ApplyFlip and make the negative scale positive
// again.
void Billboard::OnDisable() {
    // Preserve mirroring that other code has applied in the meantime.
    if (GetObject().LocalScale().x < 0) Flip = FlipWithScale = true;
}

void Billboard::OnParentChanged() {
    if (IsActiveAndEnabled()) UpdateOrientation();
}

void BillboardRealtime::Describe(TypeBuilder<BillboardRealtime>& type) {
    type.Name("Tolvar.SDK.BillboardRealtime").Base<Component>().Field("NullifyZ", &BillboardRealtime::nullifyZ);
}

// No flip is requested here, so a negative x scale set elsewhere becomes positive again.
void BillboardRealtime::OnViewUpdate() { Billboard::ApplyBillboardRotation(GetObject(), {.nullifyZ = nullifyZ}); }

}  // namespace Tolvar::SDK
