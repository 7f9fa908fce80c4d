#pragma once

#include "engine/events/Subscriptions.h"
#include "engine/scene/Component.h"
#include "entities/views/IEntityView.h"
#include "gui/binding/BDValues.h"

namespace Engine {
class SpriteView;
}

namespace Tolvar::SDK {

class BubbleGroup;
class CCConstructionSite;
class ComponentMapObjectData;

/// `Completed` means that the build waits for its final tap. Sites never use `Broken` themselves.
enum class ConstructionState : uint8_t { Broken, Construction, Completed, Normal };

/// Works out the display state of an entity's site, and handles taps while the entity is unbuilt or being upgraded.
class ConstructionSiteStateController final : public Component, public IEntityView {
public:
    static void Describe(TypeBuilder<ConstructionSiteStateController>& type);

    BDEnum<ConstructionState> State{ConstructionState::Normal};

    const Ref<EntityBase>& Owner() const { return owner; }
    /// Returns null if the entity has no site.
    Ref<CCConstructionSite> Site() const;

    void Init(EntityBase& entity, const EntityData& data) override;
    void CheckState();
    void Unsubscribe() { subscriptions.Clear(); }
    void OnDestroy() override { Unsubscribe(); }

private:
    void OnSiteEvent(EntityBase& entity);
    void CatchTaps();
    void ReleaseTaps();
    bool OnTap(bool isOwn);

    Ref<EntityBase> owner;
    Ref<ComponentMapObjectData> map;
    Subscriptions subscriptions;
};

struct ConstructionViewSettings {
    static void Describe(TypeBuilder<ConstructionViewSettings>& type);

    struct StateIcon {
        static void Describe(TypeBuilder<StateIcon>& type);

        ConstructionState State = ConstructionState::Construction;
        Ref<Sprite> Icon;
    };

    std::vector<StateIcon> customStateIcons;
    std::string completeEffect = "Confetti";
    std::string bubbleGroupName = "ConstructionBubbles";
};

/// The picture of an unbuilt site, which may differ from state to state.
class ConstructionView final : public Component {
public:
    static void Describe(TypeBuilder<ConstructionView>& type);

    void Init(ConstructionSiteStateController& stateController, const ConstructionViewSettings& viewSettings);
    void Deinit() { subscriptions.Clear(); }
    void SetStateIcon(ConstructionState state) const;

private:
    void OnStateChanged() const;

    Ref<Sprite> defaultSprite;
    Ref<SpriteView> renderer;

    Ref<ConstructionSiteStateController> controller;
    ConstructionViewSettings settings;
    Subscriptions subscriptions;
};

/// Shows a `ConstructionView` in place of the building until its first build is complete, and a bubble whenever a build
/// is ready.
class ConstructionViewController final : public Component {
public:
    static void Describe(TypeBuilder<ConstructionViewController>& type);

    const ConstructionViewSettings& Settings() const { return settings; }
    void TryCreateBubble();
    void TryRemoveBubble();

    void OnCreate() override;

private:
    void OnStateChanged();
    void Create();
    void Clean();

    ConstructionViewSettings settings;
    Ref<ConstructionSiteStateController> controller;
    Ref<ConstructionView> constructionViewPrefab;
    Ref<SceneObject> parentTransform, normalView;

    Ref<ConstructionView> createdView;
    Ref<BubbleGroup> bubbleGroup;
};

/// Shows a clock above a site while its build runs.
class ConstructionSiteBuildBubbleCreator final : public Component, public IEntityView {
public:
    static void Describe(TypeBuilder<ConstructionSiteBuildBubbleCreator>& type);

    void Init(EntityBase& entity, const EntityData& data) override;
    void OnDestroy() override { subscriptions.Clear(); }

private:
    void ShowClock() const;
    void OnReadyForComplete(EntityBase& entity) const;

    Ref<CCConstructionSite> constructionSite;
    Subscriptions subscriptions;
};

/// Puts up and removes the ready bubbles of all sites.
class ConstructionBubblesHandler {
public:
    /// Start-up hook, after the first scene.
    static void Init();

private:
    static void TryCreateBubble(EntityBase& entity);
    static void TryRemoveBubble(EntityBase& entity);
};

/// Celebrates every entity that becomes complete.
class ConstructionEffectsHandler {
public:
    /// Start-up hook, after the first scene.
    static void Init();

private:
    static void PlayCompleteEffects(EntityBase& entity);
};

}  // namespace Tolvar::SDK
