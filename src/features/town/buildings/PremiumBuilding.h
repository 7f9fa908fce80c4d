#pragma once

#include "engine/events/Subscriptions.h"
#include "entities/production/EntityProducer.h"
#include "entities/views/IEntityView.h"

namespace Tolvar::SDK {

class BubbleNode;
class WindowBase;

/// A producer that is built on a construction site and then repeats its first recipe by itself. Once it is complete,
/// the `EntityPremiumSceneSwitcher` copies it to its target scene.
class EntityPremiumBuilding final : public EntityProducer {
public:
    static void Describe(TypeBuilder<EntityPremiumBuilding>& type) { type.Base<EntityProducer>(); }

    /// Starts a job if the building is complete and has neither a job nor a product waiting.
    void StartJobSafe();

    void Start() override;
    /// Raises the completion events again if the building is complete.
    void OnBuild() override;

private:
    void PlayerOnLoaded() override;
    void Deinit() override;
    void OnConstructionComplete(EntityBase& entity);
    void OnRepaired(EntityBase& entity);

    Subscriptions subscriptions;
};

/// Lets a tap on a premium building collect its product.
class EntityPremiumBuildingView final : public Component, public IEntityView {
public:
    static void Describe(TypeBuilder<EntityPremiumBuildingView>& type) { type.Base<Component>(); }

    void Init(EntityBase& owner, const EntityData& data) override;
    void OnDestroy() override { subscriptions.Clear(); }

private:
    bool OnTapFirst(bool isOwner);

    Ref<EntityPremiumBuilding> entity;
    Subscriptions subscriptions;
};

/// Shows the remaining time above a premium building for a few seconds: after a tap if nothing is left to build, and
/// whenever the construction window closes.
class EntityPremiumBuildingBubbleController final : public Component, public IEntityView {
public:
    static void Describe(TypeBuilder<EntityPremiumBuildingBubbleController>& type);

    void Init(EntityBase& owner, const EntityData& data) override;
    void OnDestroy() override;

private:
    bool IsFullyUpgraded() const;
    void OnWindowClosed(WindowBase& window);
    void OnMapSelectSecond();
    void ShowBubble();
    void OnTick();
    void HideBubble();
    Ref<BubbleNode> Anchor() const;

    float bubbleActivity = 5;  // in seconds

    Ref<EntityPremiumBuilding> entity;
    Subscriptions subscriptions, ticks;
};

/// Turns a complete premium building into a mere sight in one scene: it shows no bubbles there, and a tap only shows a
/// message.
class EntityPremiumBuildingSceneBlocker final : public Component, public IEntityView {
public:
    static void Describe(TypeBuilder<EntityPremiumBuildingSceneBlocker>& type);

    bool isBlockScene() const;

    void Init(EntityBase& owner, const EntityData& data) override;
    void OnDestroy() override { subscriptions.Clear(); }

private:
    void SetBlocker();
    bool OnTapFirst();

    std::string scene;

    Ref<EntityPremiumBuilding> entity;
    Subscriptions subscriptions;
};

}  // namespace Tolvar::SDK
