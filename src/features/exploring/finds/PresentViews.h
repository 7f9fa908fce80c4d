#pragma once

#include <string>

#include "characters/avatar/InteractionHandle.h"
#include "engine/events/Subscriptions.h"
#include "entities/views/IEntityView.h"
#include "presentation/tweeners/AnimJumping.h"

namespace Engine {
class ClipPlayer;
}  // namespace Engine

namespace Tolvar::SDK {

/// Plays a clip on a present's view when the avatar that was sent to it stops walking.
class EntityPresentAnimatorView final : public Component, public IEntityView {
public:
    static void Describe(TypeBuilder<EntityPresentAnimatorView>& type);

    void Init(EntityBase& entity, const EntityData& data) override;

private:
    void OnInteractionBegin(InteractionHandle& handle, const InteractionTarget& target);
    void OnUnitStop();

    Ref<ClipPlayer> skeletonAnimation;
    std::string openAnimation;

    Ref<EntityBase> entityCollectable;
    Subscriptions arrival;
};

/// A jumping box whose lid flies off when it is opened. The box is the target of the base class.
class Present final : public AnimJumping {
public:
    static void Describe(TypeBuilder<Present>& type);

    /// Stops all motion and closes the box.
    void SetIdle();
    void SetJumping();
    /// Throws the lid off, and deactivates this object two seconds later.
    void OpenUp();

    void OnCreate() override;
    void OnEnable() override;

private:
    void StartLidJumping();
    Routine<> Open();
    void ThrowLid();

    Ref<SceneObject> top;  // the lid

    Vec3 bottomStartPosition, topStartPosition, topStartScale;
};

}  // namespace Tolvar::SDK
