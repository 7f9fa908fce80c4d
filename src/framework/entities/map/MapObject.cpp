/*
 * Ties a view in the scene to the map data of the entity it shows. Init() attaches the data;
 * without it the size is empty and the flags read from it are false. Size and placement rules are
 * read from the data on demand, whereas the flip is held on both sides and SetFlipped() writes
 * both. A change of the footprint must reach the map through ApplyToMap() or, during a drag,
 * StartDrag().
 */
#include "entities/map/MapObject.h"

#include "core/extensions/ExVectors.h"
#include "engine/physics/Shape.h"
#include "entities/base/EntityBase.h"
#include "entities/map/ComponentMapObject.h"
#include "presentation/behaviours/Billboard.h"
#include "world/map/LayersManager.h"
#include "world/map/Map.h"

namespace Tolvar::SDK {

// With constinit both events are ready before any dynamic initialisation, so static objects
// elsewhere can add listeners at start-up.
constinit StaticEvent<MapObject&> MapObject::OnInit, MapObject::OnRemove;

void MapObject::Describe(TypeBuilder<MapObject>& type) {
    type.Name("Tolvar.SDK.World.MapObject")
        .Base<Component>()
        .Field("is2DRoot", &MapObject::is2DRoot)
        .Field("scalingRoot", &MapObject::scalingRoot);
}

void MapObject::OnCreate() {
    GetObject().SetLayer(LayersManager::clickableLayer());
    if (!scalingRoot) {
        const Ref<Billboard> billboard = GetObject().FindBelow<Billboard>();
        // A disabled billboard does not count: the object itself becomes the root, and its scale
        // is not read.
        is2DRoot = billboard && billboard->IsEnabled();
        scalingRoot = is2DRoot ? &billboard->GetObject() : &GetObject();
        if (!is2DRoot) return;
    }
    // The sign is dropped because SetFlipped() mirrors by negating x. A root with a scale of -2 in
    // x is stored as 2.
    baseScale = ExVectors::Abs(scalingRoot->LocalScale());
}

void MapObject::Init(ComponentMapObjectData& shown) {
    const Ref<ComponentMapObjectData> previous = std::exchange(data, &shown);
    if (isInitialized) ResetScale();
    // A repeated call with the same data skips this block, so the entity's event is not subscribed
    // to twice.
    if (previous != data) {
        // A pooled view is handed from one entity to the next.
        if (previous && previous->Entity()) {
            previous->Entity()->OnThisEntityDestroy.Remove<&MapObject::NoteEntityDestroyed>(this);
        }
        isInitialized = true;
        view = data->Entity()->ViewObject();
        data->Entity()->OnThisEntityDestroy.Add<&MapObject::NoteEntityDestroyed>(this);
        const Vec3 cells = MapSize();
        // The factor shrinks as the footprint grows: 2 x 2 cells give 1.5, capped at 1, and 4 x 8
        // cells give 0.5.
        animationKoef = std::min(1.0f, 6 / (cells.x + cells.z));
        InitColliders();
    }
    // Comes before OnInit is raised, so that its listeners find the object on the map.
    ApplyToMap();
    OnInit.Raise(*this);
    PlayAppearance();
}

void MapObject::OnDisable() {
    std::erase_if(enabledObjects, [this](const Ref<MapObject>& each) { return !each || each == this; });
    ResetScale();
    PutDown();
    RemoveFromMap();
    OnRemove.Raise(*this);
}

// The view may outlive its entity, but it must leave the map.
void MapObject::NoteEntityDestroyed(bool isClearing) {
    if (isClearing) return;
    for (const Ref<BoxShape>& box : GetObject().FindAll<BoxShape>()) box->DestroyNow();
    // Must stay last, since it destroys this component, which the loop above still needs.
    DestroyNow();
}

void MapObject::ApplyToMap() {
    if (Map::IsInitialized()) Map::Instance()->ObjectPut(*this);
}

void MapObject::RemoveFromMap() {
    if (Map::IsInitialized()) Map::Instance()->ObjectRemove(*this);
}

// Properties ----------------------------------------------------------------------------------------------------------

Vec3 MapObject::GetSize(bool applyFlip) const { return data ? data->GetSize(applyFlip) : Vec3(); }
// Cells are taken whole: a footprint of 1.5 by 2 takes 2 by 2.
Vec3 MapObject::MapSize() const { return ExVectors::CeilXZ(Size()); }
bool MapObject::IsDynamic() const { return data && data->IsDynamic; }
bool MapObject::UnclickableByNode() const { return data && data->UnclickableByNode; }
bool MapObject::UseSafety() const { return data && data->UseSafety; }
bool MapObject::Storeable() const { return data && data->Storeable; }
Bounds MapObject::BoundingBox() const { return Map::GetBoundingBox(*this); }

std::vector<const INodeChecker*> MapObject::GetNodeCheckers() const {
    return data ? data->Settings().GetNodeCheckers() : std::vector<const INodeChecker*>();
}

void MapObject::SetFlipped(bool flipped, FlipOptions options) {
    if (std::exchange(isFlipped, flipped) == flipped) return;
    if (data) data->isFlipped = flipped;
    if (is2DRoot) scalingRoot->SetLocalScale({flipped ? -baseScale.x : baseScale.x, baseScale.y, baseScale.z});
    if (options.snapToGrid) Map::SnapToNavGrid(*this);
    // Without applyToMap the map is not told, and OnFlipChanged is not raised either.
    if (!options.applyToMap) return;
    if (Map::DraggedObject() == this) {
        Map::Instance()->StartDrag(*this);
    } else if (isInitialized) {
        ApplyToMap();
    }
    OnFlipChanged.Raise(*this, flipped);
}

// Taps ----------------------------------------------------------------------------------------------------------------

void MapObject::SetClickable(bool clickable) {
    if (std::exchange(isClickable, clickable) == clickable) return;
    EnableColliders();
    OnIsClickableChanged.Raise(*this, clickable);
}

void MapObject::EnableColliders() {
    for (const Ref<BoxShape>& box : GetObject().FindAll<BoxShape>()) box->SetEnabled(isClickable);
}

void MapObject::ResetCollider() {
    InitColliders();
    ApplyToMap();
}

void MapObject::InitColliders() {
    if (IsDynamic() && !collider && Size() != Vec3()) {
        collider = &GetObject().Add<BoxShape>();
        collider->SetTrigger(true);
    }
    if (collider) FitCollider();
    // Comes last, so that a box added above also takes the current clickable state.
    EnableColliders();
}

void MapObject::FitCollider() {
    const Vec3 size = Size();
    if (is2DRoot && scalingRoot == &GetObject()) {
        // The collider faces the camera, so its width must span the footprint's diagonal.
        collider->SetCenter({0, size.y / 2, 0});
        // A 3 by 4 footprint has a diagonal of 5, so the factor is 5 / 3 and the width becomes 5.
        // Height and depth grow by the same factor.
        collider->SetSize(size * (std::hypot(size.x, size.z) / size.x));
    } else {
        // The box extends downwards by the sink height while its top stays at size.y. With a
        // height of 1 and a sink of 0.2, the centre is 0.4 and the height 1.2, so it spans -0.2 to
        // 1.
        collider->SetCenter({0, (size.y - Map::ColliderSinkHeight) / 2, 0});
        collider->SetSize({size.x, size.y + Map::ColliderSinkHeight, size.z});
    }
}

void MapObject::OnTap() {
    if (data) data->OnObjectSelect();
}

void MapObject::OnTapCharged() { Map::Instance()->StartDrag(*this); }

void MapObject::StartDrag(Action<> onDragConfirm, Action<> onDragCancel) {
    Map::Instance()->StartDrag(*this, std::move(onDragConfirm), std::move(onDragCancel));
}

}  // namespace Tolvar::SDK
