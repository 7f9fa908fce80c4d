#pragma once

#include "engine/math/Math.h"
#include "engine/scene/Component.h"
#include "entities/views/IEntityView.h"

namespace Engine {
class StateAnimator;
class StateMachine;
}  // namespace Engine

namespace Tolvar::SDK {

class ComponentJobQueueData;
class EntityProduction;
class ItemData;

/// Displays a field's growth. The animator has the states "empty", "grow", "ready", "get" and "dead". Its parameter
/// "stage" is the growth phase, and "drop" is the number of units ready to collect.
class EntityFarmView : public Component, public IEntityView {
public:
    static void Describe(TypeBuilder<EntityFarmView>& type);

    /// How the animator is switched to a state: by a trigger, by a bool parameter or by the state's name.
    enum class ControlModeType { trigger, boolean, name };

    void Init(EntityBase& entity, const EntityData& data) override;
    void OnDestroy() override;

protected:
    /// Prepares the animator for the crop in `production`, then calls `onSelect`.
    virtual void SelectAnimator(const EntityProduction& production, Action<> onSelect);
    /// Forgets which stage is displayed, because the animator has changed, and calls `onSelect`.
    void ShowAnew(const Action<>& onSelect);

    Ref<StateAnimator> anim;

private:
    void ShowJob();
    void Refresh();
    void ShowDrop();
    void ShowReady();
    void ShowClaim();
    void ShowRest();
    void SetDropCount();
    void SetVisualState(const char* state);

    int growPhaseCount = 2;
    ControlModeType controlMode = ControlModeType::boolean;

    Ref<ComponentJobQueueData> targetJob;
    int stageShown = -1;
    const char* stateShown = "";
};

/// A field view that uses a different state machine for each crop.
class EntityFarmViewAnim final : public EntityFarmView {
public:
    static void Describe(TypeBuilder<EntityFarmViewAnim>& type);

    struct JobAnimator {
        static void Describe(TypeBuilder<JobAnimator>& type);

        Ref<ItemData> item;
        Ref<StateMachine> controller;
        float scale = 1;
        Vec3 position;
    };

private:
    void SelectAnimator(const EntityProduction& production, Action<> onSelect) override;

    std::vector<JobAnimator> animators;
};

}  // namespace Tolvar::SDK
