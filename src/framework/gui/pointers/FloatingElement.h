#pragma once

#include "engine/animation/Ease.h"
#include "engine/objects/OwnerKey.h"
#include "gui/windows/GUIManager.h"
#include "presentation/effects/SpawnableProp.h"

namespace Engine {
class AlphaTween;
}

namespace Tolvar::SDK {

/// Extra space around the target of a frame, in canvas units.
struct FramePadding {
    static void Describe(TypeBuilder<FramePadding>& type);

    float left = 0, bottom = 0, right = 0, top = 0;
};

/// A pooled pointer that follows widgets or objects on the map. Use FloatingGUI to show one.
class FloatingElement : public SpawnableProp {
public:
    struct TargetElement {
        Ref<SceneObject> Target;
        /// In canvas units from the pivot of a widget, otherwise in world units.
        Vec3 Offset;
        CoordSpace Space = CoordSpace::WorldSpace;
        /// Shapes the motion that leaves this target.
        Ease Tweener = Ease::linear;
    };

    static void Describe(TypeBuilder<FloatingElement>& type);

    /// Raised with the owner whenever a hand or an arrow completes one cycle of its animation.
    static StaticEvent<const OwnerKey&> OnCycleEnd;
    /// Raised with the owner when a hand or an arrow is hidden.
    static StaticEvent<const OwnerKey&> OnHidden;

    void Show();
    void Hide();
    /// Replaces the targets. On a widget, `offset` is measured from its centre in fractions of its size.
    virtual void Set(SceneObject& target, Vec3 offset, Ease ease, const OwnerKey& newOwner);
    virtual void Add(SceneObject& target, Vec3 offset, Ease ease);
    virtual void SetRotation(float /*degrees*/) {}
    virtual void SetPadding(const FramePadding&) {}

    /// Forgets the targets that have been destroyed. Returns whether any are left.
    bool KeepLivingTargets();
    /// Returns the target at `index`, clamped to the list, or an empty one if there are none.
    TargetElement GetTarget(int index = 0) const;
    /// Returns a position in the local space of `parent`.
    static Vec2 GetPosition(Vec3 position, Vec3 offset, const SceneObject& parent, CoordSpace space);

    void OnCreate() override;
    void OnEnable() override;
    void OnViewUpdate() override;

protected:
    virtual void OnShow() {}
    virtual void OnHide() {}
    /// Places the pointer between two targets.
    virtual void Follow(const TargetElement& left, const TargetElement& right, float mix);

    Vec2 GetPosition(const TargetElement& target) const;
    int TargetCount() const { return static_cast<int>(targets.size()); }
    /// Sets the position along the targets: 0.5 is halfway between the first two.
    void SetCurrentTarget(float position);
    void EndCycle() const;

private:
    void AttachAbove(const SceneObject& widget);

    Ref<AlphaTween> alphaTweener;
    OwnerKey owner;
    std::vector<TargetElement> targets;
    float currentTarget = 0;
};

}  // namespace Tolvar::SDK
