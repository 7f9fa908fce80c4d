#pragma once

#include "gui/pointers/FloatingElement.h"

namespace Tolvar::SDK {

class IObjectGetter;

/// Shows the hand, the arrow and the frame that tell the player where to tap. Each owner has at most one pointer, which
/// a new one replaces; a missing target only hides it. An empty owner stands for the FloatingGUI itself.
///
/// The newest pointer has the focus and is the only one drawn, except that a hand keeps the focus against arrows and
/// frames. While no pointer has the focus, each target shows its oldest visible pointer.
class FloatingGUI final : public Component {
public:
    struct FrameOptions {
        Vec3 offset = {};
        FramePadding padding = {};
        float rotation = 0;
        bool arrowActive = false, handActive = false;
    };

    static void Describe(TypeBuilder<FloatingGUI>& type) { type.Base<Component>(); }
    static void Reset();

    // The overloads for entities take anything with a scene object. For hands and arrows, the offset grows with the
    // entity's size.

    static void HandBegin(const OwnerKey& owner, Ref<SceneObject> target, Ease ease = Ease::linear, Vec3 offset = {});
    /// Adds a target to the owner's pointer, or begins a hand if the owner has none.
    static void HandAppend(const OwnerKey& owner, Ref<SceneObject> target, Ease ease = Ease::linear, Vec3 offset = {});
    static void HandAppend(const OwnerKey& owner, const IObjectGetter& entity, Ease ease = Ease::linear,
                           Vec3 offset = {});
    /// With a `rotation` of 0 degrees the arrow points down.
    static void ArrowShow(const OwnerKey& owner, Ref<SceneObject> target, Vec3 offset = Up, float rotation = 0);
    static void ArrowShow(const OwnerKey& owner, const IObjectGetter& entity, Vec3 offset = Up, float rotation = 0);
    static void FrameShow(const OwnerKey& owner, Ref<SceneObject> target, const FrameOptions& options);
    static void FrameShow(const OwnerKey& owner, const IObjectGetter& entity, const FrameOptions& options);
    /// Shows a copy of `original`.
    static void CustomShow(const FloatingElement& original, const OwnerKey& owner, Ref<SceneObject> target,
                           Vec3 offset = {}, float rotation = 0, const FramePadding& padding = {});
    static void CustomShow(const FloatingElement& original, const OwnerKey& owner, const IObjectGetter& entity,
                           Vec3 offset = {}, float rotation = 0, const FramePadding& padding = {});
    static void Hide(const OwnerKey& owner);

    /// Gives the focus to the owner's pointer.
    static void SetActive(const OwnerKey& owner);
    /// Clears the focus.
    static void SetActive();
    /// Sets whether the owner's present and future pointers are drawn.
    static void SetVisible(const OwnerKey& owner, bool isVisible);
    /// Makes the owner's future pointers visible again.
    static void ClearVisible(const OwnerKey& owner);
    static bool IsVisible(const OwnerKey& owner);

    static bool DoesExists(const OwnerKey& owner);
    /// Returns the first target of the owner's pointer, or none.
    static Ref<SceneObject> GetTarget(const OwnerKey& owner);
    /// Hides the pointers whose targets have all been destroyed.
    static void CheckUnused();

    void OnCreate() override;
    void OnDestroy() override;
};

}  // namespace Tolvar::SDK
