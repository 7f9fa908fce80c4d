/*
 * Makes an object tappable in one of two ways: a static one claims map cells through
 * Map::ObjectPut, a dynamic one gets a physics shape and the clickable layer. Enabling, starting,
 * disabling and changing the mode lead to SetClickable, which sets the layer and, once OnStart has
 * found an initialized map, puts the object on its cells or takes it off. Two static lists follow
 * the life cycle, one from creation to destruction, the other while enabled.
 */
#include "world/map/MapCollider.h"

#include "core/extensions/ExVectors.h"
#include "core/extensions/IEditableBounds.h"
#include "engine/physics/Shape.h"
#include "presentation/tweeners/TweenScale.h"
#include "world/map/LayersManager.h"
#include "world/map/Map.h"

namespace Tolvar::SDK {

constinit StaticEvent<MapCollider&> MapCollider::OnEnabled, MapCollider::OnDisabled;
constinit std::vector<Ref<MapCollider>> MapCollider::active, MapCollider::existing;

void MapCollider::Describe(TypeBuilder<MapCollider>& type) {
    type.Name("Tolvar.SDK.World.MapCollider")
        .Base<Component>()
        .Field("isDynamic", &MapCollider::isDynamic)
        .Field("is2D", &MapCollider::is2D)
        .Field("isClickable", &MapCollider::isClickable)
        .Field("isFlipped", &MapCollider::isFlipped)
        .Field("size", &MapCollider::size)
        .Field("scaleRoot", &MapCollider::scaleRoot);
}

void MapCollider::OnCreate() {
    existing.emplace_back(this);
    if (IsFlipable()) baseScale = ExVectors::Abs(scaleRoot->LocalScale());
    ApplyFlip();
}

void MapCollider::OnEnable() {
    // Until OnStart has run, isInitialized is false, so this sets just the layer and OnStart
    // claims the cells. A later enable claims them here.
    if (isClickable) SetClickable(true);
    active.emplace_back(this);
    OnEnabled.Raise(*this);
}

// The map starts before all objects on it.
void MapCollider::OnStart() {
    isInitialized = Map::IsInitialized();
    if (!isInitialized) isDynamic = true;
    if (isDynamic) {
        ApplyDynamic();
    } else if (isClickable) {
        SetClickable(true);
    }
}

void MapCollider::OnDisable() {
    SetClickable(false);
    std::erase(active, this);
    OnDisabled.Raise(*this);
}

void MapCollider::OnDestroy() { std::erase(existing, this); }

Vec3 MapCollider::GetSize(bool applyFlip) const { return ExVectors::FlipXZ(size, applyFlip && isFlipped); }

void MapCollider::SetSize(Vec3 newSize) {
    if (newSize == Size()) return;
    // The stored size is unflipped. Flipping the placed size a second time recovers it, so
    // GetSize(true) returns newSize again.
    size = ExVectors::FlipXZ(newSize, isFlipped);
    ApplySize();
}

void MapCollider::SetFlipped(bool flipped) {
    if (!IsFlipable()) return;
    isFlipped = flipped;
    ApplyFlip();
}

void MapCollider::ApplyFlip() {
    if (!scaleRoot) return;
    // Take the absolute value first, so that applying the same flip twice doesn't mirror the
    // object back.
    const Vec3 scale = ExVectors::Abs(scaleRoot->LocalScale());
    scaleRoot->SetLocalScale({isFlipped ? -scale.x : scale.x, scale.y, scale.z});
}

void MapCollider::SetIsClickable(bool clickable) {
    if (std::exchange(isClickable, clickable) != clickable) SetClickable(clickable);
}

void MapCollider::SetClickable(bool clickable) {
    const Ref<Map>& map = Map::Instance();
    // Set the layer before the early return, because a dynamic object is found by raycast even
    // without a map.
    GetObject().SetLayer(clickable && isDynamic ? LayersManager::clickableLayer() : SceneObject::DefaultLayer);
    if (!isInitialized || !map) return;
    if (clickable) {
        // For a dynamic object, ObjectPut releases the old cells and claims none, so a switch to
        // dynamic also clears the map.
        map->ObjectPut(*this);
    } else {
        map->ObjectRemove(*this);
    }
}

void MapCollider::SetDynamic(bool dynamic) {
    if (std::exchange(isDynamic, dynamic) != dynamic) ApplyDynamic();
}

void MapCollider::ApplyDynamic() {
    const Ref<Shape> shape = Find<Shape>();
    if (isDynamic) {
        if (!shape) GetObject().Add<BoxShape>();
        ApplySize();
    } else if (shape) {
        shape->DestroyNow();
    }
    SetClickable(isClickable && IsActiveAndEnabled());
}

void MapCollider::ApplySize() {
    if (const Ref<Shape> shape = Find<Shape>()) IEditableBounds::ApplySize(*shape, {.Size = size});
}

void MapCollider::OnTap() {
    PlayReflexion();
    OnClick.Raise();
}

void MapCollider::PlayReflexion() {
    if (!scaleRoot) return;
    // Wide objects deform less.
    const float share = std::min(6 / (size.x + size.z), 1.0f);
    // Blends the deformation towards no change. A 2 by 2 object has a share of 1 and keeps 1.1; a
    // 6 by 6 one has 6 / 12 = 0.5 and gets 1.05.
    const auto stage = [&](float across, float up) {
        return Lerp(Vec3{1, 1, 1}, Vec3{across, up, is2D ? 1 : across}, share);
    };
    TweenScaleMulti::Begin(*scaleRoot, 0.3f, baseScale, {{1, 1, 1}, stage(1.1f, 0.8f), stage(0.95f, 1.1f), {1, 1, 1}});
}

}  // namespace Tolvar::SDK
