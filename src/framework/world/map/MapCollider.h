#pragma once

#include "core/Interfaces.h"
#include "engine/scene/SceneObject.h"
#include "world/map/IMapObject.h"

namespace Tolvar::SDK {

/// Makes scenery, such as a tree or a rock, respond to taps. It covers map cells like a building. If it is dynamic or
/// there is no map, it uses a collision shape instead.
class MapCollider : public Component,
                    public IMapObject,
                    public IClickable,
                    public IClickChargeable,
                    public IPositionDefine,
                    public ISizeDefine {
public:
    static void Describe(TypeBuilder<MapCollider>& type);

    /// These return the enabled colliders in order of enabling, and all colliders in order of creation.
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
    /// Sets the size as placed on the map, that is, with the object's flip applied.
    void SetSize(Vec3 newSize);

    void OnTap() override;
    void OnTapCharged() override { OnClickCharged.Raise(); }

    void OnCreate() override;
    void OnEnable() override;
    void OnStart() override;
    void OnDisable() override;
    void OnDestroy() override;

protected:
    /// Returns the visual object that is squashed on a tap. May be null.
    const Ref<SceneObject>& ScaleRoot() const { return scaleRoot; }
    void PlayReflexion();

private:
    void SetClickable(bool clickable);
    void ApplyDynamic();
    void ApplySize();
    void ApplyFlip();

    static std::vector<Ref<MapCollider>> active, existing;

    bool isDynamic = false;
    bool is2D = true;  // a flat sprite, which can be mirrored
    bool isClickable = true;
    bool isFlipped = false;
    Vec3 size{1, 1, 1};
    Ref<SceneObject> scaleRoot;
    bool isInitialized = false;  // there is a map, and its cells exist
    Vec3 baseScale{1, 1, 1};
};

}  // namespace Tolvar::SDK
