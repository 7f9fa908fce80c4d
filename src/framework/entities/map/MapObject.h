#pragma once

#include "core/Interfaces.h"
#include "engine/drawing/Sortable.h"
#include "engine/scene/SceneObject.h"
#include "world/map/IMapObject.h"

namespace Engine {
class BoxShape;
}

namespace Tolvar::SDK {

class ComponentMapObjectData;
class EntityView;
class FloatLinearTweener;

/// Puts the view of an entity on the map: takes its cells, answers taps, and lets the player carry it elsewhere.
class MapObject final : public Component,
                        public IMapObject,
                        public IClickable,
                        public IClickChargeable,
                        public IMapObjectDraggable,
                        public ISizeDefine,
                        public IMapObjectSafety {
public:
    static void Describe(TypeBuilder<MapObject>& type);

    /// It is on the map now, and can be tapped; and it has gone off.
    static StaticEvent<MapObject&> OnInit, OnRemove;
    Event<MapObject&, bool> OnIsClickableChanged, OnFlipChanged;

    /// None when its entity is gone.
    const Ref<ComponentMapObjectData>& Data() const { return data; }
    const Ref<EntityView>& View() const { return view; }

    /// The view is complete, or shown again.
    void Init(ComponentMapObjectData& shown);
    void ApplyToMap();
    void RemoveFromMap();
    /// One of the two is called in the end.
    void StartDrag(Action<> onDragConfirm, Action<> onDragCancel);

    // What the map asks -----------------------------------------------------------------------------------------------

    SceneObject& GetObject() const override { return Component::GetObject(); }
    Vec3 GetSize(bool applyFlip) const override;
    bool IsFlipped() const override { return isFlipped; }
    void SetFlipped(bool flipped) override { SetFlipped(flipped, true, true); }
    void SetFlipped(bool flipped, bool applyToMap, bool snapToGrid);
    bool IsFlipable() const override { return is2DRoot; }
    bool IsClickable() const override { return isClickable; }
    void SetClickable(bool clickable);
    bool IsDynamic() const override;
    bool UnclickableByNode() const override;
    void OnTap() override;
    void OnTapCharged() override;
    std::vector<const INodeChecker*> GetNodeCheckers() const override;
    bool Draggable() const override { return draggable; }
    void SetDraggable(bool isDraggable) { draggable = isDraggable; }
    void OnDragStart() override;
    void OnDragEnd() override;
    Vec3 Size() const override { return GetSize(true); }
    bool UseSafety() const override;
    bool Storeable() const;
    Bounds BoundingBox() const;

    /// What taps meet when it moves, and so has no cells; none otherwise.
    const Ref<BoxShape>& Collider() const { return collider; }
    /// Its size has changed.
    void ResetCollider();

    // Effects ---------------------------------------------------------------------------------------------------------

    void PlayAppearance();
    void Pump();
    /// It, or a part of it, breathes until it is told to stop, and then to the end of that breath.
    void StartSquash(const Ref<SceneObject>& part = {});
    void StopSquash(const Ref<SceneObject>& part = {});

    void OnCreate() override;
    void OnDisable() override;

private:
    /// How something drawn looked before it was lifted.
    struct Look {
        Ref<Sortable> part;
        SortingLayer layer;
        int order;
        Color color;  // of sprites and meshes
    };

    void ResetScale();
    void NoteEntityDestroyed(bool isClearing);
    void EnableColliders();
    void FitCollider();

    void PlayStages(Vec3 firstStage);
    void ShowLifted(float value);
    void NoteLifted(bool isUp);
    void TakeLooks();
    void PutDown();

    // Set by designers, or found.
    bool is2DRoot = false;         // a flat picture, which can be mirrored
    Ref<SceneObject> scalingRoot;  // what effects deform

    Ref<ComponentMapObjectData> data;
    Ref<EntityView> view;
    Vec3 baseScale{1, 1, 1};
    bool isInitialized = false, isClickable = true, isFlipped = false, draggable = true;
    float animationKoef = 1;  // how strongly effects deform it
    Ref<BoxShape> collider;

    // While it is carried.
    Ref<FloatLinearTweener> lifting;
    std::vector<Look> looks;
    Ref<SceneObject> lifted;
    Vec3 liftedFrom;
};

}  // namespace Tolvar::SDK
