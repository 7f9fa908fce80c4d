#pragma once

#include "core/Interfaces.h"
#include "engine/scene/SceneObject.h"
#include "world/map/IMapObject.h"

namespace Tolvar::SDK {

/// Makes a tree, a rock or any other piece of scenery answer taps. It covers cells of the map like a building; one that
/// is dynamic, or stands where there is no map, has a shape instead.
class MapCollider : public Component,
                    public IMapObject,
                    public IClickable,
                    public IClickChargeable,
                    public IPositionDefine,
                    public ISizeDefine {
public:
    static void Describe(TypeBuilder<MapCollider>& type);

    /// In order of enabling, and of creation.
    static const std::vector<Ref<MapCollider>>& Active() { return active; }
    static const std::vector<Ref<MapCollider>>& Existing() { return existing; }
    static StaticEvent<MapCollider&> OnEnabled, OnDisabled;

    Event<> OnClick, OnClickCharged;

    SceneObject& GetObject() const override { return Component::GetObject(); }
    Vec3 GetSize(bool applyFlip) const override;
    bool IsFlipped() const override { return isFlipped; }
    void SetFlipped(bool flipped) override;
    bool IsFlipable() const override { return is2D && scaleRoot; }
    bool IsClickable() const override { return isClickable; }
    void SetIsClickable(bool clickable);
    bool IsDynamic() const override { return isDynamic; }
    void SetDynamic(bool dynamic);
    bool Is2D() const { return is2D; }
    void Set2D(bool flat) { is2D = flat; }
    bool UnclickableByNode() const override { return false; }
    Vec3 Position() const override { return GetObject().Position(); }
    Vec3 Size() const override { return GetSize(true); }
    /// As it stands: turned, if the object is.
    void SetSize(Vec3 newSize);

    void OnTap() override;
    void OnTapCharged() override { OnClickCharged.Raise(); }

    void OnCreate() override;
    void OnEnable() override;
    void OnStart() override;
    void OnDisable() override;
    void OnDestroy() override;

protected:
    /// What shows it, and is squashed by taps; may be none.
    const Ref<SceneObject>& ScaleRoot() const { return scaleRoot; }
    void PlayReflexion();

private:
    void SetClickable(bool clickable);
    void ApplyDynamic();
    void ApplySize();
    void ApplyFlip();

    static std::vector<Ref<MapCollider>> active, existing;

    bool isDynamic = false;
    bool is2D = true;  // a flat picture, which can be mirrored
    bool isClickable = true;
    bool isFlipped = false;
    Vec3 size{1, 1, 1};
    Ref<SceneObject> scaleRoot;
    bool isInitialized = false;  // there is a map, and its cells exist
    Vec3 baseScale{1, 1, 1};
};

}  // namespace Tolvar::SDK
