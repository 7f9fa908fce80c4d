#pragma once

#include <string>

#include "characters/avatar/InteractionAnimator.h"
#include "entities/views/IEntityView.h"
#include "gathering/collectables/EntityGarbage.h"

namespace Engine {
class StateAnimator;
}  // namespace Engine

namespace Tolvar::SDK {

class UnitAppearance;

/// Drives the state machine of an EntityCollectableAnimal.
class EntityCollectableAnimalView final : public Component, public IEntityView {
public:
    static void Describe(TypeBuilder<EntityCollectableAnimalView>& type);

    /// Either may be null.
    Ref<StateAnimator> Animator;
    Ref<UnitAppearance> Appearance;

    void Init(EntityBase& entity, const EntityData& data) override;
    /// Fires the trigger "Collect".
    void OnCollected();
};

/// A wild animal that the avatar photographs. It is collected like garbage.
class EntityCollectableAnimal final : public EntityGarbage {
public:
    static void Describe(TypeBuilder<EntityCollectableAnimal>& type);

    /// Returns null while the animal isn't shown.
    const Ref<EntityCollectableAnimalView>& AnimalView() const { return animalView; }

private:
    Ref<SceneObject> ViewObjectInstantiate(const SDK::EntityData& shown) override;

    Ref<EntityCollectableAnimalView> animalView;
};

/// Walks the avatar up to a wild animal and lets it take a photo while the animal eats. List it before the other
/// animators for entities.
class InteractionAnimatorAnimal final : public InteractionAnimatorOf<InteractionHandle, EntityCollectableAnimal> {
public:
    static void Describe(TypeBuilder<InteractionAnimatorAnimal>& type);

private:
    Shared<InteractionAnimation> Animate(InteractionHandle& handle, EntityCollectableAnimal& target) override;

    std::string animation = "Photo";  // the avatar's state
};

}  // namespace Tolvar::SDK
