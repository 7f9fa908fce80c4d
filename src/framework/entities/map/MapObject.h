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

struct FlipOptions {
    /// Updates the cells that the object occupies and notifies listeners.
    bool applyToMap = true;
    bool snapToGrid = true;
};

/// Connects an entity's view to the map: occupies its cells, handles taps and lets the player drag it.
class MapObject final : public Component,
                        public IMapObject,
                        public IClickable,
                        public IClickChargeable,
                        public IMapObjectDraggable,
                        public ISizeDefine,
                        public IMapObjectSafety {
public:
    static void Describe(TypeBuilder<MapObject>& type);

    /// `OnInit` is raised once the object is on the map and can be tapped; `OnRemove` when it is disabled.
    static StaticEvent<MapObject&> OnInit, OnRemove;
    Event<MapObject&, bool> OnIsClickableChanged, OnFlipChanged;

    /// Returns the enabled map objects, in order of enabling.
    static const std::vector<Ref<MapObject>>& objectList() { return enabledObjects; }

    /// Returns null if the entity has been destroyed.
    const Ref<ComponentMapObjectData>& Data() const { return data; }
    const Ref<EntityView>& View() const { return view; }

    /// Called when the view has been created or is shown again.
    void Init(ComponentMapObjectData& shown);
    void ApplyToMap();
    void RemoveFromMap();
    /// Starts dragging the object. One of the two callbacks is called when the drag ends.
    void StartDrag(Action<> onDragConfirm, Action<> onDragCancel);

    // Interfaces used by the map --------------------------------------------------------------------------------------

    SceneObject& GetObject() const override { return Component::GetObject(); }
    Vec3 GetSize(bool applyFlip) const override;
    bool IsFlipped() const override { return isFlipped; }
    void SetFlipped(bool flipped) override { SetFlipped(flipped, {}); }
    void SetFlipped(bool flipped, FlipOptions options);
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
    /// Returns the size with x and z rounded up to whole cells.
    Vec3 MapSize() const;
    bool UseSafety() const override;
    bool Storeable() const;
    Bounds BoundingBox() const;

    /// The shape used for tap detection on dynamic objects, which occupy no cells. Null for other objects.
    const Ref<BoxShape>& Collider() const { return collider; }
    /// Updates the collider and the occupied cells after a change of size.
    void ResetCollider();

    // Effects ---------------------------------------------------------------------------------------------------------

    void PlayAppearance();
    /// Skips the lifting that `OnDragStart` began, so that `OnDragEnd` plays the whole landing.
    void SelectSkipToEnd();
    void Pump();
    /// Starts a looping squash animation on the object or on `part`. `StopSquash` lets the current cycle finish.
    void StartSquash(const Ref<SceneObject>& part = {});
    void StopSquash(const Ref<SceneObject>& part = {});

    void OnCreate() override;
    void OnEnable() override { enabledObjects.emplace_back(this); }
    void OnDisable() override;

private:
    /// The sorting and colour of a drawable part, saved while the object is lifted.
    struct Look {
        Ref<Sortable> part;
        SortingLayer layer;
        int order;
        Color color;  // Used for sprites and meshes only.
    };

    void ResetScale();
    void NoteEntityDestroyed(bool isClearing);
    void EnableColliders();
    void InitColliders();
    void FitCollider();

    void PlayStages(Vec3 firstStage);
    void ShowLifted(float value);
    void NoteLifted(bool isUp);
    void TakeLooks();
    void PutDown();

    static inline std::vector<Ref<MapObject>> enabledObjects;

    // Read from the data file, or detected automatically.
    bool is2DRoot = false;         // The view is a flat picture that can be mirrored.
    Ref<SceneObject> scalingRoot;  // The object that effects scale.

    Ref<ComponentMapObjectData> data;
    Ref<EntityView> view;
    Vec3 baseScale{1, 1, 1};
    bool isInitialized = false, isClickable = true, isFlipped = false, draggable = true;
    float animationKoef = 1;  // The strength of the scale effects.
    Ref<BoxShape> collider;

    // State used while the object is being dragged.
    Ref<FloatLinearTweener> lifting;
    std::vector<Look> looks;
    Ref<SceneObject> lifted;
    Vec3 liftedFrom;
};

}  // namespace Tolvar::SDK
