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

/// Shows how things grow on a field. The animator is in one of the states "empty", "grow", "ready", "get" and "dead",
/// with the number of the phase as "stage", and that of the pieces that are ready as "drop".
class EntityFarmView : public Component, public IEntityView {
public:
    static void Describe(TypeBuilder<EntityFarmView>& type);

    /// How the animator is told of a state.
    enum class ControlModeType { trigger, boolean, name };

    void Init(EntityBase& entity, const EntityData& data) override;
    void OnDestroy() override;

protected:
    /// Gets ready to show what grows or has grown, then calls.
    virtual void SelectAnimator(const EntityProduction& production, Action<> onSelect);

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

/// With an animation for each plant.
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
