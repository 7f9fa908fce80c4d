#pragma once

#include <string>

#include "entities/views/IEntityView.h"
#include "gathering/collectables/EntityCollectable.h"

namespace Engine {
class StateAnimator;
}  // namespace Engine

namespace Tolvar::SDK {

/// Plays a state of the view's state machine when its collectable is collected. The collection waits for its end.
class EntityCollectableAnimatorView : public Component, public IEntityView {
public:
    static void Describe(TypeBuilder<EntityCollectableAnimatorView>& type);

    void Init(EntityBase& entity, const EntityData& data) override;
    void OnCreate() override;

protected:
    /// The routine runs on the player, so it may outlive this component.
    virtual Routine<> GetAnimation() const;

private:
    EntityCollectable::CollectAnimation OnCollectAnimation(EntityCollectable& collectable);

    std::string animationName;
    Ref<StateAnimator> anim;

    Ref<EntityCollectable> owner;
};

}  // namespace Tolvar::SDK
