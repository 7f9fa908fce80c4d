#pragma once

#include "gathering/collectables/EntityCollectable.h"

namespace Tolvar::SDK {

class ModeSwitcher;

/// Switches a collectable's picture by the number of lives that it has lost. The modes are in that order.
class EntityCollectableView final : public Component, public IEntityView {
public:
    static void Describe(TypeBuilder<EntityCollectableView>& type);

    void Init(EntityBase& shown, const EntityData& data) override;

private:
    void ChangeMode();

    Ref<ModeSwitcher> modes;

    Ref<EntityCollectable> entity;
};

/// Replaces the default behaviour of a tool's animation template. It must dispose of its object itself.
class EntityCollectableAnimation : public Component {
public:
    static void Describe(TypeBuilder<EntityCollectableAnimation>& type) { type.Base<Component>(); }

    /// `view` is the collectable's view object.
    virtual Routine<> PlayAnimation(Ref<SceneObject> view) = 0;
};

/// Shows the tool at work while a collectable is being collected. A scene has at most one.
class EntityCollectableAnimations final : public Component {
public:
    static void Describe(TypeBuilder<EntityCollectableAnimations>& type);

    struct ItemAnimation {
        static void Describe(TypeBuilder<ItemAnimation>& type);

        Ref<ItemData> Data;  // The tool.
        Ref<Template> Prefab;
    };

    void OnCreate() override;
    void OnDestroy() override;

private:
    EntityCollectable::CollectAnimation OnCollect(EntityCollectable& collectable);
    static Routine<> Animation(Ref<EntityCollectableAnimations> self, Ref<EntityCollectable> collectable,
                               Ref<Template> prefab);
    static Routine<> Pulse(Ref<SceneObject> view, Ref<SceneObject> tool, float seconds);

    std::vector<ItemAnimation> animations;
    float pulseSeconds = 3;  // How long the collectable shakes, and the least time that the tool is shown.
};

}  // namespace Tolvar::SDK
