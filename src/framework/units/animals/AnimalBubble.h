#pragma once

#include <unordered_set>

#include "engine/events/Subscriptions.h"
#include "world/bubbles/Bubble.h"

namespace Engine {
class ClipPlayer;
class Sprite;
class SpriteView;
}  // namespace Engine

namespace Tolvar::SDK {

class ComponentJobQueueData;
class EntityAnimal;
class EntityBase;
class EntityView;
class EntityYard;

/// A yard's bubble. It visits the animals one after another, with long pauses, and shows the feed above a hungry one
/// and the basket above one whose product is ready.
class AnimalBubble final : public Bubble {
public:
    static void Describe(TypeBuilder<AnimalBubble>& type);

    /// Raised with the yard each time the bubble appears.
    static StaticEvent<EntityBase&> OnYardNotification;

    /// Binds the bubble to `yard` and starts its cycle.
    void Init(EntityYard& yard);
    bool BubbleVisible() const { return myTransform && myTransform->IsActive(); }

    void OnEnable() override;
    void OnDisable() override;

private:
    Routine<> Check();
    /// Returns the icon for what `animal` is waiting for, or null if it needs nothing.
    static Ref<Sprite> IconFor(const EntityAnimal& animal);
    Routine<> Visit(Ref<EntityAnimal> animal, Ref<Sprite> icon);
    RoutineRef<> ShowBubble(const Ref<Sprite>& icon);
    Routine<> Follow(Ref<EntityBase> animal);
    void HideBubble();
    void Unsubscribe();

    // Read from the data file.
    Ref<SpriteView> image;
    Ref<SceneObject> myTransform;         // The visible part, which moves to the animals.
    Ref<SceneObject> animationTransform;  // For designers; the bubble itself doesn't use it.
    Ref<ClipPlayer> myAnimation;          // It has the clips "Show" and "Hide".

    Ref<EntityYard> currentYard;
    Ref<ComponentJobQueueData> currentAnimal;
    Subscriptions animalSubscriptions;
    RoutineRef<> checking;
};

/// Gives an AnimalBubble to every yard whose view appears.
class AnimalBubbleCreator final : public Component {
public:
    static void Describe(TypeBuilder<AnimalBubbleCreator>& type);

    /// Does nothing unless `entity` is a visible yard without such a bubble.
    static void Create(EntityBase& entity);
    static void Reset() { yards.clear(); }

    void OnEnable() override;
    void OnDisable() override { subscriptions.Clear(); }

private:
    void NoteVisibility(EntityView& view, bool isVisible);

    static inline std::unordered_set<Ref<EntityBase>> yards;
    Subscriptions subscriptions;
};

}  // namespace Tolvar::SDK
